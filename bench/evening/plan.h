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

inline constexpr Tile plot_size{10, 10};
// The rooms stand where the game offers to put them. The yard stays a part of the court behind the gate.
inline constexpr std::span<const Plot> first_plots{home_plots, std::size(home_plots) - 1};
inline constexpr std::array<std::span<const Plot>, 2> all_plots = {first_plots, later_plots};
// Behind the gate. Furniture stands along its walls; the middle is for lines, and for whoever comes in.
inline constexpr TileRect court{{16, 30}, {12, 25}}, middle_of_court{{16, 31}, {11, 23}};

int squaredDistance(Tile one, Tile other);

// The place for a device nearest to a tile: with its back to a wall and a way for two before it. Beside a
// door things stand in pairs. Heaters and what finds no place there stand behind rooms, where nobody sees
// them.
std::optional<Tile> placeForDevice(DeviceKind kind, Tile size, Tile near);
// What a player of this level would put there: the same as on the other side of the door, or else one of
// those that cost them little, and not everywhere the same.
const DeviceRow* deviceFor(DeviceKind kind, Tile place);
struct Furnishing {
    const DeviceRow* type;
    Tile place;
};
// What somebody with money to spare would put up next: what is missing on the other side of a door, then what
// belongs into the court, then plants and benches beside every door that has none.
std::optional<Furnishing> nextOrnament();
