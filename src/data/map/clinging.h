#pragma once

#include <functional>

#include "data/map/tile.h"

class Tiles;

// Where something comes to stand that the player has dropped here: a step or two farther, if more rooms then
// find a place beside it, or if it leans against a wall or the border of its land. So no strips are left of
// which nobody has any use. `suits` tells what a place must have.
Tile clingingPlace(const Tiles& ground, TileRect dropped, const std::function<bool(TileRect there)>& suits);
