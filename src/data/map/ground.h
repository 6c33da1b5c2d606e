#pragma once

#include "data/map/tiles.h"
#include "framework/tile.h"

namespace engine {
struct TileMap;
}

// Lays the ground as the hospital's map says: the lands, all locked, what is cut out of them, and the
// walkways that must stay free. Needs the table of lands.
void layGround(tiles& ground, const engine::TileMap& map);
