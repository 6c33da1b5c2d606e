#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "data/map/tile.h"
#include "framework/session.h"

struct TileInfo {
    Land landBlock = Land::none;
    bool isLocked = false;
    TileType objectType = TileType::none;
};

// What is on every tile of a hospital's ground, and the way from one tile to another. The game has one for
// the hospital on show; the server makes its own to check what a player builds. Any tile may be asked for:
// outside the grid there is no floor.
class Tiles : public SessionModule<Tiles> {
 public:
    // --- Laying the ground: layGround() does it from the map's file.

    // An empty grid of this size.
    void layTiles(Tile size);
    // These tiles get a floor and belong to a land, which is locked.
    void initLandInfo(Land land, TileRect area);
    // These lose their floor again.
    void initTrimLand(TileRect area);
    void unlockLand(Land land);
    void lockLand(Land land);

    // --- What is on a tile.

    // The whole grid.
    TileRect area() const { return {{0, 0}, size_}; }
    bool contains(Tile tile) const { return area().contains(tile); }
    Land getLandID(Tile tile) const { return fields_[indexOf(tile)].land; }
    bool isLandLocked(Tile tile) const { return fields_[indexOf(tile)].locked; }
    TileType getTileType(Tile tile) const { return types_[indexOf(tile)]; }
    TileInfo getTileInfo(Tile tile) const { return {getLandID(tile), isLandLocked(tile), getTileType(tile)}; }

    // Puts a room, a device or litter on the floor, or with `floor` takes it off again: a walkway beneath it
    // stays one. Only a walkway can be laid where there is no floor.
    void setObjectType(Tile tile, TileType type);
    // How often something has been put where people could walk. Whoever has a way over it looks again.
    int timesTaken() const { return times_taken_; }

    // A room counts the tiles before its door: +1 when it gets the door, -1 when it moves or goes.
    void changeOfficeGates(Tile tile, int delta);

    // The drawing order of what stands on a tile: the lower on the screen, the further in front. Always above
    // 10 and below 10000, outside the grid too.
    static int getZorder(Tile tile);

    // --- Walking.

    // The shortest way within a land, going straight as long as it can: all tiles after `from`, up to `to`.
    // These two may be taken, and one of them may lie beside the land. Nothing when there is no way.
    std::optional<TilePath> findPath(Tile from, Tile to) const;

    // The wanted tile that is reached soonest, and the way to it, as findPath() counts ways: of two that are
    // as near, the one that is named first. It costs one search, however many are wanted.
    struct Nearest {
        std::size_t which = 0;  // its place among the wanted
        TilePath path;
    };
    std::optional<Nearest> findNearest(Tile from, std::span<const Tile> wanted) const;

 private:
    struct Field {
        Land land = Land::none;
        bool locked = false;
        bool floor = false;
        bool walkway = false;
        TileType object = TileType::none;  // what was put on it
        int doors = 0;                     // how many doors open onto it
    };

    // The grid has a margin of one tile, so that every tile has its four neighbours. Whatever lies outside
    // is the margin's first tile, which stays empty.
    int stride() const { return size_.x + 2; }
    int indexOf(Tile tile) const { return contains(tile) ? (tile.y + 1) * stride() + tile.x + 1 : 0; }
    // Changes the tiles of an area, as far as it lies in the grid.
    template <class Change>
    void change(TileRect area, Change change);
    template <class IsGoal>
    void spread(int from, Land land, IsGoal isGoal) const;
    TilePath descend(int from) const;

    Tile size_;
    int times_taken_ = 0;
    std::vector<Field> fields_ = std::vector<Field>(1);
    // What the fields come to, for those who ask for many: what is on a tile, and the land in which people
    // can walk over it.
    std::vector<TileType> types_ = std::vector<TileType>(1);
    std::vector<Land> walkable_ = std::vector<Land>(1);

    // Kept from one search to the next: how many steps a tile lies from where the search began, counted from
    // 1, and the tiles that were found.
    mutable std::vector<int> steps_, found_;
    // The tiles that findNearest() looks for, by their places among the wanted, counted from 1. All 0 between
    // two searches.
    mutable std::vector<int> wanted_;
};
