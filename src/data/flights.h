// The cleaner who flies, for the hospital and the server.
#pragma once

#include "data/staff_rules.h"

// Its face in the staff's table.
inline constexpr int flying_cleaner = 5004;

// The energy that it takes to see to one thing from the air.
constexpr int flightCost(int gear_level) {
    return gear_level >= top_gear_level ? 10 : 15;
}
