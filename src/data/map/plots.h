// Where rooms stand so that a land holds as many as it can, and where their doors lead: to the aisles between
// them.
#pragma once

#include <iterator>

#include "data/map/tile.h"

struct Plot {
    Tile start;
    Side door;
};

// On the first land. Whoever waits before a front door or one on the right is seen, so these come first. The
// last one is the yard, where furniture stands as long as nobody needs it.
inline constexpr Plot home_plots[] = {
    {{28, 43}, Side::front}, {{17, 33}, Side::right}, {{28, 33}, Side::right}, {{16, 55}, Side::right},
    {{39, 33}, Side::right}, {{39, 55}, Side::right}, {{39, 43}, Side::left},  {{17, 21}, Side::left},
    {{28, 21}, Side::left},  {{39, 21}, Side::left},  {{28, 54}, Side::front}};
inline constexpr Plot yard = home_plots[std::size(home_plots) - 1];

// Behind the main gate everybody comes in, and stands in line before the desks.
inline constexpr TileRect lobby{{16, 43}, {10, 10}};
// The hospital's name hides what stands right behind it.
inline constexpr TileRect behind_sign{{15, 24}, {3, 18}};
inline constexpr Tile desk_places[] = {{22, 49}, {16, 49}};

// The later lands are filled by two rows, with their doors to the aisle between them.
inline constexpr Plot later_plots[] = {
    {{17, 5}, Side::left},   {{28, 5}, Side::left},   {{39, 5}, Side::left},   {{58, 48}, Side::left},
    {{69, 48}, Side::left},  {{80, 48}, Side::left},  {{58, 61}, Side::right}, {{69, 61}, Side::right},
    {{80, 61}, Side::right}, {{17, 73}, Side::left},  {{28, 73}, Side::left},  {{39, 73}, Side::left},
    {{17, 86}, Side::right}, {{28, 86}, Side::right}, {{39, 86}, Side::right}, {{58, 72}, Side::left},
    {{81, 72}, Side::left},  {{58, 85}, Side::right}, {{81, 85}, Side::right}, {{58, 24}, Side::left},
    {{69, 24}, Side::left},  {{80, 24}, Side::left},  {{58, 37}, Side::right}, {{69, 37}, Side::right},
    {{80, 37}, Side::right}};

// Where a room on a plot has its door, so that it takes no other's place.
inline Side doorOfPlot(Tile start) {
    for (const Plot& plot : home_plots) {
        if (plot.start == start) return plot.door;
    }
    for (const Plot& plot : later_plots) {
        if (plot.start == start) return plot.door;
    }
    return Side::none;
}
