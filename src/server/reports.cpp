#include "server/reports.h"

#include "net/report_number.h"
#include "server/feature.h"

namespace server {
namespace {

// In place of the time, for whoever plays. Should the server end with the game, or before it, nobody says
// goodbye.
constexpr std::int64_t not_yet_parted = 0;

void partAt(const Player& player, std::int64_t time) {
    player.database.run("INSERT OR REPLACE INTO parting SELECT player, ? FROM hospital WHERE player = ?",
                        time, player.id);
}

void part(const Player& player) {
    partAt(player, player.now);
}

// Whoever played when the server ended has parted from it then.
void partFromAll(World& world) {
    world.database.run("UPDATE parting SET time = (SELECT until FROM lived) WHERE time = ?", not_yet_parted);
}

// The game tells first what its last connection has lost.
void comeBack(const Player& player) {
    const auto parted =
        player.database.first<std::int64_t>("SELECT time FROM parting WHERE player = ?", player.id);
    partAt(player, not_yet_parted);
    const auto game = player.world.online.find(player.id);
    if (!parted || game == player.world.online.end()) return;
    game->second.silence.since = *parted;
    // Whoever has spoken already doesn't go back to the day of their last visit.
    if (!game->second.told) game->second.told = parted;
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

// One from the future was numbered by a clock that has been wrong. Nobody waits for its time to come.
bool isNew(const Player& player, const Value& request) {
    constexpr std::int64_t an_hour = 3600;
    const Value& number = request["report"];
    return !number.exists() ||
           player.database.run(
               "INSERT INTO last_report VALUES (?1, ?2) ON CONFLICT DO UPDATE"
               " SET number = excluded.number WHERE number < excluded.number OR number > ?3",
               player.id, number.integer(), (player.now + an_hour) * reports_in_a_second);
}

}  // namespace server
