#include "server/newcomers.h"

#include <algorithm>

#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

// More than one for each that comes: what has piled up goes as well.
constexpr int looked_at = 3;

// Whatever one does in a hospital costs something, or is a deed. To have been there is none.
bool isUntouched(const Player& player) {
    const bool has_done_something =
        player.database.has("SELECT 1 FROM deed WHERE player = ? AND deed <> ?", player.id, Deed::day_played);
    return !has_done_something && !player.online() &&
           std::ranges::all_of(beginnings(), [&](const Change& first) {
               return held(player, Count{first.good.id}) == first.by;
           });
}

// A passing guest: whoever has a name and a password, or another hospital, isn't one.
void forget(const Player& player) {
    const auto account = player.database.first<std::int64_t>(
        "SELECT account FROM player WHERE id = ?1"
        " AND NOT EXISTS (SELECT 1 FROM named_login WHERE named_login.account = player.account)"
        " AND NOT EXISTS (SELECT 1 FROM player other WHERE other.account = player.account AND other.id <> "
        "?1)",
        player.id);
    if (!account) return;
    player.database.run("DELETE FROM hospital WHERE player = ?", player.id);
    player.database.run("DELETE FROM player WHERE id = ?", player.id);
    player.database.run("DELETE FROM device_login WHERE account = ?", *account);
    player.database.run("DELETE FROM account WHERE id = ?", *account);
}

const Feature newcomers({
    .name = "newcomers",
    .tables = {"CREATE TABLE newcomer (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " since INTEGER NOT NULL);"
               "CREATE INDEX newcomer_player ON newcomer (player)"},
});

}  // namespace

void welcomeNewcomer(const Player& player) {
    const auto before = player.database.all<PlayerId>(
        "DELETE FROM newcomer WHERE rowid IN (SELECT rowid FROM newcomer WHERE since < ? ORDER BY rowid "
        "LIMIT ?)"
        " RETURNING player",
        player.now - seconds_a_day, looked_at);
    for (const PlayerId id : before) {
        const Player newcomer(player.world, id);
        if (!isUntouched(newcomer)) continue;
        try {
            Transaction own(player.database);
            forget(newcomer);
            own.commit();
        } catch (const DatabaseError&) {
            // Somebody else's hospital has to do with them: they stay.
        }
    }
    player.database.run("INSERT INTO newcomer VALUES (?, ?)", player.id, player.now);
}

}  // namespace server
