/*
 * Keeps the rooms of a hospital: how they are built, moved, stored, upgraded and removed, and
 * which builders and waits that takes. A room carries its own timers: `built` and `upgraded` are
 * end times, and 0 means that nothing is under way. Handlers load a copy through findRoom() or
 * roomsOf(), which apply a finished upgrade in memory, change the copy and write it with
 * keepRoom(). Before that write reachLevels() brings the table up to date, so that finished levels
 * are counted as deeds. Whether a place is free is judged on a Tiles ground, on which standOn()
 * marks the rooms.
 */
#include "server/rooms.h"

#include <algorithm>
#include <functional>
#include <string>
#include <utility>

#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "server/deeds.h"
#include "server/estate.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/lands.h"
#include "server/skills.h"
#include "server/why.h"

namespace server {
namespace {

// A game may be a little ahead: what ends within a second is over.
constexpr int ahead = 1;

// What a request asks for: the tile from which the footprint is measured, and the side of the
// door.
struct Place {
    Tile start;
    Side side = Side::none;
};

// The type must be known, as the row is dereferenced unchecked. roomsOf() and findRoom() leave
// unknown types out, and build() starts from a row.
const RoomTypeRow& rowOf(int room_type) {
    return *RoomTypeRow::get(room_type);
}

// What a newer game has built is kept for the next one that can show it.
bool isKnown(const Room& room) {
    return RoomTypeRow::get(room.type) != nullptr;
}

TileRect footprintOf(int room_type, Tile start) {
    return {start, {rowOf(room_type).building_x, rowOf(room_type).building_y}};
}

// Gives 0 both for a wait that is over and for an end of 0, which means there is none. Where the
// difference matters, callers look at the end itself as well.
int left(std::int64_t end, const Player& player) {
    return static_cast<int>(std::max<std::int64_t>(0, end - player.now));
}

// The next level comes by itself when its time is up: nobody has to ask for it.
Room today(Room room, const Player& player) {
    // Changes the copy alone. The table follows with reachLevels(), which also counts the deed.
    if (room.upgraded && room.upgraded <= player.now) {
        room.reachLevel();
    }
    return room;
}

void giveBack(const Player& player, const Price& price, Reason reason) {
    pay(player, {-price.money, -price.gems}, reason);
}

// --- Where a room may stand.

std::optional<Place> placeIn(const Value& x, const Value& y, const Value& side) {
    const auto start = tileIn(x, y);
    return start ? std::optional(Place{*start, sideOf(side.bytes())}) : std::nullopt;
}

// A rescuer room must come without a side, every other room with one.
bool knowsItsSide(int room_type, const Place& place) {
    return (room_type == rescuer_room) == (place.side == Side::none);
}

bool hasItsDoor(const Tiles& ground, int room_type, const Place& place) {
    // For these two the ground isn't asked: any side will do for a reception, and none for the
    // rescuer room.
    if (room_type == rescuer_room || isReception(room_type)) return knowsItsSide(room_type, place);
    const auto sides = availableSides(ground, room_type, footprintOf(room_type, place.start));
    return std::ranges::count(sides, place.side) > 0;
}

bool fits(const Tiles& ground, int room_type, const Place& place) {
    return !isBlocked(ground, footprintOf(room_type, place.start)) && hasItsDoor(ground, room_type, place);
}

// The tiles in front of the door are noted besides the footprint. A room without a side has no
// doorway to look up.
void standOn(Tiles& ground, const Room& room) {
    for (const Tile tile : room.footprint()) ground.setObjectType(tile, TileType::room);
    if (room.side == Side::none) return;
    for (const Tile tile : doorwayOf(room.type, room.footprint(), room.side).front)
        ground.changeOfficeGates(tile, 1);
}

// Rooms stand in each other only where their measures have changed since: what is in the way then waits in
// the warehouse.
void tidyUp(const Player& player, std::vector<Room>& rooms) {
    // Begins without the rooms and puts them down one by one. On a ground that held them already,
    // each would find its own tiles taken.
    Tiles ground = openGround(player);
    for (Room& room : rooms) {
        if (room.stored) continue;
        bool taken = false;
        for (const Tile tile : room.footprint()) taken |= ground.getTileType(tile) == TileType::room;
        // Of two that overlap, the one that comes first in the list keeps its place and the later
        // one is stored.
        if (taken) {
            room.stored = true;
            keepRoom(player, room);
        } else {
            standOn(ground, room);
        }
    }
}

// --- The lists.

// From now on the game knows that it stands.
void tellBuilt(const Player& player, Room& room) {
    // Once told, `built` is 0, so a second call changes nothing and the deed counts once.
    if (!room.built) return;
    // Gems may have ended the countdown early.
    room.free_since = std::min(std::exchange(room.built, 0), player.now);
    keepRoom(player, room);
    did(player, Deed::room_built);
}

Value described(const Room& room) {
    Value record = {{"t", std::to_string(room.type)},
                    {"x", std::to_string(room.x)},
                    {"y", std::to_string(room.y)},
                    {"l", std::to_string(room.level)}};
    // A rescuer room has neither a door side nor wallpaper to tell of.
    if (room.type == rescuer_room) return record;
    record.set("d", letterOf(room.side));
    record.set("w", std::to_string(room.wallpaper));
    return record;
}

void sendRooms(Player& player, const Value&) {
    auto rooms = roomsOf(player);
    // Comes first, so that the list already shows as stored what had to give way.
    tidyUp(player, rooms);
    Value list = Value::table();
    for (Room& room : rooms) {
        Value record = described(room);
        if (const int seconds = left(room.built, player)) {
            record.set("cd", std::to_string(seconds));
        } else {
            // Asking for the list is enough to finish a building whose time is up. Rooms told of
            // before pass through unchanged.
            tellBuilt(player, room);
        }
        if (const int seconds = left(room.upgraded, player)) record.set("u_cd", std::to_string(seconds));
        if (room.stored) record.set("il", "1");
        if (room.cost) record.set("cost", std::to_string(room.cost));
        list.set(std::to_string(room.id), std::move(record));
    }
    player.send("build_info_resp", {{"rs", std::move(list)}});
}

void sendRoomsToVisitor(Player& player, const Value&) {
    Value list = Value::table();
    // A visitor's look changes nothing: no room is tidied away and none is told as built.
    for (const Room& room : roomsOf(player.onShow())) {
        Value record = described(room);
        record.set("i", room.stored ? "1" : "0");
        list.set(std::to_string(room.id), std::move(record));
    }
    player.send("get_person_build_resp", {{"rs", std::move(list)}});
}

// --- Building.

bool findsBuilder(const Player& player) {
    const auto rooms = roomsOf(player);
    // A room that is being built or upgraded takes one builder until its end, whether or not the
    // game has told of that end. With two builders, one building and one upgrade leave nobody.
    const auto busy = std::ranges::count_if(
        rooms, [&](const Room& room) { return room.built > player.now || room.upgraded > player.now; });
    return busy < builders(player) || refuse(player, Why::builders_are_busy);
}

void add(const Player& player, Room& room) {
    // The row is made with little more than a type, just to get its id; keepRoom() fills in the
    // rest.
    room.id = *player.database.first<std::int64_t>(
        "INSERT INTO room (player, type) VALUES (?, ?) RETURNING id", player.id, room.type);
    keepRoom(player, room);
}

std::optional<Room> build(const Player& player, const Value& request) {
    const auto* const row = rowIn<RoomTypeRow>(request["tp"]);
    const auto place = placeIn(request["x"], request["y"], request["dr"]);
    if (!row || !place) return std::nullopt;
    // Asked twice: it is being built already.
    const auto rooms = roomsOf(player);
    for (const Room& room : rooms) {
        const bool same = room.type == row->id && room.footprint().start == place->start && !room.stored;
        // The answer is the room that is there, and nothing is paid again. One whose countdown is
        // over doesn't count as a repeat; there the place is taken.
        if (same && room.built > player.now) return room;
    }
    // The price depends on how many of the type the player has already, stored ones included.
    const auto price = roomPrice(row->id, static_cast<int>(std::ranges::count(rooms, row->id, &Room::type)));
    if (!price) return std::nullopt;
    // Gems take the place of missing money, if the game has asked for that.
    const Price paid = request["t"].boolean() ? paidWith(held(player, Count::money), *price) : *price;
    // Paying comes last, so that no other check can fail once the money is gone.
    if (row->unlock_lv > held(player, Count::level) || !findsBuilder(player) ||
        !(fits(groundOf(player), row->id, *place) || refuse(player, Why::place_is_taken)) ||
        !pay(player, paid, Reason::room_bought))
        return std::nullopt;
    // `cost` is the full price in money, the paid fields are what was really taken. Cancelling
    // returns the latter, while the refund for pulling down is reckoned from the former.
    Room room = {.type = row->id,
                 .x = place->start.x,
                 .y = place->start.y,
                 .side = place->side,
                 .wallpaper = WallpaperRow::of_new_rooms,
                 .built = player.now + row->build_cd,
                 .paid_money = paid.money,
                 .paid_gems = paid.gems,
                 .cost = price->money};
    add(player, room);
    return room;
}

void startBuilding(Player& player, const Value& request) {
    const auto room = build(player, request);
    if (!room) return player.send("build_create_resp", {{"id", "-1"}});
    player.send("build_create_resp", {{"id", std::to_string(room->id)},
                                      {"time", std::to_string(left(room->built, player))},
                                      {"cost", room->cost}});
}

void finishBuilding(Player& player, const Value& request) {
    auto room = findRoom(player, request["id"]);
    // Also true for a room that was told of long ago, so a repeated request gets the same answer.
    const bool done = room && left(room->built, player) <= ahead;
    if (done) tellBuilt(player, *room);
    player.send("build_active_resp", {{"id", request["id"]}, {"state", done ? "1" : "0"}});
}

void skipBuilding(Player& player, const Value& request) {
    auto room = findRoom(player, request["id"]);
    const int seconds = room ? left(room->built, player) : 0;
    // When the time is up, it is finished without paying.
    const bool done = room && (!seconds || paySkip(player, Wait::build, seconds, Reason::build_skipped));
    if (done) tellBuilt(player, *room);
    player.send("build_killcd_resp", {{"id", request["id"]}, {"state", done ? "1" : "0"}});
}

// Cancelled while it is built, or pulled down. One that has gone already is gone.
bool remove(const Player& player, const Value& id) {
    const auto room = findRoom(player, id);
    if (!room) return true;
    // The countdown is over but nobody has told of it. Without this check, a request meant to
    // cancel would pull down a finished room for the smaller claim of a demolition.
    const bool cancelled_too_late = room->built && room->built <= player.now;
    if (room->type == study_room || room->type == care_room) return false;
    if (room->upgraded) return refuse(player, Why::room_is_worked_on);
    if (cancelled_too_late) return refuse(player, Why::has_changed);
    player.database.run("DELETE FROM room WHERE id = ?", room->id);
    // While it is being built, all that was paid comes back; afterwards only what
    // demolitionRefund() allows. The copy still has the amounts, though the row is gone.
    if (room->built > player.now) {
        giveBack(player, {room->paid_money, room->paid_gems}, Reason::room_cancelled);
    } else {
        giveBack(player, demolitionRefund(room->type, room->cost), Reason::room_removed);
    }
    return true;
}

void removeRoom(Player& player, const Value& request) {
    const bool done = remove(player, request["id"]);
    player.send("build_remove_resp", {{"id", request["id"]}, {"state", done ? "1" : "0"}});
}

// A gift lies in the warehouse.
bool give(const Player& player, int type, std::int64_t number) {
    if (!RoomTypeRow::get(type) || number < 0) return false;
    for (; number > 0; --number) {
        // Asked anew for each room, since the one just added lies in the warehouse too.
        if (freeSlots(player) == 0) return false;
        Room room = {
            .type = type, .wallpaper = WallpaperRow::of_new_rooms, .stored = true, .free_since = player.now};
        add(player, room);
        player.send("room_gift_resp", {{"id", std::to_string(room.id)}, {"tp", std::to_string(type)}});
    }
    return true;
}

// --- One request for all that happens to a room that stands: the fields tell which.

bool paper(const Player& player, Room& room, const Value& wallpaper) {
    const auto* const row = rowIn<WallpaperRow>(wallpaper);
    // Receptions and rescuer rooms can't be papered, and others only with a wallpaper that the
    // player owns.
    if (isReception(room.type) || room.type == rescuer_room || !row || !ownsWallpaper(player, row->id))
        return false;
    room.wallpaper = row->id;
    return true;
}

bool store(const Player& player, Room& room) {
    // A room that is stored already needs no further slot, so a full warehouse doesn't matter to
    // it.
    if (!room.stored && freeSlots(player) == 0) return refuse(player, Why::storage_is_full);
    room.stored = true;
    return true;
}

// A room that was lifted can always go back, whatever others keep free there.
bool mayMove(const Player& player, const Room& room, const Place& place) {
    // The ground is taken without the room itself, or its own tiles would block a move by one
    // tile.
    const Tiles ground = groundOf(player, {.rooms = {room.id}});
    const bool back = !room.stored && room.footprint().start == place.start;
    // Back at the same start the footprint isn't checked. With the same side it may stand at once;
    // with another, the new door must be possible there.
    return back ? room.side == place.side || hasItsDoor(ground, room.type, place)
                : fits(ground, room.type, place);
}

bool place(const Player& player, Room& room, const Value& request) {
    const auto place = placeIn(request["px"], request["py"], request["dr"]);
    if (!place) return false;
    if (!mayMove(player, room, *place)) return refuse(player, Why::place_is_taken);
    room.x = place->start.x;
    room.y = place->start.y;
    room.side = place->side;
    // Leaving the warehouse sets a new start: no upgrade can be dated to the time when it was
    // stored. A mere move leaves free_since alone.
    if (std::exchange(room.stored, false)) room.free_since = player.now;
    return true;
}

// Nobody learns in it, and no builder is there.
bool isFree(const Player& player, const Room& room) {
    // Any end in `upgraded` means work still to come, as loading the room has cleared those that
    // are over.
    if (room.built > player.now || room.upgraded) return refuse(player, Why::room_is_worked_on);
    return !countStudents(player, room.id) || refuse(player, Why::room_has_students);
}

bool update(const Player& player, Room& room, const Value& request) {
    if (room.built > player.now) return refuse(player, Why::room_is_worked_on);
    // Wallpaper comes before isFree(), so it can be changed during an upgrade or with students
    // inside. The other fields of such a request are ignored.
    if (request["w"].exists()) return paper(player, room, request["w"]);
    if (!isFree(player, room)) return false;
    return request["il"].bytes() == "1" ? store(player, room) : place(player, room, request);
}

// --- Levels.

// Since when a builder could have been there. An upgrade may be told late, but not that they worked on two
// rooms at once, or on one for two levels.
std::int64_t builderFreeSince(const Player& player, const Room& room) {
    std::vector<std::int64_t> others;
    for (const Room& other : roomsOf(player)) {
        // The last moment at which this room may have kept a builder busy, or was not yet there to
        // be worked on.
        if (other.id != room.id) others.push_back(std::max({other.built, other.upgraded, other.free_since}));
    }
    std::ranges::sort(others, std::greater());
    const auto busy = static_cast<std::size_t>(builders(player) - 1);
    // With two builders and others at 900, 700 and 300, the second largest counts: from 700 on at
    // most one was busy. With fewer other rooms than builders, somebody was always free and only
    // the room's own time matters.
    return std::max(room.free_since, busy < others.size() ? others[busy] : 0);
}

bool upgrade(const Player& player, Room& room, const Value& request) {
    if (room.upgraded) return true;  // asked twice
    const auto* const next = roomUpgrade(room.type, room.level, static_cast<int>(held(player, Count::level)));
    // The level in the request must be the one that the room has. A late repeat, heard after the
    // level was reached, thus doesn't buy the next one.
    if (!next || room.stored || request["lv"].integer() != room.level ||
        next->unlock > held(player, Count::level) || !isFree(player, room) || !findsBuilder(player))
        return false;
    const Price price = paidWith(held(player, Count::money), {next->cost, 0});
    if (!pay(player, price, price.gems ? Reason::room_upgraded_for_gems : Reason::room_upgraded))
        return false;
    // The end may lie in the past. Done at 1000, with a builder free since 1200 and 300 seconds of
    // work, it ends at 1500, even if it is told at 1600.
    room.upgraded = std::max(player.done, builderFreeSince(player, room)) + next->cd;
    // The target is kept with the room, as it can be more than one level up.
    room.leads_to = next->level();
    room.paid_money = price.money;
    room.paid_gems = price.gems;
    keepRoom(player, room);
    return true;
}

// Levels that came while no game asked for them count as well.
void reachLevels(const Player& player, std::int64_t by) {
    // The same step as Room::reachLevel(), for all due rooms at once; the two must stay alike. The
    // right-hand sides see the old row, so free_since gets the end before it is set to 0. BETWEEN
    // 1 leaves out rooms without an upgrade.
    did(player, Deed::room_upgraded,
        player.database.run(
            "UPDATE room SET level = max(level + 1, leads_to), free_since = upgraded, upgraded = 0,"
            " leads_to = 0"
            " WHERE player = ? AND upgraded BETWEEN 1 AND ?",
            player.id, by));
}
void reachLevels(const Player& player) {
    reachLevels(player, player.now);
}

// Until a game that has just come has told of everything, it is still the day on which the player left
// (reports.cpp). What was done by its end belongs to it.
void reachLevelsOfTheirDay(const Player& player) {
    // If today() is 3, this is the last second of day 3, 4 * 86400 - 1 = 345599, or now if that is
    // earlier.
    reachLevels(player, std::min(player.now, (player.today() + 1) * seconds_a_day - 1));
}

void startUpgrade(Player& player, const Value& request) {
    auto room = findRoom(player, request["bid"]);
    if (!room || !upgrade(player, *room, request))
        return player.send("build_upgrade_resp", {{"bid", request["bid"]}, {"ret", "1"}});
    // It may be heard with the next start alone, and be over by then.
    reachLevelsOfTheirDay(player);
    // The copy still has the end that upgrade() set, so cd is 0 for one that is over, even when
    // the row has its new level.
    player.send(
        "build_upgrade_resp",
        {{"bid", request["bid"]}, {"ret", "0"}, {"cd", std::to_string(left(room->upgraded, player))}});
}

// The level that a room has reached, unless the next one is still to come.
Value levelOf(const Value& id, const std::optional<Room>& room) {
    // A room that isn't found is answered like one that still waits: ret 1 and no level.
    const bool reached = room && !room->upgraded;
    return {{"bid", id},
            {"ret", reached ? "0" : "1"},
            {"lv", reached ? Value(std::to_string(room->level)) : Value()}};
}

// An upgrade must be running. Setting its end to now makes today() take the level, and the builder
// is free from now on. In the table the old end still lies ahead, so reachLevels() inside
// keepRoom() passes over it and the deed is counted once, here.
void reachLevel(const Player& player, Room& room) {
    room.upgraded = player.now;
    room = today(room, player);
    keepRoom(player, room);
    did(player, Deed::room_upgraded);
}

void finishUpgrade(Player& player, const Value& request) {
    // Levels that are due are stored and counted first. What still has an end after that has time
    // left, and is accepted with one second to go.
    reachLevels(player);
    auto room = findRoom(player, request["bid"]);
    if (room && room->upgraded && left(room->upgraded, player) <= ahead) reachLevel(player, *room);
    Value answer = levelOf(request["bid"], room);
    if (room) answer.set("remain", std::to_string(left(room->upgraded, player)));
    player.send("build_upgrade_finished_resp", answer);
}

void skipUpgrade(Player& player, const Value& request) {
    auto room = findRoom(player, request["bid"]);
    // findRoom() has already applied an upgrade whose time is up, so nobody pays for one that is
    // over.
    if (room && room->upgraded &&
        paySkip(player, Wait::upgrade, left(room->upgraded, player), Reason::upgrade_skipped))
        reachLevel(player, *room);
    player.send("build_upgrade_cd_resp", levelOf(request["bid"], room));
}

void cancelUpgrade(Player& player, const Value& request) {
    auto room = findRoom(player, request["bid"]);
    // The next level was never reached, now or when it was asked before.
    const bool done =
        room && (request["lv"].integer() == room->level + 1 || refuse(player, Why::has_changed));
    // Asked again after a cancellation, the room has no upgrade any more: the answer is yes, but
    // nothing is paid back twice.
    if (done && room->upgraded) {
        giveBack(player, {room->paid_money, room->paid_gems}, Reason::room_cancelled);
        room->upgraded = room->leads_to = 0;
        keepRoom(player, *room);
    }
    player.send("build_upgrade_cancel_resp", {{"bid", request["bid"]}, {"ret", done ? "0" : "1"}});
}

void standAll(const Player& player, const Moved& moved, Tiles& ground) {
    for (const Room& room : roomsOf(player)) {
        // Rooms still being built take up their place as well. Stored ones don't, nor do those
        // that are just being moved.
        if (!room.stored && std::ranges::count(moved.rooms, room.id) == 0) standOn(ground, room);
    }
}

int countStored(const Player& player) {
    return static_cast<int>(std::ranges::count(roomsOf(player), true, &Room::stored));
}

// The steps for the tables build on each other in this order: the added columns need the table
// room, and their default of 0 means no time, target or price is known. When a player comes,
// levels are counted up to the end of their day; the minute's call counts up to now.
const Feature rooms({
    .name = "rooms",
    .tables = {"CREATE TABLE room (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, type INTEGER NOT NULL,"
               " x INTEGER, y INTEGER, side INTEGER, level INTEGER, wallpaper INTEGER, stored INTEGER,"
               " built INTEGER, upgraded INTEGER, paid_money INTEGER, paid_gems INTEGER);"
               "CREATE INDEX room_player ON room (player)",
               "CREATE TABLE room_plan (room INTEGER PRIMARY KEY REFERENCES room ON DELETE CASCADE,"
               " x INTEGER NOT NULL, y INTEGER NOT NULL, side INTEGER NOT NULL)",
               "DROP TABLE room_plan", "ALTER TABLE room ADD COLUMN free_since INTEGER NOT NULL DEFAULT 0",
               "ALTER TABLE room ADD COLUMN leads_to INTEGER NOT NULL DEFAULT 0",
               "ALTER TABLE room ADD COLUMN cost INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"build_info", sendRooms},
                 {"get_person_build", sendRoomsToVisitor},
                 {"build_create", startBuilding},
                 {"build_active", finishBuilding},
                 {"build_killcd", skipBuilding},
                 {"build_remove", removeRoom},
                 {"build_upgrade", startUpgrade},
                 {"build_upgrade_finished", finishUpgrade},
                 {"build_upgrade_cd", skipUpgrade},
                 {"build_upgrade_cancel", cancelUpgrade}},
    .gives = {{GoodKind::room, give}},
    .stands = standAll,
    .stores = countStored,
    .comes = reachLevelsOfTheirDay,
    .minute = reachLevels,
});

}  // namespace

// Overwrites everything but id, player and type, so it needs a whole room as findRoom(), roomsOf()
// or add() have it, not one filled in part.
void keepRoom(const Player& player, const Room& room) {
    // A level that the room has reached meanwhile is kept with it: it counts first.
    reachLevels(player);
    player.database.run(
        "UPDATE room SET x = ?, y = ?, side = ?, level = ?, wallpaper = ?, stored = ?, built = ?,"
        " upgraded = ?, paid_money = ?, paid_gems = ?, free_since = ?, leads_to = ?, cost = ? WHERE id = ?",
        room.x, room.y, room.side, room.level, room.wallpaper, room.stored, room.built, room.upgraded,
        room.paid_money, room.paid_gems, room.free_since, room.leads_to, room.cost, room.id);
}

void updateRoom(Player& player, const Value& request) {
    auto room = findRoom(player, request["id"]);
    // update() changes just the copy. When it fails, nothing is written and the answer has neither
    // type nor level.
    const bool done = room && update(player, *room, request);
    Value answer = {{"id", request["id"]}, {"state", done ? "1" : "0"}, {"il", request["il"]}};
    if (done) {
        keepRoom(player, *room);
        answer.set("tp", std::to_string(room->type));
        answer.set("lv", std::to_string(room->level));
    }
    player.send("build_update_resp", answer);
}

void Room::reachLevel() {
    // Without a stored target it is one level up: 3 and 0 give 4, while 3 and 5 give 5.
    level = std::max(level + 1, std::exchange(leads_to, 0));
    // The builder was free from the planned end, not from the moment when somebody looked. Without
    // a running upgrade this would wipe free_since.
    free_since = std::exchange(upgraded, 0);
}

TileRect Room::footprint() const {
    return footprintOf(type, {x, y});
}

std::vector<Room> roomsOf(const Player& player) {
    auto all = player.database.all<Room>(
        "SELECT id, type, x, y, side, level, wallpaper, stored, built, upgraded, paid_money, paid_gems, "
        "free_since, leads_to, cost"
        " FROM room WHERE player = ?",
        player.id);
    // Since unknown types are dropped here, callers can look up the row of any room in the list.
    std::erase_if(all, [](const Room& room) { return !isKnown(room); });
    for (Room& room : all) room = today(room, player);
    return all;
}

std::optional<Room> findRoom(const Player& player, const Value& id) {
    // The player is part of the question, so the id of somebody else's room finds nothing.
    const auto room = player.database.first<Room>(
        "SELECT id, type, x, y, side, level, wallpaper, stored, built, upgraded, paid_money, paid_gems, "
        "free_since, leads_to, cost"
        " FROM room WHERE id = ? AND player = ?",
        id.integer(), player.id);
    if (!room || !isKnown(*room)) return std::nullopt;
    return today(*room, player);
}

// Judges the door alone, not whether the footprint is free.
bool hasItsDoor(const Tiles& ground, const Room& room) {
    return hasItsDoor(ground, room.type, {room.footprint().start, room.side});
}

int shorten(const Player& player, const Room& room, int seconds) {
    Room sooner = room;
    // A room being built has its building shortened, any other its upgrade. With no upgrade the
    // end is 0, and the next line answers 0.
    std::int64_t& end = room.built > player.now ? sooner.built : sooner.upgraded;
    if (end <= player.now) return 0;
    // At 1000 with an end at 1500, 600 seconds off give 1000 and not 900, so nothing ends before
    // now.
    end = std::max(player.now, end - seconds);
    // With 0 seconds this only asks how long it takes, and nothing is written.
    if (seconds) keepRoom(player, sooner);
    return left(end, player);
}

}  // namespace server
