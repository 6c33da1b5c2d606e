#pragma once

#include <functional>

#include "app/records.h"

// Who leads the player's union came with the hospital's record, and is told when that is on show.
struct UnionLead {
    static constexpr Reset reset = Reset::session;

    std::function<void()> seen = [] {};
};
