#pragma once

#include "data/map/walkways.h"
#include "framework/session.h"

// The walkways of the hospital's map.
class PathManager : public SessionModule<PathManager> {
 public:
    // Reads them, once in a game session.
    void begin(const engine::TileMap& map);

    const Walkways& walkways() const { return walkways_; }

 private:
    Walkways walkways_;
};
