#pragma once

#include "data/map/tile.h"
#include "engine/geometry.h"

// Tells a room or a device on the map what the rules of data/map/placement.h say of the place where it is.
struct PlaceCheck {
    // True when it cannot stand there. The position is that of the thing that is dragged over the map: the
    // lowest corner of its first tile.
    static bool isBlocked(engine::Point position, Tile size);
};
