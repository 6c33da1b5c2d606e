#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"

namespace engine {
struct TileMap;
}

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
    // Whoever treats the patient on a place stands on the staff's place with the same number.
    std::vector<Place> member_pos;
    std::vector<Place> room_pos;  // for patients
};

// What a tile map of a room says. In its group "object" furniture has the type "block", and places go by
// their names: "doctor_position_1" with "doctor_cure_1", "patient_position_1" with "patient_cure_1", and so
// on. Nothing when something stands outside the room; the log says what.
std::optional<RoomTemplate> readRoomTemplate(const engine::TileMap& map, const std::string& file);
