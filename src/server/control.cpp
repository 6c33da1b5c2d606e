// How the player runs the hospital: how many patients it lets in, when staff rest, and who always works
// where.
#include "server/control.h"

#include <cmath>
#include <string>

#include "data/crowd.h"
#include "framework/serialize.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/rooms.h"
#include "server/staff.h"

namespace server {
namespace {

// --- The settings, as the game numbers them.

struct Settings {
    int speed = usual_pace;
    int rest = 5;
    int state = 1;     // 2: everybody stays in the room where they work
    int before = 100;  // the pace that counted when the player chose this one, in percent
    std::int64_t chosen_at = 0;
};

// A player who never saved anything has no row and gets the defaults above. The columns are read
// in the order of the fields of Settings.
Settings settingsOf(const Player& player) {
    return player.database
        .first<Settings>("SELECT speed, rest, state, before, chosen_at FROM control WHERE player = ?",
                         player.id)
        .value_or(Settings());
}

// The table holds the earlier pace as a whole percentage, the calculation takes a fraction: 80
// becomes 0.8.
CountedPace paceIn(const Settings& settings) {
    return {paceOf(settings.speed), settings.before / 100., settings.chosen_at};
}

Value described(const Settings& settings) {
    return {{"speed", std::to_string(settings.speed)},
            {"hp", std::to_string(settings.rest)},
            {"state", std::to_string(settings.state)}};
}

void sendSettings(Player& player, const Value&) {
    player.send("get_control_buffer_resp", described(settingsOf(player)));
}

void changeSettings(Player& player, const Value& request) {
    const auto speed = numberIn(request["speed"], 1, 7), rest = numberIn(request["hp"], 1, 7),
               state = numberIn(request["state"], 1, 2);
    // One value that fails its range refuses all three, and the saved row stays as it was.
    if (!speed || !rest || !state) return player.send("save_control_buffer_resp", {{"ret", "0"}});
    // Read before the row is replaced below: `before` and `chosen_at` come from this pace once it
    // has taken the new choice, not from the request.
    CountedPace pace = paceIn(settingsOf(player));
    pace.choose(paceOf(*speed), player.now);
    // Rounded, since a fraction may fall just short: 100 * 0.29 gives 28.999..., which a plain
    // cast would store as 28.
    const Settings settings = {*speed, *rest, *state, static_cast<int>(std::lround(100 * pace.before)),
                               pace.chosen_at};
    // No columns are named, so the values must follow the table's order, with the two added later
    // at the end. The player is the key, so each keeps a single row.
    player.database.run("INSERT OR REPLACE INTO control VALUES (?, ?, ?, ?, ?, ?)", player.id, settings.speed,
                        settings.rest, settings.state, settings.before, settings.chosen_at);
    Value answer = described(settings);
    answer.set("ret", "1");
    player.send("save_control_buffer_resp", answer);
}

// --- Who stays in which room.

void link(const Player& player, const Value& room_id, const Value& member_id) {
    const auto room = findRoom(player, room_id);
    if (!room) return;
    // A room has one link at most, as it is the table's key, so the old one goes first. If no
    // member is found for the new one, the room simply stays without a link.
    player.database.run("DELETE FROM staff_link WHERE room = ?", room->id);
    if (const auto member = findMember(player, member_id))
        player.database.run("INSERT INTO staff_link VALUES (?, ?, ?)", player.id, room->id, member->id);
}

void sendLinks(const Player& player) {
    struct Link {
        std::int64_t room, member;
    };
    Value links = Value::table();
    for (const auto& [room, member] :
         player.database.all<Link>("SELECT room, member FROM staff_link WHERE player = ?", player.id))
        links.set(std::to_string(room), std::to_string(member));
    player.send("resset_relation_resp", {{"cmd", "3"}, {"ret", "1"}, {"rt", std::move(links)}});
}

void changeLinks(Player& player, const Value& request) {
    constexpr int drop = 1, ask = 3;  // 2 sets those that come along
    const auto command = numberIn(request["cmd"], drop, ask);
    if (!command) return;
    if (*command == ask) return sendLinks(player);
    // The list that comes along replaces all links and isn't merged: a room that it leaves out has
    // none afterwards.
    player.database.run("DELETE FROM staff_link WHERE player = ?", player.id);
    if (*command == drop) return;
    // A hospital has no more links than rooms.
    std::size_t rooms = roomsOf(player).size();
    for (const auto& [room, member] : unserialize(request["rt"])) {
        // Counts entries, also those that link() ignores. With 3 rooms the fourth entry ends it,
        // and with none the first does.
        if (rooms-- == 0) return;
        link(player, room, member);
    }
}

void changeLink(Player& player, const Value& request) {
    link(player, request["key"], request["v"]);
}

// Each entry in `.tables` is a step that Database::prepare() runs once and counts by its position:
// changes belong in a new entry at the end, as a database that has passed a step doesn't run it
// again.
const Feature control({
    .name = "control",
    .tables = {"CREATE TABLE control (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " speed INTEGER NOT NULL, rest INTEGER NOT NULL, state INTEGER NOT NULL);"
               "CREATE TABLE staff_link (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " room INTEGER PRIMARY KEY REFERENCES room ON DELETE CASCADE,"
               " member INTEGER NOT NULL REFERENCES member ON DELETE CASCADE);"
               "CREATE INDEX staff_link_player ON staff_link (player);"
               "CREATE INDEX staff_link_member ON staff_link (member)",
               "ALTER TABLE control ADD before INTEGER NOT NULL DEFAULT 100;"
               "ALTER TABLE control ADD chosen_at INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_control_buffer", sendSettings},
                 {"save_control_buffer", changeSettings},
                 {"resset_relation", changeLinks},
                 {"staff_room_link", changeLink}},
});

}  // namespace

// Asks for the pace at `player.done`, while changeSettings() dates a choice by `player.now`.
double countedPace(const Player& player) {
    return paceIn(settingsOf(player)).at(player.done);
}

}  // namespace server
