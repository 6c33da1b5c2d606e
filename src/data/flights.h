// The cleaner who flies, for the hospital and the server.
#pragma once

#include "data/staff_rules.h"

// The energy that it takes to see to one thing from the air.
constexpr int flightCost(int gear_level) {
    return gear_level >= top_gear_level ? 10 : 15;
}
