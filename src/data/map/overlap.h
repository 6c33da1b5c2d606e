/*
 * Tells whether two rectangles share a tile; x 0 to 2 and x 3 to 5 merely touch, and don't.
 */
#pragma once
#include <vector>

#include "data/map/tile.h"

class Tiles;
std::vector<Side> doorSides(const Tiles& ground, int room_type, TileRect footprint);
inline bool overlap(const TileRect& one, const TileRect& other) {
    return one.start.x < other.start.x + other.size.x && other.start.x < one.start.x + one.size.x &&
           one.start.y < other.start.y + other.size.y && other.start.y < one.start.y + one.size.y;
}
