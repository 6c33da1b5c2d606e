// The part of the map that is on the screen, where its tiles lie, and which side one sees of whoever is
// there.
#pragma once

#include <algorithm>
#include <cmath>

#include "data/map/tile.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "hospital/person.h"

struct MapView {
    engine::Point from, to;
    // How much larger than the map is what has to be read: 1, unless the player sees it from afar.
    float reading;

    explicit MapView(const engine::Node& map)
        : from(map.toLocal({0, 0})),
          to(map.toLocal({engine::stage().size().width, engine::stage().size().height})),
          reading(std::max(0.8f / map.scaleX(), 1.f)) {}

    // From there one wants to see the house: only what calls for help is said over it.
    bool isFar() const { return reading > 1.01f; }

    // Whether one sees something of a picture that stands there: pictures are taller than wide.
    bool shows(engine::Point feet) const {
        constexpr float aside = 50, above = 110, below = 30;
        return feet.x > from.x - aside && feet.x < to.x + aside && feet.y > from.y - above &&
               feet.y < to.y + below;
    }
};

// The middle of a tile, on ground that is so wide: rooms count their tiles as the map does.
inline engine::Point middleOf(Tile tile, float width) {
    return {width / 2 + 16 * static_cast<float>(tile.x - tile.y),
            8 * static_cast<float>(tile.x + tile.y + 1)};
}

// A place between tiles, counted in them.
inline engine::Point onMap(double x, double y, float width) {
    return {width / 2 + 16 * static_cast<float>(x - y), 8 * static_cast<float>(x + y)};
}

inline engine::Point centreOf(const TileRect& area, float width) {
    return onMap(area.start.x + area.size.x / 2., area.start.y + area.size.y / 2., width);
}

// The drawing order of what stands at this height of the map, also between two tiles: as Tiles::getZorder.
inline int orderAt(float y) {
    return std::clamp(static_cast<int>(std::lround(5010 - 1.25f * y)), 11, 9999);
}

// Where somebody who walks over the map is at this time.
inline engine::Point placeOf(const hospital::Walker& walker, hospital::Step now, float width) {
    const engine::Point from = middleOf(walker.from, width);
    return from + (middleOf(walker.tile, width) - from) * static_cast<float>(walker.progress(now));
}

// Which way somebody looks that moves like this on the map.
constexpr hospital::Facing facingAlong(engine::Point way) {
    using hospital::Facing;
    if (way.y > 0) return way.x > 0 ? Facing::up_x : Facing::up_y;
    return way.x > 0 ? Facing::down_y : Facing::down_x;
}

// Towards the top of the screen one sees them from behind.
constexpr bool looksAway(hospital::Facing facing) {
    return facing == hospital::Facing::up_x || facing == hospital::Facing::up_y;
}
constexpr bool isMirrored(hospital::Facing facing) {
    return facing == hospital::Facing::down_y || facing == hospital::Facing::up_y;
}
