// How the measured player composes a hospital, so that whoever comes to visit wants one like it.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "data/map/plots.h"
#include "data/map/tile.h"

enum class DeviceKind;
struct DeviceRow;

// On the first land, a court opens behind the gate. From there a promenade runs along the front, with doors
// and lines that one sees from the street, and two aisles lead to the rooms behind. The nearest ones come
// first.
inline constexpr Plot first_plots[] = {
    {{30, 43}, Side::front}, {{19, 33}, Side::front}, {{16, 55}, Side::right}, {{29, 54}, Side::front},
    {{39, 55}, Side::right}, {{40, 43}, Side::left},  {{30, 33}, Side::right}, {{19, 21}, Side::front},
    {{30, 21}, Side::left},  {{40, 33}, Side::right}, {{40, 20}, Side::left}};
inline constexpr std::array<std::span<const Plot>, 2> all_plots = {first_plots, later_plots};
inline constexpr Tile plot_size{10, 10};

// Both look towards the gate, and the court before them is for their lines.
inline constexpr Tile desks[] = {{23, 50}, {23, 45}};
inline constexpr TileRect court{{16, 44}, {13, 9}};
// The short way from there to the aisle behind the promenade.
inline constexpr TileRect short_cut{{29, 20}, {1, 25}};

int squaredDistance(Tile one, Tile other);

// The place for a device nearest to a tile: with its back to a wall and a way for two before it. Beside a
// door things stand in pairs. Heaters and what finds no place there stand behind rooms, where nobody sees
// them.
std::optional<Tile> placeForDevice(DeviceKind kind, Tile size, Tile near);
// What a player of this level would put there: the same as on the other side of the door, or else one of
// those that cost them little, and not everywhere the same.
const DeviceRow* deviceFor(DeviceKind kind, Tile place);
// What is missing on the other side of a door.
struct Furnishing {
    const DeviceRow* type;
    Tile place;
};
std::optional<Furnishing> missingCounterpart();
