// The ground outside the rooms, for those who wait there: where one sees them well, and where they are in
// nobody's way.
#pragma once

#include <cstddef>
#include <functional>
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
    // Around walls and things, the last corner first: that is `to`.
    std::vector<engine::Point> wayBetween(engine::Point from, engine::Point to) const;
    // The best place that one can walk to from there. Each tile on the way costs so much, and others may
    // stand there.
    engine::Point bestAround(engine::Point wanted, float each_tile,
                             const std::function<float(engine::Point)>& crowd) const;

    // The places of a line before this room, one behind the other, as straight as it can be, and beside the
    // `others`. There may be fewer than asked for.
    std::vector<engine::Point> lineBefore(const hospital::Room& room, std::size_t longest,
                                          const std::vector<engine::Point>& others) const;

 private:
    std::size_t indexOf(Tile tile) const;
    bool carriesAt(Tile tile) const;
    bool isClear(engine::Point from, engine::Point to) const;
    float costOf(engine::Point place, const std::vector<float>& costs) const;
    template <class LeadsOn, class GoesOn>
    void spread(Tile start, LeadsOn leadsOn, GoesOn goesOn) const;
    void layStreets(const hospital::Hospital& hospital);
    void findLanes(const hospital::Hospital& hospital);

    const Tiles& tiles_;
    float width_;
    // Of each tile, what speaks against standing there, whoever else does: 1 is as bad as a hidden face. And
    // how much of that is what one doesn't see.
    std::vector<float> costs_, hidden_;
    std::vector<bool> carries_;
    // Where somebody sits, serves, or goes in and out.
    std::vector<engine::Point> busy_;
    // Kept from one search to the next.
    mutable std::vector<int> steps_;
    mutable std::vector<Tile> found_;
};
