// Plants, heaters, seats and machines: bought, placed, stored, worn and repaired.
#include "server/devices.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "data/map/placement.h"
#include "framework/serialize.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/estate.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/lands.h"
#include "server/rooms.h"
#include "server/why.h"

namespace server {
namespace {

// Needs a type that has a row: devicesOf() and findDevice() leave out those without one.
const DeviceRow& rowOf(const Device& device) {
    return *DeviceRow::get(device.type);
}

// A newer game may have left something that this one can't show: it is kept for the next one.
bool isKnown(const Device& device) {
    return ObjectType::get(device.type) && DeviceRow::get(device.type);
}

// Wear stands still in the warehouse: with since 100 and stored 150, it is judged as at 150,
// however late it is now.
bool worn(const Player& player, const Device& device) {
    return isWorn(rowOf(device), device.since, device.stored ? device.stored : player.now);
}

// The row is made first, for its id; keepDevice() then fills in the place and the times. `stored`
// is 0 for a device that stands on the map, otherwise the moment when it was put away.
Device add(const Player& player, int type, Tile start, std::int64_t stored = 0) {
    Device device{.type = type, .x = start.x, .y = start.y, .stored = stored, .since = player.now};
    device.id = *player.database.first<std::int64_t>(
        "INSERT INTO device (player, type) VALUES (?, ?) RETURNING id", player.id, type);
    keepDevice(player, device);
    return device;
}

void standOn(Tiles& ground, const Device& device) {
    for (const Tile tile : device.footprint()) ground.setObjectType(tile, TileType::device);
}

// --- The lists.

Value described(const Player& player, const Device& device) {
    Value record = {{"tp", std::to_string(device.type)},
                    {"x", std::to_string(device.x)},
                    {"y", std::to_string(device.y)},
                    {"state", worn(player, device) ? "1" : "0"},
                    {"time", std::to_string(device.since)}};
    if (!device.statue.empty()) record.set("statue_id", device.statue);
    return record;
}

// Where something else stands by now, a device waits in the warehouse, whether it has a place there or not.
void tidyUp(const Player& player) {
    // Rooms are laid out first, then the devices one by one. Each device that may stay is marked
    // on the ground, so where two overlap, the one that is read first keeps its place.
    Tiles ground = openGround(player);
    for (const Room& room : roomsOf(player)) {
        if (room.stored) continue;
        for (const Tile tile : room.footprint()) ground.setObjectType(tile, TileType::room);
    }
    for (Device& device : devicesOf(player)) {
        if (device.stored) continue;
        bool taken = false;
        for (const Tile tile : device.footprint()) taken |= !isOpenFloor(ground.getTileType(tile));
        if (taken) {
            // Saved with the moment, so that its wear stops from here on.
            device.stored = player.now;
            keepDevice(player, device);
        } else {
            standOn(ground, device);
        }
    }
}

void sendDevices(Player& player, const Value&) {
    // Comes before the list is read, which then shows what has just been moved to the warehouse.
    tidyUp(player);
    // The warehouse takes any number of a type: nobody else waits while they are put in order one by one.
    std::vector<Value::Entry> list;
    for (const Device& device : devicesOf(player)) {
        Value record = described(player, device);
        if (device.stored) record.set("il", "1");
        list.push_back({std::to_string(device.id), std::move(record)});
    }
    player.send("device_list_resp", {{"dl", Value::table(std::move(list))}});
}

// --- On the map.

bool fits(const Player& player, int type, Tile start, std::int64_t lifted = 0) {
    // The lifted device doesn't stand in its own way: without that, one that moves by a single
    // tile could collide with itself. The default 0 lifts nothing, since ids start at 1.
    return !isBlocked(groundOf(player, {.devices = {lifted}}), footprintOfDevice(type, start));
}

// Everything that can turn the purchase down comes before or with the payment; only then is the
// deed counted and the device made. A refusal therefore costs nothing and leaves no row.
std::optional<Device> buy(const Player& player, const Value& request) {
    const auto type = numberIn(request["tp"], 1, 9999);
    const auto* const row = type ? deviceForSale(*type) : nullptr;
    const auto start = tileIn(request["px"], request["py"]);
    if (!row || !start || row->unlock_lv > held(player, Count::level)) return std::nullopt;
    if (!fits(player, row->id, *start)) {
        refuse(player, Why::place_is_taken);
        return std::nullopt;
    }
    Price price = priceIn(row->item, row->need_money, rate(player, perk::device_price));
    if (request["t"].boolean()) price = paidWith(held(player, Count::money), price);
    if (!pay(player, price, Reason::device_bought)) return std::nullopt;
    did(player, Deed::device_bought);
    return add(player, row->id, *start);
}

void createDevice(Player& player, const Value& request) {
    const auto device = buy(player, request);
    if (!device) return player.send("device_create_resp", {{"state", "0"}});
    player.send("device_create_resp", {{"state", "1"}, {"id", std::to_string(device->id)}});
}

// A whole layout asks for each of its devices: as a rule, the first row that is read has the answer.
bool hasSpace(const Player& player, int type) {
    // Stored devices of one type share a place, so another of them needs no free slot: with three
    // of type 7 in there, a fourth gets in even when the warehouse is full.
    return player.database.has("SELECT 1 FROM device WHERE player = ? AND type = ? AND stored", player.id,
                               type) ||
           freeSlots(player) > 0;
}

// One that was lifted can always go back.
bool place(const Player& player, Device& device, const Value& request) {
    // Changes only the device in hand: the caller has to save it when this returns true. On false
    // it is as it was.
    const auto start = tileIn(request["px"], request["py"]);
    // Only for one that still counts as standing there. It skips the check of the ground, so that
    // it can return even if that tile would no longer pass.
    const bool back = start && !device.stored && device.footprint().start == *start;
    if (!start) return false;
    if (!back && !fits(player, device.type, *start, device.id)) return refuse(player, Why::place_is_taken);
    device.x = start->x;
    device.y = start->y;
    // Leaves out the time in the warehouse: since 100, stored 150 and now 900 give since 850, an
    // age of 50 as when it was put away. It needs `stored` before the next line clears it.
    if (device.stored) device.since += player.now - device.stored;
    device.stored = 0;
    return true;
}

// One that has gone already is gone.
void deleteDevice(Player& player, const Value& request) {
    const auto device = findDevice(player, request["id"]);
    // An id that isn't found answers with 1 as well, so asking twice does no harm; only a device
    // that may not be removed gives 0.
    const bool done = !device || isRemovableDevice(device->type);
    if (device && done) {
        // Before the row goes, as dedicate() reads from it whose statue this was and tells the
        // player that this member has none now.
        dedicate(player, *device, 0, "");
        player.database.run("DELETE FROM device WHERE id = ?", device->id);
    }
    player.send("device_delete_resp", {{"state", done ? "1" : "0"}, {"id", request["id"]}});
}

// A gift lies in the warehouse.
bool give(const Player& player, int type, std::int64_t number) {
    // False for an unknown type or a negative number; a number of 0 succeeds and gives nothing.
    if (!ObjectType::get(type) || !DeviceRow::get(type) || number < 0) return false;
    for (; number > 0; --number) {
        // Asked anew for each, but once the first lies in the warehouse, the others share its
        // place. A full warehouse thus refuses before anything is given.
        if (!hasSpace(player, type)) return false;
        const Device device = add(player, type, {}, player.now);
        player.send("create_idle_resp", {{"id", std::to_string(device.id)}, {"tp", std::to_string(type)}});
    }
    return true;
}

// --- Wear.

// Of those that a request names, by type and id, the ones that need it.
std::vector<Device> wornAmong(const Player& player, const Value& named) {
    // Starts from the player's own devices, so a foreign id finds nothing. Only the id is
    // compared; the type in the request merely groups them.
    std::vector<Device> all = devicesOf(player), found;
    for (const auto& [type, ids] : named) {
        for (const auto& [place, id] : ids) {
            const auto device = std::ranges::find(all, id.integer(), &Device::id);
            if (device == all.end() || device->stored || !worn(player, *device)) continue;
            found.push_back(*device);
            // Taken out once found: an id that is named twice is repaired and paid for once.
            all.erase(device);
        }
    }
    return found;
}

void tellWear(const Player& player, const std::vector<Device>& devices) {
    Value list = Value::table();
    for (const Device& device : devices) {
        // The table of this type is taken out, gets one more entry and is put back, so that
        // devices of one type end up side by side under it.
        Value same = list[static_cast<double>(device.type)];
        same.set(std::to_string(device.id), device.since);
        list.set(device.type, std::move(same));
    }
    player.send("device_repair_resp", {{"list", std::move(list)}});
}

// All or nothing: the costs are added up and paid at once, say 30 and 50 as 80. If that fails, the
// list is emptied, so nothing is renewed and the answer names no device. With nothing worn, no
// payment is tried.
void repair(Player& player, const Value& request) {
    auto devices = wornAmong(player, unserialize(request["list"]));
    Price price;
    for (const Device& device : devices) price.money += rowOf(device).cost;
    if (request["gold"].bytes() == "1") price = paidWith(held(player, Count::money), price);
    if (!devices.empty() && !pay(player, price, Reason::devices_repaired)) devices.clear();
    for (Device& device : devices) {
        device.since = player.now;
        keepDevice(player, device);
    }
    tellWear(player, devices);
}

// Somebody ill has broken it.
void breakDevice(Player& player, const Value& request) {
    auto device = findDevice(player, request["did"]);
    // A time of 0 in its row leaves no age to set it back by, so such a device is left alone, and
    // no answer is sent.
    if (!device || device->stored || rowOf(*device).time == 0) return;
    // Makes it at least as old as its row's time, but never younger. With now 900 and time 500,
    // since 800 becomes 400, while since 100 stays.
    device->since = std::min(device->since, player.now - rowOf(*device).time);
    keepDevice(player, *device);
    tellWear(player, {*device});
}

// --- What others ask.

void standAll(const Player& player, const Moved& moved, Tiles& ground) {
    for (const Device& device : devicesOf(player)) {
        // Devices that are being moved leave their tiles free, which is what fits() relies on for
        // a lifted one.
        if (!device.stored && std::ranges::count(moved.devices, device.id) == 0) standOn(ground, device);
    }
}

// All of a type share a place in the warehouse.
int countStored(const Player& player) {
    // Five devices of two types count as 2. hasSpace() goes by the same rule and has to change
    // along with this one.
    std::set<int> types;
    for (const Device& device : devicesOf(player)) {
        if (device.stored) types.insert(device.type);
    }
    return static_cast<int>(types.size());
}

// A database runs only the steps that it hasn't seen, so a change to the table belongs in a new
// step at the end, as with `member`. That column is 0 for a device that is nobody's statue, and
// its index holds only the others.
const Feature devices({
    .name = "devices",
    .tables = {"CREATE TABLE device (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, type INTEGER NOT NULL,"
               " x INTEGER, y INTEGER, stored INTEGER, since INTEGER, statue TEXT NOT NULL DEFAULT '');"
               "CREATE INDEX device_player ON device (player)",
               "ALTER TABLE device ADD COLUMN member INTEGER NOT NULL DEFAULT 0;"
               "CREATE INDEX device_member ON device (member) WHERE member"},
    .handlers = {{"device_list", sendDevices},
                 {"device_create", createDevice},
                 {"device_delete", deleteDevice},
                 {"device_repair", repair},
                 {"devices_refresh", breakDevice}},
    .gives = {{GoodKind::device, give}},
    .stands = standAll,
    .stores = countStored,
});

}  // namespace

// Leaves out the statue and its member, which dedicate() alone writes. The row is found by id
// without asking for the player, so the device must come from a lookup that did.
void keepDevice(const Player& player, const Device& device) {
    player.database.run("UPDATE device SET type = ?, x = ?, y = ?, stored = ?, since = ? WHERE id = ?",
                        device.type, device.x, device.y, device.stored, device.since, device.id);
}

// Saves by itself, unlike place(). One that is stored already keeps its first moment, or the time
// in between would count as wear. `since` stays as it is; place() makes up for the pause later.
bool store(const Player& player, Device& device) {
    if (device.stored) return true;
    if (device.type == statue_device) return false;
    if (!hasSpace(player, device.type)) return refuse(player, Why::storage_is_full);
    device.stored = player.now;
    keepDevice(player, device);
    return true;
}

void updateDevice(Player& player, const Value& request) {
    auto device = findDevice(player, request["id"]);
    const bool into_warehouse = request["il"].bytes() == "1";
    // Without a device neither is called, and the answer is 0 with what the request said. On
    // success the stored type replaces the requested one.
    const bool done = device && (into_warehouse ? store(player, *device) : place(player, *device, request));
    Value answer = {
        {"state", done ? "1" : "0"}, {"il", request["il"]}, {"id", request["id"]}, {"tp", request["tp"]}};
    if (done) {
        // Needed for place(), which hasn't saved anything; after store() it writes the same values
        // again.
        keepDevice(player, *device);
        answer.set("tp", std::to_string(device->type));
        answer.set("st", worn(player, *device) ? "1" : "0");
        answer.set("rm", std::to_string(device->since));
    }
    player.send("device_update_resp", answer);
}

std::vector<Device> devicesOf(const Player& player) {
    // The columns fill the fields of Device in this order, here and in the other two queries that
    // read one.
    auto devices = player.database.all<Device>(
        "SELECT id, type, x, y, stored, since, statue FROM device WHERE player = ?", player.id);
    // Left out of the answer only: the rows stay in the table.
    std::erase_if(devices, [](const Device& device) { return !isKnown(device); });
    return devices;
}

// What others have in their warehouse is nobody's business.
Value devicesOnShow(const Player& owner, bool are_tended) {
    Value list = Value::table();
    for (Device device : devicesOf(owner)) {
        if (device.stored) continue;
        // Changes the copy alone: the visitor sees it as if it had just been repaired, and nothing
        // is saved.
        if (are_tended) device.since = owner.now;
        list.set(std::to_string(device.id), described(owner, device));
    }
    return list;
}

// The player is part of the condition, so an id that belongs to somebody else finds nothing, just
// like an unknown type.
std::optional<Device> findDevice(const Player& player, const Value& id) {
    const auto device = player.database.first<Device>(
        "SELECT id, type, x, y, stored, since, statue FROM device WHERE id = ? AND player = ?", id.integer(),
        player.id);
    return device && isKnown(*device) ? device : std::nullopt;
}

std::optional<Device> statueOf(const Player& player, std::int64_t member) {
    // A member of 0 finds nothing, though many devices hold 0. The bare `member` also repeats the
    // condition of the index device_member, which lets SQLite use it.
    return player.database.first<Device>(
        "SELECT id, type, x, y, stored, since, statue FROM device WHERE member AND member = ? AND player = ?",
        member, player.id);
}

// A member of 0 with an empty picture takes the dedication away.
void dedicate(const Player& player, const Device& statue, std::int64_t member, const std::string& picture) {
    // Read before the update overwrites it, since the former member has to be told too.
    const auto before =
        player.database.first<std::int64_t>("SELECT member FROM device WHERE id = ?", statue.id).value_or(0);
    player.database.run("UPDATE device SET member = ?, statue = ? WHERE id = ?", member, picture, statue.id);
    // The former one comes first: passing from member 12 to 30 sends 12 an empty picture, then 30
    // the new one. If both are the same, the picture has the last word. A 0 stands for nobody and
    // is skipped.
    for (const auto& [id, shown] : {std::pair(before, std::string()), std::pair(member, picture)}) {
        if (id) player.send("get_member_update_resp", {{"mem_id", std::to_string(id)}, {"statue_id", shown}});
    }
}

}  // namespace server
