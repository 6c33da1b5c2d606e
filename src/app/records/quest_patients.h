#pragma once

#include "app/records.h"

// The patients of the union quest that runs: how many have come, of how many.
struct unionData {
    static constexpr Reset reset = Reset::session;
    int pre_out = 0;
    int out = 0;
    int max = 0;
    int left = 0;
};

// The same for the tournament's quest.
struct competionData {
    static constexpr Reset reset = Reset::session;
    int out = 0;
    int max = 100;
};
