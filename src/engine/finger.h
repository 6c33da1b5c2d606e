#pragma once

#include <cstdint>

#include "engine/geometry.h"
#include "engine/random.h"

namespace engine {

// Taps as people do: it stays down for a moment, in which the game goes on, and slips a little. The same seed
// taps alike.
class Finger {
 public:
    explicit Finger(std::uint64_t seed = 1) : chance_(seed) {}

    void tap(Point at);
    bool isDown() const { return left_ > 0; }
    // For how long it stays down.
    double left() const { return left_; }
    // Once a frame, until it is up again.
    void advance(double seconds);

 private:
    Random chance_;
    Point at_, slip_;
    double left_ = 0;
};

}  // namespace engine
