#pragma once

#include "app/records.h"

// The hospital's level, as the player has seen it last; 0 before the first one.
struct KnownLevel {
    static constexpr Reset reset = Reset::game;

    int level = 0;
};
