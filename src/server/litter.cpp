// What patients leave lying on the floor until somebody cleans it up.
#include "server/litter.h"

#include <algorithm>
#include <string>

#include "data/life_rules.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/pace.h"
#include "server/staff.h"

namespace server {
namespace {

constexpr int cleaners = 3;  // among the professions
constexpr int last_kind = 9, first_land = 90, last_land = 95;
constexpr int farthest = 9999;  // in pixels of the map
// The game stops long before.
constexpr int most_pieces = 200;

// The fields stand in the order of the columns that piecesOf selects, and drop fills them in that
// order as well. Change one and the others have to follow.
struct Piece {
    std::int64_t id;
    int kind, x, y, land;
};

// The key is the piece's id, by which the game later asks to have it removed. Each piece is
// serialized to a text of its own inside the list.
Value described(const std::vector<Piece>& pieces) {
    Value list = Value::table();
    for (const auto& [id, kind, x, y, land] : pieces)
        list.set(std::to_string(id), serialize({{"t", kind}, {"x", x}, {"y", y}, {"z", land}}));
    return list;
}

std::vector<Piece> piecesOf(const Player& player) {
    return player.database.all<Piece>("SELECT id, kind, x, y, land FROM litter WHERE player = ?", player.id);
}

void sendAll(Player& player, const Value&) {
    player.send("rubbish_list_resp", {{"rt", described(piecesOf(player))}});
}

// Answers with the new pieces only, as the game needs the ids they were given. When none was kept,
// there is no answer.
void drop(Player& player, const Value& request) {
    int lying = litterOf(player);
    std::vector<Piece> dropped;
    for (const auto& [key, piece] : unserialize(request["r_t"])) {
        const auto kind = numberIn(piece["t"], 0, last_kind), x = numberIn(piece["x"], 0, farthest),
                   y = numberIn(piece["y"], 0, farthest), land = numberIn(piece["z"], first_land, last_land);
        // lying is raised last, so a piece with a value out of range takes up no room. With 198
        // lying and four good pieces, two are kept and the other two are passed over.
        if (!kind || !x || !y || !land || ++lying > most_pieces) continue;
        const auto id = *player.database.first<std::int64_t>(
            "INSERT INTO litter (player, kind, x, y, land) VALUES (?, ?, ?, ?, ?) RETURNING id", player.id,
            *kind, *x, *y, *land);
        dropped.push_back({id, *kind, *x, *y, *land});
    }
    if (!dropped.empty()) player.send("create_rubbish_resp", {{"rs", described(dropped)}});
}

// Asking for the player too keeps an id from another hospital from removing anything. It is false
// for a piece that has already gone, so the same one can't be cleaned twice.
bool remove(const Player& player, const Value& id) {
    return player.database.run("DELETE FROM litter WHERE id = ? AND player = ?", id.integer(), player.id) > 0;
}

// Nobody sweeps faster than they can. Some of it may have waited for a connection.
bool hadTheTime(const Player& player, const Member& cleaner) {
    constexpr int most_waiting = 10;
    // Each cleaner has a pace of their own, kept under their id, so two who sweep at once don't
    // count against each other. The time is never taken as less than 1.
    const int time =
        cleaningTime(abilities(player, cleaner), equipment(player, cleaner, StaffAttribute::work_speed));
    return keepsPace(player, "swept " + std::to_string(cleaner.id), std::max(1, time), most_waiting);
}

// By a cleaner, or several pieces that have gone for another reason.
void clean(Player& player, const Value& request) {
    int lying = litterOf(player);
    for (const auto& [key, id] : unserialize(request["r_table"])) {
        // Ends after as many ids as there were pieces, found or not: with 2 lying, the third id is
        // no longer looked at. However long the list is, it costs no more deletions than that.
        if (lying-- == 0) break;
        remove(player, id);
    }
    // A request with only a list is done here. The pieces in the list count for no deed.
    if (!request["r_id"].exists()) return player.send("clear_over_resp", {{"result", "1"}});
    const auto cleaner = findMember(player, request["c_id"]);
    // The cleaner must be found first, or the piece stays.
    const bool cleaned = cleaner && remove(player, request["r_id"]);
    // The piece is gone by now whoever swept it; only the deed depends on profession and pace.
    // hadTheTime comes last so that it is asked only about a cleaner who has really removed
    // something.
    if (cleaned && kindOf(*cleaner).tp == cleaners && hadTheTime(player, *cleaner))
        did(player, Deed::litter_cleared);
    player.send("clear_over_resp",
                {{"result", cleaned ? "1" : "-1"}, {"id", request["r_id"]}, {"c_id", request["c_id"]}});
}

// By the pet, by somebody special, or by the patient who stepped into it.
void cleanByOthers(Player& player, const Value& request) {
    // No member of staff is involved, so no deed is counted.
    const bool cleaned = remove(player, request["rid"]);
    player.send("qiuqiu_clear_rublish_resp", {{"result", cleaned ? "1" : "-1"}, {"rid", request["rid"]}});
}

// With AUTOINCREMENT an id isn't given out again after its piece is deleted. A late request for a
// piece that has gone therefore can't hit a newer one.
const Feature litter({
    .name = "litter",
    .tables = {"CREATE TABLE litter (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " x INTEGER NOT NULL, y INTEGER NOT NULL, land INTEGER NOT NULL);"
               "CREATE INDEX litter_player ON litter (player)"},
    .handlers = {{"rubbish_list", sendAll},
                 {"create_rubbish", drop},
                 {"clear_over", clean},
                 {"qiuqiu_clear_rublish", cleanByOthers}},
});

}  // namespace

// A count gives a row even when nothing matches, so there is a value to dereference: 0 for a clean
// floor.
int litterOf(const Player& player) {
    return *player.database.first<int>("SELECT count(*) FROM litter WHERE player = ?", player.id);
}

// Takes everything at once, and counts for no deed.
void sweepAll(const Player& player) {
    player.database.run("DELETE FROM litter WHERE player = ?", player.id);
}

}  // namespace server
