#pragma once

#include <optional>

#include "app/map/astar_ex.h"
#include "data/map/tile.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "framework/session.h"

namespace engine {
class Random;
struct TileMap;
}  // namespace engine

// The ways of everybody who walks. Inside a land people find their own way; between the lands, to the edges
// of the map and to the dormitories they keep to one of four lanes, drawn anew each time.
class PathManager : public SessionModule<PathManager> {
 public:
    // Reads the lanes from the hospital's map, once in a game session.
    void Init(const engine::TileMap& map, engine::Random& random);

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
    const TilePath& draw(const Walkways::Lanes& lanes);
    std::optional<TilePath> joinLane(Tile from, const TilePath& lane) const;

    const tiles& tiles_ = tiles::getInstance();
    Walkways walkways_;
    engine::Random* random_ = nullptr;
    AStarEx room_search_;
};
