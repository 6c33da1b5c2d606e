#pragma once

#include <functional>

#include "app/map/map_camera.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/tile.h"

// Lets the finger move something over the map that is not built yet, from tile to tile; at a border of the
// screen the map moves on below it. Rooms and devices are placed with it.
class PlacingDrag {
 public:
    // `moved` is told whenever it stands on another tile.
    PlacingDrag(engine::Node& node, std::function<void()> moved);

    // The first tile of what the node shows, and back.
    Tile tile() const;
    void standOn(Tile tile);
    // Where something new appears: in the middle of the screen.
    void standInView();

    void touched(const engine::Touch& touch);
    // Where the finger is while it drags.
    engine::Point finger() const { return finger_; }

 private:
    void scroll();

    engine::Handle<> node_;
    std::function<void()> moved_;
    engine::Point grab_, finger_;
    bool dragging_ = false;
    engine::Registration scrolling_;
};
