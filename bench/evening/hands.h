// Somebody's hands: they wake who sleeps where nobody should, put out fires, wave clouds away, and call whom
// an emergency has brought to the head of the line.
#pragma once

#include <map>
#include <utility>

#include "hospital/hospital.h"

class Hands {
 public:
    // In seconds: until something is noticed, and from one tap to the next.
    struct Pace {
        double notices, taps;
    };
    static constexpr Pace slow{10, 8}, ordinary{3, 3}, good{2, 2};
    explicit Hands(Pace pace = ordinary) : pace_(pace) {}

    // Once a frame.
    void play();
    int taps() const { return taps_; }

 private:
    enum class What { fire, blocks_line, sleeps, urgent, cloud };  // the most urgent first
    using Trouble = std::pair<What, hospital::Id>;
    void look(const hospital::Hospital& hospital);

    Pace pace_;
    int taps_ = 0;
    double next_look_ = 0, next_tap_ = 0;
    std::map<Trouble, double> seen_;  // and since when
};
