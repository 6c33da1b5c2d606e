// The player's achievements, and the face that goes with them.
#include <string>

#include "framework/pending.h"
#include "server/feature.h"
#include "server/fields.h"

namespace server {
namespace {

constexpr int faces = 124;

void sendAll(const Player& player) {
    pending("server::achievementsOf");
    player.send("achievement_resp", {{"rs", Value::table()}});
}

// The game asks for its face when it starts, and goes on when it has the achievements as well.
void showFace(Player& player, const Value& request) {
    if (const auto face = numberIn(request["head"], 1, faces))
        player.database.run("INSERT OR REPLACE INTO face VALUES (?, ?)", player.id, *face);
    const auto face = player.database.first<int>("SELECT face FROM face WHERE player = ?", player.id);
    player.send("get_head_resp", {{"head", std::to_string(face.value_or(1))}});
    if (!request["head"].exists()) sendAll(player);
}

const Feature achievements({
    .name = "achievements",
    .tables = {"CREATE TABLE face (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " face INTEGER NOT NULL)"},
    .handlers = {{"get_head", showFace}},
});

}  // namespace
}  // namespace server
