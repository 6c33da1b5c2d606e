#include "server/newcomers.h"

#include <algorithm>

#include "server/deeds.h"
#include "server/feature.h"
#include "server/played.h"
#include "server/union.h"

namespace server {
namespace {

// More than one for each that comes: what has piled up goes as well.
constexpr int looked_at = 3;
constexpr std::int64_t remembered = 3 * seconds_a_day;

// All hospitals of an account go together, when none of them was played for a while, or founded since then.
bool isPassing(const Player& player, std::int64_t since) {
    const auto own = player.database.all<PlayerId>(
        "SELECT id FROM player WHERE account = (SELECT account FROM player WHERE id = ?)", player.id);
    return !own.empty() && std::ranges::none_of(own, [&](PlayerId id) {
        const Player one(player.world, id);
        return one.online() || hasPlayedForAWhile(one) ||
               player.database.has("SELECT 1 FROM passing_guest WHERE player = ? AND since > ?", id, since);
    });
}

// What they led is led by somebody else, no union waits for them, and whoever visits one of them is at home.
void forgetHospitals(const Player& player, std::int64_t account) {
    for (const PlayerId id :
         player.database.all<PlayerId>("SELECT id FROM player WHERE account = ?", account)) {
        did({player.world, id}, Deed::hospital_given_up);
        leave({player.world, id});
        for (auto& [visitor, game] : player.world.online) {
            if (game.on_show != id || visitor == id) continue;
            game.on_show = visitor;
            // As whoever sets out for them hears it.
            Player(player.world, visitor).send("get_person_info_resp");
        }
    }
    player.database.run("DELETE FROM hospital WHERE player IN (SELECT id FROM player WHERE account = ?)",
                        account);
    player.database.run("DELETE FROM player WHERE account = ?", account);
}

// Whoever has a name and a password comes back, and begins anew.
void forget(const Player& guest) {
    const auto account = guest.account();
    const bool has_name = guest.database.has("SELECT 1 FROM named_login WHERE account = ?", account);
    has_name ? forgetHospitals(guest, account) : forgetAccountOf(guest);
}

const Feature newcomers({
    .name = "newcomers",
    .tables = {"CREATE TABLE newcomer (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " since INTEGER NOT NULL);"
               "CREATE INDEX newcomer_player ON newcomer (player)",
               // Also whoever starts over.
               "CREATE TABLE passing_guest (player INTEGER PRIMARY KEY REFERENCES player ON DELETE CASCADE,"
               " since INTEGER NOT NULL);"
               "INSERT OR IGNORE INTO passing_guest SELECT player, since FROM newcomer;"
               "DROP TABLE newcomer;"
               "CREATE INDEX passing_guest_since ON passing_guest (since)"},
});

}  // namespace

void welcomeNewcomer(const Player& player) {
    const std::int64_t then = player.now - remembered;
    const auto before = player.database.all<PlayerId>(
        "DELETE FROM passing_guest WHERE player IN (SELECT player FROM passing_guest WHERE since < ?"
        " ORDER BY since LIMIT ?) RETURNING player",
        then, looked_at);
    for (const PlayerId id : before) {
        const Player newcomer(player.world, id);
        if (!isPassing(newcomer, then)) continue;
        player.world.attempt("forgetting a guest", [&] { forget(newcomer); });
    }
    player.database.run("INSERT INTO passing_guest VALUES (?, ?)", player.id, player.now);
}

bool forgetOnePassing(World& world, std::deque<PlayerId>& newcomers) {
    for (std::size_t left = newcomers.size(); left > 0; --left) {
        const Player one(world, newcomers.front());
        newcomers.pop_front();
        if (one.online()) {
            newcomers.push_back(one.id);
        } else if (isPassing(one, world.now)) {
            world.attempt("forgetting a guest", [&] { forgetAccountOf(one); });
            return true;
        }
    }
    return false;
}

void forgetAccountOf(const Player& player) {
    const auto account = player.account();
    forgetHospitals(player, account);
    player.database.run("DELETE FROM device_login WHERE account = ?", account);
    player.database.run("DELETE FROM named_login WHERE account = ?", account);
    player.database.run("DELETE FROM account WHERE id = ?", account);
}

}  // namespace server
