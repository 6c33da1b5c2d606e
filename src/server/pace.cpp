/*
 * Limits how often a player's game can report something, with one clock for each player and name,
 * kept in the database.
 */
#include "server/pace.h"

#include <algorithm>

#include "server/feature.h"

namespace server {
namespace {

const Feature pace({
    .name = "pace",
    .tables = {"CREATE TABLE pace (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " what TEXT NOT NULL, time REAL NOT NULL, PRIMARY KEY (player, what)) WITHOUT ROWID"},
});

}  // namespace

// A clock that moves on with each time and never runs ahead.
bool keepsPace(const Player& player, std::string_view what, double seconds, int saved) {
    const double now = static_cast<double>(player.done);
    const double clock =
        player.database.first<double>("SELECT time FROM pace WHERE player = ? AND what = ?", player.id, what)
            .value_or(0);
    // With 2 seconds, 20 saved and now at 1000, an old clock is pulled up to 960. Twenty calls
    // bring it to 1000, and the next one would need 1002. A refusal leaves the clock as it was.
    const double then = std::max(clock, now - saved * seconds) + seconds;
    if (then > now) return false;
    player.database.run("INSERT OR REPLACE INTO pace VALUES (?, ?, ?)", player.id, what, then);
    return true;
}

}  // namespace server
