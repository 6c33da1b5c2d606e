#include "server/union_news.h"

#include <string>

#include "server/deeds.h"
#include "server/feature.h"
#include "server/mail.h"
#include "server/neighbours.h"

namespace server {
namespace {

void catchUp(const Player& player) {
    const auto leads =
        player.database.first<bool>("SELECT leads FROM union_lead WHERE player = ?", player.id);
    const auto home = unionOf(player);
    // They may have given it away again.
    if (!leads || !home || *leads != (home->title == UnionTitle::leader)) return;
    player.send("home_main_info", {{"rt", {{"transform_leader", *leads ? "1" : "0"}}}});
}

void forget(const Player& player) {
    player.database.run("DELETE FROM union_lead WHERE player = ?", player.id);
}

const Feature union_news({
    .name = "union_news",
    .tables = {"CREATE TABLE union_lead (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " leads INTEGER NOT NULL)"},
    .hears =
        [](const Player& player, Deed deed, std::int64_t, int) {
            if (deed == Deed::union_left) forget(player);
        },
    .comes = catchUp,
    // A game that speaks has heard what it was told.
    .minute = forget,
});

}  // namespace

void writeOfFate(const Player& player, UnionId home, UnionFate fate) {
    if (isNeighbour(player)) return;
    // Also to whoever plays: what their game says at once is lost with a connection that hangs.
    sendLetter(player,
               {.words = static_cast<int>(fate), .about = summaryOf(player.world, home)["name"].text()});
}

void tellWhoLeads(const Player& player, bool leads) {
    player.send("update_union_resp",
                {{leads ? "auto_transform1" : "auto_transform2", std::to_string(player.id)}});
    player.database.run("INSERT OR REPLACE INTO union_lead VALUES (?, ?)", player.id, leads);
}

}  // namespace server
