// What the advisor has told the player, and why patients left: the report board shows the latest of both.
#include <string>

#include "data/rooms.h"
#include "framework/serialize.h"
#include "server/feature.h"
#include "server/fields.h"

namespace server {
namespace {

constexpr int most_entries = 50;
constexpr std::size_t longest_text = 20;

// The number of the kind goes into the table, departure as 0 and advice as 1, so a new kind
// belongs at the end: another order would give stored rows another meaning.
enum class Kind { departure, advice };

// Entries are counted for each player and kind apart, so much advice never pushes out departures.
// Counted from the newest, OFFSET 50 lands on the 51st entry, which goes together with all older
// ones. With 50 entries or fewer the inner query yields NULL, the comparison holds for no row, and
// nothing is deleted.
void keep(const Player& player, Kind kind, Value entry) {
    entry.set("add_time", player.now);
    player.database.run("INSERT INTO report (player, kind, entry) VALUES (?, ?, ?)", player.id, kind,
                        serialize(entry));
    player.database.run(
        "DELETE FROM report WHERE player = ?1 AND kind = ?2 AND id <= (SELECT id FROM report"
        " WHERE player = ?1 AND kind = ?2 ORDER BY id DESC LIMIT 1 OFFSET ?3)",
        player.id, kind, most_entries);
}

void keepDeparture(Player& player, const Value& request) {
    const auto out = numberIn(request["out_type"], 1, 2), cause = numberIn(request["reasion"], 1, 7),
               analysis = numberIn(request["fenxi"], 1, 17);
    const auto* const room = rowIn<RoomTypeRow>(request["room"]);
    // One number out of its range drops the whole entry, without an answer. An unknown room
    // doesn't: it is kept as room 0.
    if (out && cause && analysis)
        keep(player, Kind::departure,
             {{"model", request["model"].whole()},
              {"out_type", *out},
              {"reasion", *cause},
              {"fenxi", *analysis},
              {"room", room ? room->id : 0}});
}

void keepAdvice(Player& player, const Value& request) {
    const std::string about = request["attr1"].text();
    // The size counts bytes, not characters, and a longer text is dropped, not cut.
    if (about.size() <= longest_text)
        keep(player, Kind::advice, {{"id", request["id"].whole()}, {"attr1", about}});
}

// Oldest first. Each entry is passed on as the string that keep() has stored, without being parsed
// here.
Value entriesOf(const Player& player, Kind kind) {
    std::vector<Value> list;
    for (std::string& entry : player.database.all<std::string>(
             "SELECT entry FROM report WHERE player = ? AND kind = ? ORDER BY id", player.id, kind))
        list.emplace_back(std::move(entry));
    return Value::list(std::move(list));
}

void sendBoard(Player& player, const Value&) {
    player.send("get_patient_log_resp", {{"out_rt", entriesOf(player, Kind::departure)},
                                         {"msg_rt", entriesOf(player, Kind::advice)}});
}

const Feature advisor({
    .name = "advisor",
    .tables = {"CREATE TABLE report (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " entry TEXT NOT NULL);"
               "CREATE INDEX report_player ON report (player, kind, id)"},
    .handlers = {{"patient_leave_log", keepDeparture},
                 {"add_msg_log", keepAdvice},
                 {"get_patient_log", sendBoard}},
});

}  // namespace
}  // namespace server
