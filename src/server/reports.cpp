#include "server/reports.h"

#include <algorithm>

#include "net/report_number.h"
#include "server/feature.h"

namespace server {
namespace {

void part(const Player& player) {
    player.database.run("INSERT OR REPLACE INTO parting SELECT player, ? FROM hospital WHERE player = ?",
                        player.now, player.id);
}

// Whoever played when the server ended has parted from it then.
void partFromAll(World& world) {
    world.database.run("UPDATE parting SET time = max(time, (SELECT until FROM lived))");
}

// The game tells first what its last connection has lost.
void comeBack(const Player& player) {
    const auto parted =
        player.database.first<std::int64_t>("SELECT time FROM parting WHERE player = ?", player.id);
    const auto game = player.world.online.find(player.id);
    if (parted && game != player.world.online.end()) game->second.silence.since = *parted;
}

// A game is heard in the order in which it speaks. So what has just come in was done lately, or in the
// silence before it: a number that lies moves it by some seconds.
std::int64_t earliest(const Player& player) {
    const auto& silence = player.world.online.at(player.id).silence;
    const std::int64_t lately = player.now - World::longest_way;
    return silence.until >= lately ? std::min(silence.since, lately) : lately;
}

const Feature reports({
    .name = "reports",
    .tables = {"CREATE TABLE last_report (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " number INTEGER NOT NULL)",
               "CREATE TABLE parting (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " time INTEGER NOT NULL)"},
    .comes = comeBack,
    .goes = part,
    .starts = partFromAll,
});

}  // namespace

std::optional<std::int64_t> whenDone(const Player& player, const Value& request) {
    const Value& number = request["report"];
    if (!number.exists()) return player.now;
    if (!player.database.run("INSERT INTO last_report VALUES (?, ?) ON CONFLICT DO UPDATE"
                             " SET number = excluded.number WHERE number < excluded.number",
                             player.id, number.integer()))
        return std::nullopt;
    return player.world.online.at(player.id).reported =
               std::clamp(timeOfReport(number.integer()), earliest(player), player.now);
}

bool mayStillTellOf(const Player& player, std::int64_t time) {
    const auto& game = player.world.online.at(player.id);
    // A new connection has begun with what the last one lost.
    return game.silence.until > game.came && earliest(player) <= time;
}

bool mayStillTellOfYesterday(const Player& player) {
    return mayStillTellOf(player, player.today() * seconds_a_day - 1);
}

}  // namespace server
