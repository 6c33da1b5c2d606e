// Somebody who answers what goes wrong in a hospital: a tap every few seconds, and nothing else.
#pragma once

#include <map>
#include <string_view>
#include <utility>

#include "hospital/hospital.h"

// What patients did with their time, in seconds, and what the player had to tap. Plain.
struct UseOfTime {
    int asleep, slipped, scared, free, line, blocked, inside, care, walking, device, other;
    int rooms_without_staff, raises;  // seconds with a line and nobody to work
    int slept, fires, clouds, burnt, litter;
    int taps, moves;

    void tell() const;
};

class Hands {
 public:
    enum class Kind { nobody, builder, slow, ordinary, good };
    static Kind kindOf(const char* name);
    explicit Hands(Kind kind) : kind_(kind) {}
    void play();

    UseOfTime use{};

 private:
    void watch(const hospital::Hospital& hospital);
    bool wakeOne(hospital::Hospital& hospital);
    bool clearOne(hospital::Hospital& hospital);
    bool orderLine(hospital::Hospital& hospital);
    bool seen(hospital::Id id, int what);

    Kind kind_;
    double next_look_ = 0, next_tap_ = 0;
    std::map<std::pair<int, hospital::Id>, double> since_;
};
