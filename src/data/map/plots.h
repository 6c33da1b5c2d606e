// Where rooms stand so that a land holds as many as it can, and where their doors lead: to the aisles between
// them.
#pragma once

#include <iterator>

#include "data/map/tile.h"

struct Plot {
    Tile start;
    Side door;
};
inline constexpr Tile plot_size{10, 10};

// On the first land. A court opens behind the gate, along the street: the first rooms have their doors there,
// ten tiles from each other, so their lines don't meet. The others stand at a way that leads on from it, and
// behind. The last one is the yard at the end of the court, where furniture stands as long as nobody needs
// it, or a second desk for good.
inline constexpr Plot home_plots[] = {
    {{28, 31}, Side::front}, {{28, 43}, Side::front}, {{16, 55}, Side::right}, {{40, 43}, Side::right},
    {{40, 31}, Side::left},  {{28, 53}, Side::front}, {{28, 21}, Side::front}, {{39, 55}, Side::right},
    {{16, 20}, Side::back},  {{40, 21}, Side::front}, {{16, 31}, Side::left}};
inline constexpr Plot yard = home_plots[std::size(home_plots) - 1];

// Behind the main gate everybody comes in, and stands in line before the desks.
inline constexpr TileRect lobby{{16, 43}, {10, 10}};
// The hospital's name hides what stands right behind it.
inline constexpr TileRect behind_sign{{15, 24}, {5, 18}};
// One on each side of the way in, of which the second takes a corner of the yard; then one at an entrance of
// each of the next lands, where new patients come in by then.
inline constexpr Tile desk_places[] = {{22, 50}, {22, 39}, {46, 5}, {34, 75}, {64, 51}};
// The ground before a desk, along which people stand in line, and whatever would stand before their faces.
inline TileRect lineGroundOf(Tile desk) {
    return {desk - Tile{6, 8}, {6, 12}};
}

// The later lands are filled by two rows, with their doors to the aisle between them. No room stands where
// people come in from another land.
inline constexpr Plot later_plots[] = {
    {{16, 5}, Side::left},   {{26, 5}, Side::left},   {{36, 5}, Side::left},   {{17, 73}, Side::left},
    {{39, 73}, Side::left},  {{17, 86}, Side::right}, {{28, 86}, Side::right}, {{39, 86}, Side::right},
    {{70, 49}, Side::left},  {{80, 49}, Side::left},  {{60, 60}, Side::right}, {{70, 61}, Side::right},
    {{80, 61}, Side::right}, {{60, 73}, Side::left},  {{81, 72}, Side::left},  {{59, 85}, Side::right},
    {{81, 85}, Side::right}, {{60, 24}, Side::left},  {{70, 24}, Side::left},  {{80, 24}, Side::left},
    {{60, 37}, Side::right}, {{70, 36}, Side::right}, {{80, 37}, Side::right}};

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
