// Cured patients who praise the hospital: five a day, each worth coins or experience.
#include "server/praise.h"

#include "data/items.h"
#include "data/patient_gifts.h"
#include "data/progress.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

void tellCount(Player& player, const Value&) {
    player.send("get_praise_num_resp", {{"num", timesToday(player, Deed::thanked)}});
}

// Nobody thanks who wasn't cured.
void countAnswer(Player& player, const Value&) {
    if (times(player, Deed::thanked) < times(player, Deed::cured))
        didAgain(player, Deed::thanked, praises_a_day);
}

const Feature praise({
    .name = "praise",
    .tables = {"CREATE TABLE praise (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, answered INTEGER NOT NULL, paid INTEGER NOT NULL)",
               // As deeds: 93 is thanks_paid.
               "INSERT INTO deed SELECT player, 93, 0, paid, day, paid, paid, paid, paid FROM praise;"
               "DROP TABLE praise"},
    .handlers = {{"get_praise_num", tellCount}, {"praise_used", countAnswer}},
});

}  // namespace

void rewardPraise(const Player& player, int item) {
    const auto level = static_cast<int>(held(player, Count::level));
    const bool is_money = item == money_item;
    // Somebody who was cured before midnight may thank after it.
    if (level < praises_from_level || (!is_money && item != experience_item) ||
        times(player, Deed::cured) <= timesToday(player, Deed::thanks_paid) ||
        !didAgain(player, Deed::thanks_paid, praises_a_day))
        return;
    const auto& row = *MissionPayRow::get(level);
    exchange(player,
             {is_money ? Change{Count::money, row.thank_money} : Change{Count::experience, row.thank_exp}},
             Reason::praise);
}

}  // namespace server
