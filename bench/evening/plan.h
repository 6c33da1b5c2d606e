// How the measured player composes a hospital, so that whoever comes to visit wants one like it.
#pragma once

#include <array>
#include <iterator>
#include <optional>
#include <span>

#include "data/map/plots.h"
#include "data/map/tile.h"

enum class DeviceKind;
struct DeviceRow;

// The rooms stand where the game offers to put them. The yard stays a part of the court behind the gate.
inline constexpr std::span<const Plot> first_plots{home_plots, std::size(home_plots) - 1};
inline constexpr std::array<std::span<const Plot>, 2> all_plots = {first_plots, later_plots};
// Behind the gate.
inline constexpr TileRect court{{16, 30}, {12, 25}};

int squaredDistance(Tile one, Tile other);

// The place for a device nearest to a tile: in nobody's way, in one of the groups that stand along the walls,
// each of another kind. What finds none there stands behind rooms, where nobody sees it.
std::optional<Tile> placeForDevice(DeviceKind kind, Tile size, Tile near);
// What a player of this level would put there: one of those that cost them little. A group is of a kind, and
// the next one of another.
const DeviceRow* deviceFor(DeviceKind kind, Tile place);
struct Furnishing {
    const DeviceRow* type;
    Tile place;
};
// A large thing for a land that has none yet, another one for each.
std::optional<Furnishing> nextCentrepiece();
// What somebody with money to spare would put up next: what is missing in the groups nearest to the gate.
std::optional<Furnishing> nextOrnament();
