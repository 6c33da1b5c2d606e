// Patients who would die, and don't: how many the hospital still has good for.
#include <string>

#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

// What a card brings is up to chance. Whoever has enough keeps the card.
constexpr int most_for_card = 5, enough = 10;

// Whoever has no row yet has none.
int revivalsOf(const Player& player) {
    return player.database.first<int>("SELECT number FROM revival WHERE player = ?", player.id).value_or(0);
}

void keep(const Player& player, int number) {
    player.database.run("INSERT OR REPLACE INTO revival VALUES (?, ?)", player.id, number);
}

void tellNumber(Player& player, const Value&) {
    player.send("get_nodie_num_resp", {{"num", std::to_string(revivalsOf(player))}});
}

void useOne(Player& player, const Value&) {
    // With none left nothing changes, so the number can't fall below 0. No answer is sent either
    // way.
    if (const int number = revivalsOf(player)) keep(player, number - 1);
}

void useCard(Player& player, const Value&) {
    constexpr const char *refused = "-1", *has_enough = "-2";
    // Looked at before the card is taken. The limit holds for the start, not for the result: 9 and
    // a gain of 4 make 13, and after that the next card is kept.
    if (revivalsOf(player) >= enough) return player.send("use_revive_card_resp", {{"ret", has_enough}});
    if (!exchange(player, {{Count::revive_cards, -1}}, Reason::none))
        return player.send("use_revive_card_resp", {{"ret", refused}});
    // Drawn only when the card has really been given up.
    const int gained = player.world.random.between(1, most_for_card);
    keep(player, revivalsOf(player) + gained);
    tellNumber(player, {});
    // Here num counts the cards left, whereas in the message that tellNumber() has just sent it
    // counts the revivals.
    player.send("use_revive_card_resp", {{"ret", std::to_string(gained)},
                                         {"bid", "60068"},
                                         {"num", std::to_string(held(player, Count::revive_cards))}});
}

// One row for a player, which goes with the hospital.
const Feature revivals({
    .name = "revivals",
    .tables = {"CREATE TABLE revival (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " number INTEGER NOT NULL)"},
    .handlers = {{"get_nodie_num", tellNumber}, {"use_nodie", useOne}, {"use_revive_card", useCard}},
});

}  // namespace
}  // namespace server
