// Where rooms stand so that a land holds as many as it can, and where their doors lead: to the aisles between
// them.
#pragma once

#include "data/map/tile.h"

struct Plot {
    Tile start;
    Side door;
};

// On the first land, around the desk and what patients use behind the entrance.
inline constexpr Plot home_plots[] = {
    {{17, 55}, Side::right}, {{28, 43}, Side::left}, {{17, 43}, Side::left},  {{17, 33}, Side::right},
    {{28, 33}, Side::right}, {{39, 43}, Side::left}, {{39, 55}, Side::right}, {{39, 33}, Side::right},
    {{17, 21}, Side::left},  {{28, 21}, Side::left}, {{39, 21}, Side::left}};

// The later lands are filled by two rows, with their doors to the aisle between them.
inline constexpr Plot later_plots[] = {
    {{17, 5}, Side::left},   {{28, 5}, Side::left},   {{39, 5}, Side::left},   {{58, 48}, Side::left},
    {{69, 48}, Side::left},  {{80, 48}, Side::left},  {{58, 61}, Side::right}, {{69, 61}, Side::right},
    {{80, 61}, Side::right}, {{17, 73}, Side::left},  {{28, 73}, Side::left},  {{39, 73}, Side::left},
    {{17, 86}, Side::right}, {{28, 86}, Side::right}, {{39, 86}, Side::right}, {{58, 72}, Side::left},
    {{81, 72}, Side::left},  {{58, 85}, Side::right}, {{81, 85}, Side::right}, {{58, 24}, Side::left},
    {{69, 24}, Side::left},  {{80, 24}, Side::left},  {{58, 37}, Side::right}, {{69, 37}, Side::right},
    {{80, 37}, Side::right}};
