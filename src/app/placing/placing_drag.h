#pragma once

#include <functional>
#include <optional>

#include "app/map/map_camera.h"
#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/registration.h"

// Lets the finger move something over the map that does not stand yet, from tile to tile; at a border of the
// screen the map moves on below it. Rooms and devices are placed with it. What is moved stands on the lowest
// corner of its first tile, with the middle of its lower edge.
class PlacingDrag {
 public:
    // `moved` is told whenever it has come to another tile.
    PlacingDrag(engine::Node& node, std::function<void()> moved);

    // The first tile of what the node shows.
    Tile tile() const;
    void standOn(Tile tile);
    // Where something new appears: in the middle of the screen.
    void standInView();
    // Or under a finger that already holds it, in its middle.
    void hold(const engine::Touch& touch);

    void touched(const engine::Touch& touch);
    // It stays where it is, though a finger may still lie on it.
    void letGo();

    // The border of the screen at which the map moves on.
    static MapCamera::Border borderAt(engine::Point finger, engine::Size screen, bool editing);

 private:
    void step(Tile to);
    void scroll();

    engine::Handle<> node_;
    std::function<void()> moved_;
    // The first finger on it; others change nothing.
    std::optional<int> held_by_;
    // Where the finger holds the node, from the point on which it stands; and where it is on the screen.
    engine::Point grip_, finger_;
    engine::Registration scrolling_;
    double scraped_at_ = 0;
};
