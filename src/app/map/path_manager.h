#pragma once

#include <array>
#include <optional>

#include "framework/session.h"
#include "framework/tile.h"

class RoomGrid;
namespace engine {
class Random;
struct TileMap;
}  // namespace engine

// Where people come onto the map: a, b and c patients on foot, d the ambulance, e the coach, f and g the main
// entrance.
enum class Spawn { a, b, c, d, e, f, g };

// The ways of everybody who walks. Inside a land people find their own way; between the lands, to the edges
// of the map and to the dormitories they keep to one of four lanes, drawn anew each time.
class PathManager : public SessionModule<PathManager> {
 public:
    // Reads the lanes from the hospital's map, once in a game session, after the ground was laid.
    void Init(const engine::TileMap& map, engine::Random& random);

    // --- Ways from a tile. Nothing when there is none; the tile itself is not in it.

    std::optional<TilePath> FindPath(Tile from, Tile to);
    // Inside a room, by its own floor: from the tile that one stands on. Empty when no way leads there;
    // nothing when there is nowhere to go: one is there already, or furniture stands on it.
    std::optional<TilePath> FindPath(Tile from, Tile to, const RoomGrid& room);
    // Out of the hospital, to the edge of the map.
    std::optional<TilePath> PatientLeave(Tile from);
    // To a dormitory, 1 to 3.
    std::optional<TilePath> staffRelax(Tile from, int dormitory);

    // --- The lanes. An empty path when there is no such lane.

    // Starts where the character is put on the map.
    TilePath GetPathBornToLand(Spawn spawn, Land land);
    TilePath getPathLandToDorm(Land land, int dormitory);
    TilePath getPathDormToLand(Land land, int dormitory);
    // Where people come into a land, a tile for each lane.
    std::array<Tile, 4> GetLandGate(Land land) const;
};
