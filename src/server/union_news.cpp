/*
 * Tells players what became of them in a union, by letter, and whether they lead it now. Whoever
 * is online hears of the lead at once; for others tellWhoLeads stores a row, which catchUp takes
 * out when they come. News of the lead is withdrawn before newer news is given, and when a player
 * leaves the union.
 */
#include "server/union_news.h"

#include <string>

#include "server/deeds.h"
#include "server/feature.h"
#include "server/mail.h"
#include "server/neighbours.h"
#include "server/until_heard.h"

namespace server {
namespace {

constexpr const char *to_who_plays = "update_union_resp", *to_who_was_away = "home_main_info";

void tell(const Player& player, const char* message, const Value& news) {
    player.send(message, news, untilHeard(player, message, news));
}

void catchUp(const Player& player) {
    // Reading deletes the row, so it is told at one arrival and not again at the next.
    const auto leads =
        player.database.first<bool>("DELETE FROM union_lead WHERE player = ? RETURNING leads", player.id);
    const auto home = unionOf(player);
    // They may have given it away again.
    if (!leads || !home || *leads != (home->title == UnionTitle::leader)) return;
    tell(player, to_who_was_away, {{"rt", {{"transform_leader", *leads ? "1" : "0"}}}});
}

const Feature union_news({
    .name = "union_news",
    .tables = {"CREATE TABLE union_lead (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " leads INTEGER NOT NULL)"},
    .hears =
        [](const Player& player, Deed deed, std::int64_t, int) {
            if (deed == Deed::union_left) forgetWhoLeads(player);
        },
    .comes = catchUp,
});

}  // namespace

void writeOfFate(const Player& player, UnionId home, UnionFate fate) {
    if (isNeighbour(player)) return;
    // Also to whoever plays: what their game says at once is lost with a connection that hangs.
    sendLetter(player,
               {.words = static_cast<int>(fate), .about = summaryOf(player.world, home)["name"].text()});
}

void tellWhoLeads(const Player& player, bool leads) {
    // Older news might say the opposite, and a second row for the same player would break the
    // primary key.
    forgetWhoLeads(player);
    if (player.online())
        return tell(player, to_who_plays,
                    {{leads ? "auto_transform1" : "auto_transform2", std::to_string(player.id)}});
    player.database.run("INSERT INTO union_lead VALUES (?, ?)", player.id, leads);
}

void forgetWhoLeads(const Player& player) {
    player.database.run("DELETE FROM union_lead WHERE player = ?", player.id);
    // The news may be waiting under either name, depending on whether the player was online.
    for (const char* const message : {to_who_plays, to_who_was_away}) tellNoMore(player, message);
}

}  // namespace server
