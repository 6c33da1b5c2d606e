// A hospital that the player has rearranged arrives as a row of requests, one for each room and each device
// that was touched: which part of how many. They may go to where others have yet to leave, so nothing changes
// before the last one is there. Then the whole layout counts, or none of it.
#include <string>
#include <vector>

#include "data/map/doorways.h"
#include "server/all_or_nothing.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/lands.h"
#include "server/rooms.h"

namespace server {
namespace {

enum class Kind { room, device };

struct Part {
    Kind kind;
    std::int64_t thing;
    int x, y;
    Side side;
    bool into_warehouse;
};

void keepPart(const Player& player, int number, int parts, const Part& part) {
    // Those of a layout that broke off are overwritten, or belong to another number of parts.
    player.database.run("DELETE FROM layout_part WHERE player = ? AND parts != ?", player.id, parts);
    player.database.run("INSERT OR REPLACE INTO layout_part VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)", player.id,
                        number, parts, part.kind, part.thing, part.x, part.y, part.side, part.into_warehouse);
}

std::vector<Part> takeParts(const Player& player) {
    auto parts = player.database.all<Part>(
        "SELECT kind, thing, x, y, side, into_warehouse FROM layout_part WHERE player = ? ORDER BY part",
        player.id);
    player.database.run("DELETE FROM layout_part WHERE player = ?", player.id);
    return parts;
}

bool stand(Tiles& ground, TileRect footprint, TileType type) {
    for (const Tile tile : footprint) {
        if (ground.getTileType(tile) != TileType::floor || ground.isLandLocked(tile)) return false;
        ground.setObjectType(tile, type);
    }
    return true;
}

// In whatever order they came: first everything stands, then each door must open.
bool arrange(const Player& player, const std::vector<Part>& parts) {
    std::vector<Room> rooms;
    std::vector<Device> devices;
    Moved moved;
    for (const Part& part : parts) {
        if (part.kind == Kind::room) {
            const auto room = findRoom(player, part.thing);
            if (!room || room->stored || room->built > player.now || room->upgraded) return false;
            moved.rooms.push_back(room->id);
            rooms.push_back(*room);
            rooms.back().x = part.x;
            rooms.back().y = part.y;
            rooms.back().side = part.side;
        } else {
            auto device = findDevice(player, part.thing);
            if (!device) return false;
            moved.devices.push_back(device->id);
            if (part.into_warehouse) {
                if (!store(player, *device)) return false;
                continue;
            }
            if (device->stored) return false;
            devices.push_back(*device);
            devices.back().x = part.x;
            devices.back().y = part.y;
        }
    }
    Tiles ground = groundOf(player, moved);
    for (const Room& room : rooms) {
        if (!stand(ground, room.footprint(), TileType::room)) return false;
    }
    for (const Device& device : devices) {
        if (!stand(ground, device.footprint(), TileType::device)) return false;
    }
    for (const Room& room : rooms) {
        if (!hasItsDoor(ground, room)) return false;
        keepRoom(player, room);
    }
    for (const Device& device : devices) keepDevice(player, device);
    return true;
}

// Nobody lays out more than there is.
int mostParts(const Player& player) {
    return *player.database.first<int>(
        "SELECT (SELECT count(*) FROM room WHERE player = ?1) + (SELECT count(*) FROM device WHERE player = "
        "?1)",
        player.id);
}

bool save(const Player& player, std::size_t parts) {
    // Whatever becomes of the layout, its parts have gone.
    const auto layout = takeParts(player);
    AllOrNothing all(player.world);
    if (layout.size() != parts || !arrange(player, layout)) return false;
    all.commit();
    return true;
}

// Answers once, for all of them.
void take(Player& player, Kind kind, const Value& request, std::string_view answer) {
    const auto parts = numberIn(request["parts"], 1, mostParts(player));
    const auto number = numberIn(request["part"], 1, parts.value_or(1));
    if (!parts || !number) return player.send(answer, {{"state", "0"}, {"parts", 0}});
    // One that can't be read is kept as well: it stands nowhere, and so does the layout.
    const Tile start = tileIn(request["px"], request["py"]).value_or(Tile{-1, -1});
    keepPart(player, *number, *parts,
             {kind, request["id"].integer(), start.x, start.y, sideOf(request["dr"].bytes()),
              request["il"].bytes() == "1"});
    if (*number < *parts) return;
    const bool saved = save(player, static_cast<std::size_t>(*parts));
    player.send(answer, {{"state", saved ? "1" : "0"}, {"parts", *parts}});
}

void changeRoom(Player& player, const Value& request) {
    if (!request["parts"].exists()) return updateRoom(player, request);
    take(player, Kind::room, request, "build_update_resp");
}

void changeDevice(Player& player, const Value& request) {
    if (!request["parts"].exists()) return updateDevice(player, request);
    take(player, Kind::device, request, "device_update_resp");
}

const Feature layout({
    .name = "layout",
    .tables =
        {"CREATE TABLE layout_part (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " part INTEGER NOT NULL, parts INTEGER NOT NULL, kind INTEGER NOT NULL, thing INTEGER NOT NULL,"
         " x INTEGER NOT NULL, y INTEGER NOT NULL, side INTEGER NOT NULL,"
         " into_warehouse INTEGER NOT NULL, PRIMARY KEY (player, part)) WITHOUT ROWID"},
    .handlers = {{"build_update", changeRoom}, {"device_update", changeDevice}},
});

}  // namespace
}  // namespace server
