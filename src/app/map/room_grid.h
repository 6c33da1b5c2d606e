#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "framework/tile.h"

// The floor of one room, counted in its own tiles.
class RoomGrid {
 public:
    struct Cell {
        std::uint8_t objectType = 0;  // 0 free, 1 taken by furniture; people also walk over 4 and 5
        int zorder = 0;
    };

    RoomGrid() = default;
    explicit RoomGrid(Tile size) : size_(size), cells_(static_cast<std::size_t>(size.x) * size.y) {}

    Tile size() const { return size_; }
    bool contains(Tile tile) const { return TileRect{{0, 0}, size_}.contains(tile); }
    Cell& operator[](Tile tile) { return cells_[static_cast<std::size_t>(tile.y) * size_.x + tile.x]; }
    const Cell& operator[](Tile tile) const {
        return cells_[static_cast<std::size_t>(tile.y) * size_.x + tile.x];
    }

 private:
    Tile size_;
    std::vector<Cell> cells_;
};
