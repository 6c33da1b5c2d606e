#include "server/played.h"

#include "server/feature.h"

namespace server {
namespace {

// A game says once a minute that it is there, and once at its start. An honest first evening is that far long
// before it opens the chat.
constexpr int a_while = 5, shortest_minute = 50;

void countMinute(const Player& player) {
    player.database.run(
        "INSERT INTO played VALUES (?1, 1, ?2) ON CONFLICT DO UPDATE SET minutes = minutes + 1, last = ?2"
        " WHERE minutes < ?3 AND last <= ?2 - ?4",
        player.id, player.now, a_while, shortest_minute);
}

const Feature played({
    .name = "played",
    .tables = {"CREATE TABLE played (player INTEGER PRIMARY KEY REFERENCES player ON DELETE CASCADE,"
               " minutes INTEGER NOT NULL, last INTEGER NOT NULL);"
               // Those who were here before have been counted by nobody: it's enough that they came for more
               // than a day's present.
               "INSERT INTO played SELECT player, 5, 0 FROM hospital"
               " WHERE player IN (SELECT player FROM deed WHERE deed <> 49)"},
    .minute = countMinute,
});

}  // namespace

bool hasPlayedForAWhile(const Player& player) {
    // Tests skip the first evenings.
    if (player.world.first_level > 1) return true;
    return player.database.has("SELECT 1 FROM played WHERE player = ? AND minutes >= ?", player.id, a_while);
}

}  // namespace server
