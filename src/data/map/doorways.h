// Where a room has its door, what lies before it, and on which sides a door can be. The game builds by these
// rules, and the server checks by them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/map/tile.h"

class Tiles;

// The letter of a side as it travels; anything else is no side.
Side sideOf(std::string_view letter);
std::string letterOf(Side side);

// Reception desks are open all round, with their one patient in front of them. All other rooms have walls and
// a door, but for the rescuer room, which has neither.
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
std::vector<Side> availableSides(const Tiles& ground, int room_type, TileRect footprint);
// A desk looks to the first side that is free, best where nobody stands on what it keeps free.
Side receptionSide(const Tiles& ground, TileRect footprint);
// The same for a room of any type. The rescue machine has its door nowhere: that is `none`, and not nothing.
std::vector<Side> doorSides(const Tiles& ground, int room_type, TileRect footprint);
// In another player's hospital it may also stand before a neighbour's door.
Side visitedReceptionSide(const Tiles& ground, TileRect footprint);
