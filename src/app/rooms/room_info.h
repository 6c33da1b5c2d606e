#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/map/room_template.h"
#include "data/map/tile.h"
#include "engine/node.h"

// What a room knows of itself. The simulation has a room of its own (hospital/room.h).
struct RoomInfo {
    std::string room_id;
    int room_type = 0;  // desk_room for every reception desk
    int tab_type = 0;
    int employ_worktype = 0;  // who works here: 1 doctor, 2 nurse, 0 nobody
    Tile size;

    // Its inside, in tiles from its own (0, 0): what is in the way, and the places of staff and patients. A
    // desk's one patient stands before it, on a tile of the map.
    RoomTemplate::Tiles tile;
    std::vector<RoomTemplate::Place> member_pos, room_pos;

    // --- Known once the room has its door. The rescuer room never has one.

    Side door = Side::none;
    std::optional<Tile> enter_pos;  // on the map
    struct Exit {
        Tile inside, outside;
    };
    std::optional<Exit> exit_pos;
    int zorder = 0;
    // Whoever is inside is drawn in here.
    engine::Handle<> layer;
};

// Of the rooms that stand and work, by id.
using RoomInfoTable = std::map<std::string, std::shared_ptr<RoomInfo>>;
