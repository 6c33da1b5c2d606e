// The ways of everybody who walks, from a tile, without the tile itself. Inside a land people find their own
// way; between the lands, to the edges of the map and to the dormitories they keep to one of the four lanes
// of data/map/walkways.h, which the caller draws anew each time.
#pragma once

#include <optional>

#include "data/map/tile.h"
#include "data/map/walkways.h"

class Tiles;

// Between two tiles, over the lane 0 to 3 when they lie in different lands. Nothing when there is none.
std::optional<TilePath> findWay(const Tiles& ground, const Walkways& walkways, Tile from, Tile to, int lane);
// To where a lane begins, and along it:
//
//     out of the hospital   joinLane(ground, from, backwards(walkways.fromSpawn(exit, land)[lane]))
//     to a dormitory        joinLane(ground, from, walkways.toDormitory(land, dormitory)[lane])
std::optional<TilePath> joinLane(const Tiles& ground, Tile from, const TilePath& lane);

// The same way the other way round.
TilePath backwards(TilePath path);
// Where people come into a land, a tile for each lane. Empty when the map has no way there.
TilePath gateOf(const Walkways& walkways, Land land);
