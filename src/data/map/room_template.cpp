/*
 * Turns a room's tile map into a grid of cells and two lists of places. The grid gets its size and
 * drawing numbers first, since the blocking step writes into it by index. Each object is checked
 * against the floor, whatever its type, before places are read; one that sticks out gives up the
 * whole room.
 */
#include "data/map/room_template.h"

#include <algorithm>

#include "engine/tilemap.h"
#include "framework/log.h"

namespace {

// From the farthest corner to the nearest, and from left to right.
void numberCells(RoomTemplate& room) {
    const auto [width, height] = room.OfficeSize;
    int number = 0;
    for (int depth = width + height - 2; depth >= 0; --depth) {
        // The bounds keep x and depth - x inside the grid. In a room of 2 by 3, (1, 2) gets 1, (0,
        // 2) gets 2, (1, 1) gets 3, and (0, 0) comes last with 6.
        for (int x = std::max(0, depth - height + 1); x <= std::min(depth, width - 1); ++x) {
            room.tile[x][depth - x].zorder = ++number;
        }
    }
}

// One object after the other for as long as the next number is there.
std::vector<RoomTemplate::Place> places(const engine::TileMap& map, const engine::MapGroup& objects,
                                        const std::string& who) {
    std::vector<RoomTemplate::Place> found;
    for (int number = 1;; ++number) {
        const auto* idle = objects.find(who + "_position_" + std::to_string(number));
        // A gap ends the list: with 1, 2 and 4 in the map, 4 is ignored.
        if (!idle) return found;
        RoomTemplate::Place place{tilesOf(*idle, map).start, {}};
        const auto* cure = objects.find(who + "_cure_" + std::to_string(number));
        if (cure) place.cure = tilesOf(*cure, map).start;
        found.push_back(place);
    }
}

}  // namespace

std::optional<RoomTemplate> readRoomTemplate(const engine::TileMap& map, const std::string& file) {
    RoomTemplate room;
    room.OfficeSize = {map.width, map.height};
    room.tile.assign(map.width, std::vector<RoomTemplate::Cell>(map.height));
    numberCells(room);
    const engine::MapGroup* const objects = map.group("object");
    if (!objects) {
        logError(file + ": a room needs the group \"object\"");
        return std::nullopt;
    }
    const TileRect floor = {{0, 0}, room.OfficeSize};
    for (const engine::MapObject& object : objects->objects) {
        const TileRect covered = tilesOf(object, map);
        // The last covered tile counts, not the one after it: from 3 with size 2 ends at 4 and
        // fits a width of 5.
        if (!floor.contains(covered.start) || !floor.contains(covered.start + covered.size - Tile{1, 1})) {
            logError(file + ": " + object.name + " stands outside the room");
            return std::nullopt;
        }
        if (object.type != "block") continue;
        for (int x = 0; x < covered.size.x; ++x) {
            for (int y = 0; y < covered.size.y; ++y) {
                room.tile[covered.start.x + x][covered.start.y + y].objectType = RoomTemplate::Cell::blocked;
            }
        }
    }
    // Index 0 holds number 1 in both lists, which pairs staff with patients; their lengths aren't
    // compared here.
    room.member_pos = places(map, *objects, "doctor");
    room.room_pos = places(map, *objects, "patient");
    return room;
}
