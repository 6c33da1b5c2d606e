#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/config/game_config.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/room_view.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/map/ground.h"
#include "data/map/placement.h"
#include "data/rooms.h"
#include "data/table.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "framework/value.h"

// A hospital that is full, on ground where all lands are open: as the server tells of it, or only its looks.

// The game's tables and its map, on which nothing stands yet.
inline void openGrounds(engine::Engine& engine) {
    GameConfig::getInstance().begin();
    engine::stage().scene().adopt(MapMgr::getInstance().begin());
    TileMgr::getInstance().begin(MapMgr::getInstance().plan(), "", engine::random());
    while (!MapMgr::getInstance().getIsMapInitFinish()) engine.frame(1.0 / 60);
}

inline Tiles wholeGround() {
    Tiles ground = readGround(GAME_RESOURCES);
    for (const Land land : every_land) ground.unlockLand(land);
    return ground;
}

// Rooms of every type, wherever one fits with a free tile around it; at last desks.
inline Value everyRoom(Tiles& ground, std::size_t many) {
    Value list = Value::table();
    const auto fill = [&](int first_type, int last_type, int side) {
        int type = first_type;
        for (const Tile tile : ground.area()) {
            const TileRect around = {tile, {side + 2, side + 2}};
            if (list.size() == many || isBlocked(ground, around)) continue;
            for (const Tile taken : TileRect{tile + Tile{1, 1}, {side, side}})
                ground.setObjectType(taken, TileType::room);
            list.set(std::to_string(list.size() + 1), {{"t", std::to_string(type)},
                                                       {"x", std::to_string(tile.x + 1)},
                                                       {"y", std::to_string(tile.y + 1)},
                                                       {"d", "f"},
                                                       {"l", "1"}});
            type = type == last_type ? first_type : type + 1;
        }
    };
    fill(100, 109, 10);
    fill(99, 99, 4);
    return list;
}

// One of everything that the build menu sells, again and again.
inline Value everyDevice(Tiles& ground, std::size_t many) {
    std::vector<int> types;
    for (const DeviceRow& row : DeviceRow::all()) {
        if (deviceForSale(row.id)) types.push_back(row.id);
    }
    Value list = Value::table();
    for (const Tile tile : ground.area()) {
        const int type = types[list.size() % types.size()];
        const TileRect footprint = footprintOfDevice(type, tile);
        if (list.size() == many || isBlocked(ground, footprint)) continue;
        for (const Tile taken : footprint) ground.setObjectType(taken, TileType::device);
        list.set(
            std::to_string(list.size() + 1),
            {{"tp", std::to_string(type)}, {"x", std::to_string(tile.x)}, {"y", std::to_string(tile.y)}});
    }
    return list;
}

// So many rooms of all levels on the map, eight in a row, each type in turn. `place` tells where the one in a
// column and a row stands.
template <class Place>
void showRooms(engine::Node& map, int many, Place place) {
    constexpr int in_a_row = 8;
    const auto& types = RoomTypeRow::all();
    auto type = types.begin();
    for (int i = 0; i < many; ++i) {
        while (type->building_x < 10) ++type;
        auto room = makeRoomView({.type = type->id, .level = i / 2, .door = Side::right});
        room->lampsFollowWork(true);
        map.adopt(std::move(room), 2000 - i).setPosition(place(i % in_a_row, i / in_a_row));
        if (++type == types.end()) type = types.begin();
    }
}
