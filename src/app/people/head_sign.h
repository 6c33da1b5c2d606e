// What hangs over somebody's head: how far its treatment is, or how it feels. The rules alone.
#pragma once

#include <array>
#include <cstddef>
#include <optional>

#include "hospital/hospital.h"

// The numbers of the table of statuses, and from 1 on what has no line there.
namespace sign {
enum : int {
    slipped = 1,
    scared = 2,
    possessed = 3,
    suspended = 4,

    sleepy = 700,
    tired = 701,
    resigns = 705,
    staff_angry = 706,
    dismissed = 709,
    cold = 800,
    thirsty = 801,
    angry = 803,
    furious = 804,
    toilet = 805,
    dead = 806,
    near_death = 808,
    cured = 809,
    untreated = 810,
    phone = 811,
    drinks = 812,
    emergency = 813,
    union_quest = 820,
    hunted = 852,
    waiting = 853,
    transferred = 854,
};
}  // namespace sign

// All that somebody wants to show, in its order.
class HeadSigns {
 public:
    void add(int sign) {
        if (count_ < signs_.size()) signs_[count_++] = sign;
    }
    bool empty() const { return count_ == 0; }
    const int* begin() const { return signs_.data(); }
    const int* end() const { return signs_.data() + count_; }
    friend bool operator==(const HeadSigns&, const HeadSigns&) = default;

 private:
    std::array<int, 8> signs_{};
    std::size_t count_ = 0;
};
// Which of them one sees: what is new at once, then one after the other, for five seconds each.
class SignCycle {
 public:
    // 0 when there is none.
    int next(const HeadSigns& signs, hospital::Step now);

 private:
    const int* newestOf(const HeadSigns& signs) const;

    HeadSigns signs_;
    std::ptrdiff_t shown_ = 0;
    hospital::Step since_ = 0;
};

// `calls`: a patient waits for a word on the phone.
HeadSigns signsOf(const hospital::Hospital& hospital, const hospital::Person& person, bool calls = false);

// It asks for the player's help, and is seen from afar.
bool isUrgent(int sign);
HeadSigns urgentOf(const HeadSigns& signs);

// How much of what it does is done, in percent. Only for what has a bar.
std::optional<float> progressOf(const hospital::Hospital& hospital, const hospital::Person& person);
