#pragma once

#include <functional>

#include "data/map/tile.h"

class Tiles;

// Where something comes to stand that the player has dropped here: against a wall or the border of its land,
// if that is a step or two away, and where most places are left for other rooms. So there are no strips of
// which nobody has any use. `suits` tells what a place must have.
Tile clingingPlace(const Tiles& ground, TileRect dropped, const std::function<bool(TileRect there)>& suits);
