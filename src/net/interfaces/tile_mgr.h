#pragma once

#include <optional>

#include "engine/geometry.h"
#include "framework/tile.h"

namespace interfaces {

struct FreeTile {
    Tile tile;
    std::optional<int> z;
};

// The tiles of the map.
class TileMgr {
 public:
    // Where the middle of a tile lies on the map.
    virtual engine::Point TileToPix(Tile tile) = 0;
    // A free tile of a random land that is unlocked.
    virtual FreeTile getAvailablePosRandom() = 0;
    // The highest land that is unlocked.
    virtual int getOpened() = 0;

 protected:
    ~TileMgr() = default;
};

}  // namespace interfaces
