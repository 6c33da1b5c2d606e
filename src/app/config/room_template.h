#pragma once

#include <optional>
#include <vector>

#include "framework/tile.h"

// How a room type is laid out inside: which of its tiles furniture blocks, and where staff and patients
// stand. Tiles count from the room's own (0, 0), the nearest corner.
struct RoomTemplate {
    struct Cell {
        enum : int { free = 0, blocked = 1 };
        int objectType = free;
        // Who stands on a tile with a larger number is drawn over those on smaller ones.
        int zorder = 0;
    };
    using Tiles = std::vector<std::vector<Cell>>;  // by x, then by y
    struct Place {
        // Where one waits, and where one works or is treated, if not there.
        Tile idle;
        std::optional<Tile> cure;
        bool num = false;  // taken
    };

    Tile OfficeSize;
    Tiles tile;
    std::vector<Place> member_pos;
    std::vector<Place> room_pos;  // for patients
};
