#include "server/until_heard.h"

#include <string>

#include "framework/serialize.h"
#include "server/feature.h"

namespace server {
namespace {

// Of what was told on a connection that is lost.
constexpr std::int64_t not_yet = 0;

void loseAll(World& world) {
    world.database.run("UPDATE unheard SET told = ?", not_yet);
}
void lose(const Player& player) {
    player.database.run("UPDATE unheard SET told = ? WHERE player = ?", not_yet, player.id);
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

void forget(Player& player, const Value& request) {
    player.database.run("DELETE FROM unheard WHERE player = ? AND number = ?", player.id,
                        request["number"].integer());
}

// An older game doesn't say so. But whoever speaks has heard what was said before.
void forgetOld(const Player& player) {
    player.database.run("DELETE FROM unheard WHERE player = ? AND told < ?", player.id,
                        player.now - World::longest_way);
}

const Feature until_heard({
    .name = "until_heard",
    .tables = {"CREATE TABLE unheard (number INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, message TEXT NOT NULL,"
               " fields TEXT NOT NULL, told INTEGER NOT NULL);"
               "CREATE INDEX unheard_player ON unheard (player)"},
    .handlers = {{"heard", forget}},
    .comes = tellAgain,
    .goes = lose,
    .minute = forgetOld,
    .starts = loseAll,
});

}  // namespace

std::int64_t untilHeard(const Player& player, std::string_view message, const Value& news) {
    if (!player.online()) return 0;
    return *player.database.first<std::int64_t>(
        "INSERT INTO unheard (player, message, fields, told) VALUES (?, ?, ?, ?) RETURNING number", player.id,
        message, serialize(news), player.now);
}

}  // namespace server
