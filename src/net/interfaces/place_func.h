#pragma once

#include "framework/tile.h"

namespace engine {
class Node;
}

namespace interfaces {

// Whether something may stand at a place of the map.
class PlaceFunc {
 public:
    // True when there is a conflict: the ground is taken, or a way would be cut.
    virtual bool IfCanPlaced(const engine::Node& node, Tile size) = 0;
    // Whether somebody could step out beside it.
    virtual bool IfRemovable(Tile start, Tile size) = 0;

 protected:
    ~PlaceFunc() = default;
};

}  // namespace interfaces
