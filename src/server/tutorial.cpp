// How far a player is in the tutorial, and the way back to the first day.
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/union.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int first_step = 70000, last_step = 70029;

void tellStep(Player& player, const Value&) {
    const auto step = player.database.first<int>("SELECT step FROM tutorial WHERE player = ?", player.id);
    player.send("get_newbie_progress_resp", {{"prog", step.value_or(0)}});
}

void rememberStep(Player& player, const Value& request) {
    const auto step = numberIn(request["num"], first_step, last_step);
    if (!step) return;
    player.database.run(
        "INSERT INTO tutorial VALUES (?, ?) ON CONFLICT DO UPDATE SET step = max(step, excluded.step)",
        player.id, *step);
}

// The game then connects anew, and finds a new hospital.
void startOver(Player& player, const Value&) {
    const bool may = !unionOf(player) || refuse(player, Why::is_in_a_union);
    if (may) found(player);
    player.send("reset_game_resp", {{"result", may}});
}

const Feature tutorial({
    .name = "tutorial",
    .tables = {"CREATE TABLE tutorial (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " step INTEGER NOT NULL)"},
    .handlers = {{"get_newbie_progress", tellStep},
                 {"set_newbie_progress", rememberStep},
                 {"reset_game", startOver}},
});

}  // namespace
}  // namespace server
