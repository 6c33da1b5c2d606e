#pragma once

#include "engine/geometry.h"
#include "framework/tile.h"

namespace interfaces {

// Whether something may stand at a place of the map.
class PlaceFunc {
 public:
    // True when there is a conflict: the ground is taken, or a way would be cut. The position is that of the
    // room or device on the map: the lowest corner of its first tile.
    virtual bool IfCanPlaced(engine::Point position, Tile size) = 0;
    // Whether somebody could step out beside it.
    virtual bool IfRemovable(Tile start, Tile size) = 0;

 protected:
    ~PlaceFunc() = default;
};

}  // namespace interfaces
