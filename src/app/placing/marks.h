#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "app/records.h"
#include "data/map/tile.h"
#include "engine/node.h"

// What keeps something from standing where it is held.
struct Hindrance {
    // On which of its tiles something else stands, counted from its own (0, 0).
    std::vector<Tile> taken;
    // To the nearest place where it fits.
    std::optional<Tile> way_out;

    bool operator==(const Hindrance&) const = default;
};

// What hovers over a thing on the map while it is placed. Each mark is a child of the thing until somebody
// removes it.

// Arrows along its four sides: green where it can stand, else only those to where it could. Those behind it
// stand `over` its ground.
engine::Node& addArrows(engine::Node& thing, bool free, float over, std::optional<Tile> way_out = {});
// A golden line around it, on the same ground: the buttons beside it belong to this one. Without walls it
// runs along the front alone.
engine::Node& addOutline(const engine::Node& thing, float walls);
// The ground from which it was lifted, on the map below it: a tap there is for whoever wants it back.
engine::Node& addHome(const engine::Node& thing, std::function<void()> tapped);
// The pin on it: buttons leave it free.
struct WayBack {
    static constexpr Reset reset = Reset::session;
    engine::Handle<> pin = {};
};
// An answer of the server is awaited.
engine::Node& addWaiting(engine::Node& thing);
