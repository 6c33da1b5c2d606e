#include "server/until_heard.h"

#include <string>

#include "framework/serialize.h"
#include "server/feature.h"

namespace server {
namespace {

// Of what was told on a connection that is lost, and of what waits in the game until the player has time.
constexpr std::int64_t not_yet = 0, waits = -1;
// Whoever has left it unread so often needn't read it any more.
constexpr int often = 5;

// Whoever played when the server ended has left with it.
void loseAll(World& world) {
    world.database.run("UPDATE unheard SET unread = unread + (told = ?), told = ?", waits, not_yet);
    world.database.run("DELETE FROM unheard WHERE unread >= ?", often);
}
void lose(const Player& player) {
    // An older game doesn't say so. But whoever speaks has heard what was said before, once their hospital
    // has loaded: until then it waits, for minutes over a bad line.
    constexpr std::int64_t longest_loading = 300;
    player.database.run("DELETE FROM unheard WHERE player = ? AND told > ? AND told < ?", player.id, not_yet,
                        player.now - longest_loading);
    player.database.run("UPDATE unheard SET unread = unread + (told = ?), told = ? WHERE player = ?", waits,
                        not_yet, player.id);
    player.database.run("DELETE FROM unheard WHERE player = ? AND unread >= ?", player.id, often);
}

void tellAgain(const Player& player) {
    struct News {
        std::int64_t number;
        std::string message, fields;
    };
    for (const auto& [number, message, fields] : player.database.all<News>(
             "SELECT number, message, fields FROM unheard WHERE player = ? AND told = ? ORDER BY number",
             player.id, not_yet)) {
        player.database.run("UPDATE unheard SET told = ? WHERE number = ?", player.now, number);
        player.send(message, unserialize(fields), number);
    }
}

void hear(Player& player, const Value& request) {
    const std::int64_t number = request["number"].integer();
    if (request["waits"].boolean()) {
        player.database.run("UPDATE unheard SET told = ? WHERE player = ? AND number = ?", waits, player.id,
                            number);
    } else {
        player.database.run("DELETE FROM unheard WHERE player = ? AND number = ?", player.id, number);
    }
}

const Feature until_heard({
    .name = "until_heard",
    .tables = {"CREATE TABLE unheard (number INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, message TEXT NOT NULL,"
               " fields TEXT NOT NULL, told INTEGER NOT NULL);"
               "CREATE INDEX unheard_player ON unheard (player)",
               "ALTER TABLE unheard ADD COLUMN unread INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"heard", hear}},
    .comes = tellAgain,
    .goes = lose,
    .starts = loseAll,
});

}  // namespace

std::int64_t untilHeard(const Player& player, std::string_view message, const Value& news) {
    // Nobody comes back to a hospital that the server leads.
    if (player.account() == nobodys_account) return 0;
    // Whoever never has time for them reads the latest.
    constexpr int most = 100;
    player.database.run(
        "DELETE FROM unheard WHERE player = ?1 AND number <= (SELECT number FROM unheard WHERE player = ?1"
        " ORDER BY number DESC LIMIT 1 OFFSET ?2)",
        player.id, most - 1);
    return *player.database.first<std::int64_t>(
        "INSERT INTO unheard (player, message, fields, told) VALUES (?, ?, ?, ?) RETURNING number", player.id,
        message, serialize(news), player.online() ? player.now : not_yet);
}

void tellNoMore(const Player& player, std::string_view message) {
    player.database.run("DELETE FROM unheard WHERE player = ? AND message = ?", player.id, message);
}

}  // namespace server
