#pragma once

#include <optional>

#include "data/map/astar_ex.h"
#include "data/map/tile.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"
#include "framework/session.h"

namespace engine {
class Random;
struct TileMap;
}  // namespace engine

// The ways (data/map/ways.h) over the ground of the hospital on show. It draws the lanes.
class PathManager : public SessionModule<PathManager> {
 public:
    // Reads the lanes from the hospital's map, once in a game session.
    void Init(const engine::TileMap& map, engine::Random& random);

    const Walkways& walkways() const { return walkways_; }

    // --- Ways from a tile, without the tile itself. Nothing when there is none.

    std::optional<TilePath> FindPath(Tile from, Tile to);
    // Inside a room, by its own floor: here the tile itself comes first. Empty when no way leads there;
    // nothing when there is nothing to look for, because one is there already or furniture stands on the
    // target.
    std::optional<TilePath> FindPath(Tile from, Tile to, const RoomTemplate::Tiles& room);
    // Out of the hospital, to the edge of the map.
    std::optional<TilePath> PatientLeave(Tile from);
    // To the door of dormitory 1, 2 or 3.
    std::optional<TilePath> staffRelax(Tile from, int dormitory);

    // --- The lanes alone.

    // Begins on the tile where somebody comes onto the map.
    TilePath GetPathBornToLand(Spawn spawn, Land land);
    TilePath getPathLandToDorm(Land land, int dormitory);
    TilePath getPathDormToLand(Land land, int dormitory);
    // Where people come into a land, a tile for each lane. Empty when the map has no way there.
    TilePath GetLandGate(Land land) const;

 private:
    int drawLane();

    const tiles& tiles_ = tiles::getInstance();
    Walkways walkways_;
    engine::Random* random_ = nullptr;
    AStarEx room_search_;
};
