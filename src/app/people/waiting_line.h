// The ground on which people stand so that one sees each of them, and the lines that they form there.
#pragma once

#include <cstddef>
#include <vector>

#include "data/map/tiles.h"
#include "engine/geometry.h"

struct StandingGround {
    const Tiles& ground;
    float width;                         // of the map
    const std::vector<TileRect>& desks;  // one looks over them
    std::vector<engine::Point> taken = {};

    // 1 where one sees a face well, as nobody is too near; `wanted` times as much room may be asked for.
    float roomAt(engine::Point place, float wanted = 1) const;
    bool carries(engine::Point place) const;
    // Whether one gets there without going through a wall or a thing.
    bool isClear(engine::Point from, engine::Point to) const;
    // Behind a room one sees nobody well.
    bool isOpen(engine::Point place) const;
};

// Where a line begins, and what it keeps away from.
struct LineGround : StandingGround {
    engine::Point door;
    // From there it comes: straight on is best. The door itself, if all ways are as good.
    engine::Point behind;
    std::vector<engine::Point> busy = {};  // others sit, serve or go in there
    // In steps of a line: from all others, whose places are `taken`, and from who is busy.
    float from_others = 0, from_busy = 0;
};

// Makes a line longer until it has so many places: one behind the other, as straight as it can be. It may
// come to an end before.
void prolong(std::vector<engine::Point>& line, std::size_t count, const LineGround& around);
