// The ground outside the rooms, for those who wait there: where one sees them well, and where they are in
// nobody's way.
#pragma once

#include <cstddef>
#include <vector>

#include "data/map/tile.h"
#include "engine/geometry.h"
#include "hospital/hospital.h"

// How far apart two stand: from 1 on, one sees both from head to foot.
float apartOn(engine::Point one, engine::Point other);
// By how much less than `wanted` the nearest of others is away.
float tightnessAt(engine::Point place, const std::vector<engine::Point>& others, float wanted);

class StandingGround {
 public:
    // The map is so wide.
    StandingGround(const hospital::Hospital& hospital, float width);

    bool carries(engine::Point place) const;
    // Whether one gets there without going through a wall or a thing.
    bool isClear(engine::Point from, engine::Point to) const;
    // What speaks against standing there, whoever else does: 1 is as bad as a hidden face.
    float costOf(engine::Point place) const;

    // The places of a line before this room, one behind the other, as straight as it can be, and beside the
    // `others`. There may be fewer than asked for.
    std::vector<engine::Point> lineBefore(const hospital::Room& room, std::size_t longest,
                                          const std::vector<engine::Point>& others) const;

 private:
    std::size_t indexOf(Tile tile) const;
    void findLanes(const hospital::Hospital& hospital);

    const Tiles& tiles_;
    float width_;
    // Of each tile.
    std::vector<float> costs_;
    // Where somebody sits, serves, or goes in and out.
    std::vector<engine::Point> busy_;
};
