// The ground on which people stand so that one sees each of them, and the lines that they form there.
#pragma once

#include <cstddef>
#include <vector>

#include "data/map/tiles.h"
#include "engine/geometry.h"

struct StandingGround {
    const Tiles& ground;
    float width;  // of the map
    std::vector<engine::Point> taken;
    bool outside = true;  // the pavement before the gate too

    // 1 where one sees a face well, as nobody is too near; `wanted` times as much room may be asked for.
    float roomAt(engine::Point place, float wanted = 1) const;
    bool carries(engine::Point place) const;
    // Whether one gets there without going through a wall or a thing.
    bool isClear(engine::Point from, engine::Point to) const;
    // Behind a room one sees nobody well.
    bool isOpen(engine::Point place) const;
};

// Makes a line longer that begins before this door, until it has so many places: one behind the other, as
// straight as it can be. It may come to an end before.
void prolong(std::vector<engine::Point>& line, engine::Point door, std::size_t count, StandingGround around);
