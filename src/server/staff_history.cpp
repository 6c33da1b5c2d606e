/*
 * Keeps a log of who joined and who left a hospital's staff. remember appends a row and at once
 * trims that player's log, so the table stays short without a clean-up elsewhere. sendHistory
 * reads what is left, oldest first, when the game asks for it. The two meet only in the
 * staff_history table.
 */
#include "server/staff_history.h"

#include <array>
#include <string>
#include <vector>

#include "framework/serialize.h"
#include "server/feature.h"

namespace server {
namespace {

// The window has room for the latest of them.
constexpr int longest_history = 100;

// As the game calls the events.
constexpr std::array names = {"recuilt", "fire", "exit"};

void sendHistory(Player& player, const Value&) {
    struct Entry {
        int kind;
        std::string event;
        std::int64_t time;
        int star;  // 0: nobody wrote it down then
    };
    std::vector<Value> list;
    for (const auto& [kind, event, time, star] : player.database.all<Entry>(
             "SELECT kind, event, time, star FROM staff_history WHERE player = ? ORDER BY id", player.id)) {
        Value entry = {{"id", kind}, {"name", event}, {"time", time}};
        if (star) entry.set("star", star);
        list.emplace_back(serialize(entry));
    }
    player.send("get_member_count_resp", {{"rs", Value::list(std::move(list))}});
}

const Feature history({
    // Under this name the databases know its table.
    .name = "records",
    .tables = {"CREATE TABLE staff_history (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " event TEXT NOT NULL, time INTEGER NOT NULL);"
               "CREATE INDEX staff_history_player ON staff_history (player, id)",
               "ALTER TABLE staff_history ADD COLUMN star INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_member_count", sendHistory}},
});

}  // namespace

void remember(const Player& player, StaffEvent event, int kind, int star) {
    // The event's number picks its word from names, so that array and StaffEvent must keep the
    // same order: quit is 2 and gives "exit".
    player.database.run("INSERT INTO staff_history (player, kind, event, time, star) VALUES (?, ?, ?, ?, ?)",
                        player.id, kind, std::string(names[static_cast<std::size_t>(event)]), player.now,
                        star);
    // Counted from the newest, OFFSET 100 finds row 101, and that one and all older ones go. With
    // 100 rows or fewer the inner SELECT is NULL, so nothing is deleted.
    player.database.run(
        "DELETE FROM staff_history WHERE player = ?1 AND id <="
        " (SELECT id FROM staff_history WHERE player = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
        player.id, longest_history);
}

}  // namespace server
