#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "framework/session.h"
#include "framework/tile.h"

struct TileInfo {
    Land landBlock = Land::none;
    bool isLocked = false;
    TileType objectType = TileType::none;
};

// What is on every tile of a hospital's ground, and the way from one tile to another. The game has one for
// the hospital on show; the server makes its own to check what a player builds. Any tile may be asked for:
// outside the grid there is no floor.
class tiles : public SessionModule<tiles> {
 public:
    // --- Laying the ground (ground.h does it from the map's file).

    // An empty grid of this size.
    void init_all_tiles(Tile size);
    // These tiles get a floor and belong to a land, which is locked.
    void initLandInfo(Land land, TileRect area);
    // These lose their floor again.
    void initTrimLand(TileRect area);
    void unlockLand(Land land);

    // --- What is on a tile.

    Tile size() const { return size_; }
    Land getLandID(Tile tile) const;
    bool isLandLocked(Tile tile) const;
    TileType getTileType(Tile tile) const;
    TileInfo getTileInfo(Tile tile) const;

    // Puts a room, a device or litter on a floor, or takes it off with `floor`: a walkway is a walkway again
    // then. Where there is no floor, nothing changes, but for a walkway, which may cross the open ground.
    void setObjectType(Tile tile, TileType type);

    // A room counts the tiles before its door: +1 when it gets the door, -1 when it moves or goes.
    void changeOfficeGates(Tile tile, int delta);

    // The drawing order of what stands on a tile: the lower on the screen, the further in front. Always above
    // 10 and below 10000, outside the grid too.
    static int getZorder(Tile tile);

    // --- Walking.

    // The shortest way within a land, going straight as long as it can: all tiles after `from`, up to `to`.
    // These two may be taken, and one of them may lie beside the land. Nothing when there is no way.
    std::optional<TilePath> findPath(Tile from, Tile to) const;

 private:
    struct Field {
        Land land = Land::none;
        bool locked = false;
        bool floor = false;
        bool walkway = false;
        int doors = 0;                     // how many doors open onto it
        TileType object = TileType::none;  // what was put on it
    };
    std::size_t indexOf(Tile tile) const;
    Field* find(Tile tile);
    void update(const Field& field);

    Tile size_;
    std::vector<Field> fields_;
    std::vector<TileType> types_;
};
