// Where a room or a device may stand. The game asks at every step of a drag, the server before it lets
// anything be built.
#pragma once

#include "framework/tile.h"

class tiles;

// Why not: they leave the grid, are taken or locked, or people around them could no longer reach each other.
bool isBlocked(const tiles& ground, TileRect footprint);

// Somebody could step out beside it: only then it may be lifted.
bool isReachable(const tiles& ground, TileRect footprint);
