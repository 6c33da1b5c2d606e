// Where a room has its door, what lies before it, and on which sides a door can be. The game builds by these
// rules, and the server checks by them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/tile.h"

class tiles;

// The letter of a side as it travels; anything else is no side.
Side sideOf(std::string_view letter);
std::string letterOf(Side side);

// The reception desks: open all round, with their one patient in front of them. All others have walls and a
// door, but for the rescuer room, which has neither.
constexpr bool isReception(int room_type) {
    return room_type >= 94 && room_type <= 99;
}
constexpr int rescuer_room = 303;

struct Doorway {
    // Where people wait and enter, on the map.
    Tile enter;
    // The last tile inside and the first one outside, counted from the room's own (0, 0).
    Tile inside, outside;
    // What the room keeps free before its door.
    TileRect front;
};
Doorway doorwayOf(int room_type, TileRect footprint, Side side);

// The sides on which a room with walls can have its door: what lies before it there is floor.
std::vector<Side> availableSides(const tiles& ground, int room_type, TileRect footprint);
// A desk looks to the first side that is free.
Side receptionSide(const tiles& ground, TileRect footprint);
// In another player's hospital it may also stand before a neighbour's door.
Side visitedReceptionSide(const tiles& ground, TileRect footprint);
// Where people who stood on the ground of a rescuer room are put: the first tile around it that can be walked
// on, clockwise from the left corner. Nothing when it is shut in.
std::optional<Tile> tileBeside(const tiles& ground, TileRect footprint);
