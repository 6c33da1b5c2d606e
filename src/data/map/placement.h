// Where a room or a device may stand. The game asks at every step of a drag, the server before it lets
// anything be built.
#pragma once

#include <vector>

#include "data/map/tile.h"

class Tiles;

// Whether all of it is floor with nothing on it, in whatever land.
bool isFloor(const Tiles& ground, TileRect area);

// Its tiles on which something stands already, or that are locked.
std::vector<Tile> takenTiles(const Tiles& ground, TileRect area);

// Whether nothing can stand there: tiles leave the grid, are taken or locked, or the people around them could
// no longer reach each other.
bool isBlocked(const Tiles& ground, TileRect footprint);

// So many tiles behind a room, towards the top of the screen, its walls hide what stands there.
inline constexpr int hidden_by_walls = 4;
// Whether the walls of a room there hide any of a thing.
bool hides(TileRect room, TileRect thing);
// Whether a room stands before any of it.
bool isHidden(const Tiles& ground, TileRect footprint);

// With so much around what lies before a door, whoever comes out has room enough.
inline constexpr int free_around_doors = 2;
inline TileRect widened(TileRect area, int by) {
    return {area.start - Tile{by, by}, area.size + Tile{2 * by, 2 * by}};
}
// Whether furniture there is in nobody's way: along a wall, a fence or the hospital's name, with a way for
// three before it, and neither at a door nor at the mouth of a narrower way.
bool standsAside(const Tiles& ground, TileRect thing);

// The places that a land has left for rooms, put side by side with a way between them.
class RoomPlaces {
 public:
    RoomPlaces(const Tiles& ground, Land land);
    // How many, once something stands here.
    int leftBeside(TileRect taken) const;

 private:
    std::vector<Tile> starts_;
};

// Whether somebody could step out right beside what stands there. What nobody can reach is not lifted.
bool isReachable(const Tiles& ground, TileRect footprint);
