/*
 * Paths are spliced together here: a stretch the ground searches for itself, then a lane of the
 * walkways, then another searched stretch. One piece that can't be had makes the whole way
 * nothing.
 */
#include "data/map/ways.h"

#include <algorithm>

#include "data/map/tiles.h"

std::optional<TilePath> findWay(const Tiles& ground, const Walkways& walkways, Tile from, Tile to, int lane) {
    const Land start = ground.getLandID(from), target = ground.getLandID(to);
    if (start == Land::none || target == Land::none) return std::nullopt;
    if (start == target) return ground.findPath(from, to);

    // at() throws for a lane outside 0 to 3.
    const TilePath& between = walkways.between(start, target).at(static_cast<std::size_t>(lane));
    auto path = joinLane(ground, from, between);
    // joinLane gives nothing for an empty lane, so back() is only reached on one with tiles.
    const auto rest = path ? ground.findPath(between.back(), to) : std::nullopt;
    if (!rest) return std::nullopt;
    path->insert(path->end(), rest->begin(), rest->end());
    return path;
}

std::optional<TilePath> joinLane(const Tiles& ground, Tile from, const TilePath& lane) {
    auto path = lane.empty() ? std::nullopt : ground.findPath(from, lane.front());
    // The lane's first tile was the goal of the search, so copying starts at the second.
    if (path) path->insert(path->end(), lane.begin() + 1, lane.end());
    return path;
}

TilePath backwards(TilePath path) {
    std::ranges::reverse(path);
    return path;
}

TilePath gateOf(const Walkways& walkways, Land land) {
    TilePath gate;
    for (const TilePath& lane : walkways.fromSpawn(Spawn::a, land)) {
        if (!lane.empty()) gate.push_back(lane.back());
    }
    return gate;
}
