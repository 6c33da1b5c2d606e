#pragma once

#include "engine/geometry.h"

namespace engine {

// One finger on the screen, or the mouse, at one moment. Points are screen points from the lower left.
struct Touch {
    enum class Phase { began, moved, ended, cancelled };

    Phase phase = Phase::began;
    int finger = 0;
    Point position;
    Point previous;
    Point start;
    // Whether the finger has stayed close enough to where it went down for this to be a tap.
    bool tap = true;

    bool began() const { return phase == Phase::began; }
    bool moved() const { return phase == Phase::moved; }
    bool ended() const { return phase == Phase::ended; }
    bool cancelled() const { return phase == Phase::cancelled; }
};

}  // namespace engine
