// Cured patients who praise the hospital: five a day, each worth coins or experience.
#include "server/praise.h"

#include <cstdint>

#include "data/items.h"
#include "data/progress.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

constexpr int praises_a_day = 5;
constexpr int from_level = 4;

// How many the player has answered today, and for how many of them something was paid.
struct Today {
    int answered = 0, paid = 0;
};
Today today(const Player& player) {
    return player.database
        .first<Today>("SELECT answered, paid FROM praise WHERE player = ? AND day = ?", player.id,
                      player.today())
        .value_or(Today());
}
void remember(const Player& player, const Today& today) {
    player.database.run("INSERT OR REPLACE INTO praise VALUES (?, ?, ?, ?)", player.id, player.today(),
                        today.answered, today.paid);
}

void tellCount(Player& player, const Value&) {
    player.send("get_praise_num_resp", {{"num", today(player).answered}});
}

void countAnswer(Player& player, const Value&) {
    Today now = today(player);
    ++now.answered;
    remember(player, now);
    if (now.answered <= praises_a_day && times(player, Deed::thanked) < times(player, Deed::cured))
        did(player, Deed::thanked);
}

const Feature praise({
    .name = "praise",
    .tables = {"CREATE TABLE praise (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, answered INTEGER NOT NULL, paid INTEGER NOT NULL)"},
    .handlers = {{"get_praise_num", tellCount}, {"praise_used", countAnswer}},
});

}  // namespace

void rewardPraise(const Player& player, int item) {
    Today now = today(player);
    const auto level = static_cast<int>(held(player, Count::level));
    // Somebody who was cured before midnight may thank after it.
    if (now.paid >= praises_a_day || level < from_level || times(player, Deed::cured) <= now.paid) return;
    const auto& row = *vexa_table_reward::get_data(level);
    if (item == money_item) {
        exchange(player, {{Count::money, row.thank_money}}, Reason::praise);
    } else if (item == experience_item) {
        exchange(player, {{Count::experience, row.thank_exp}}, Reason::praise);
    } else {
        return;
    }
    ++now.paid;
    remember(player, now);
}

}  // namespace server
