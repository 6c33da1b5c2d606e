#pragma once

#include <optional>

#include "data/map/tile.h"
#include "engine/geometry.h"

namespace interfaces {

// The tiles of the map.
class TileMgr {
 public:
    // Where the middle of a tile lies on the map.
    virtual engine::Point TileToPix(Tile tile) const = 0;
    // A free tile of a random land that is unlocked; nothing when there is none.
    virtual std::optional<Tile> getAvailablePosRandom() = 0;
    // The highest land that is unlocked.
    virtual Land getOpened() const = 0;

 protected:
    ~TileMgr() = default;
};

}  // namespace interfaces
