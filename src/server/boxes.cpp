// Boxes from the bag: the prizes of the challenge stages, and the one of Christmas. Each holds one thing,
// decided when it is opened.
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "data/draw.h"
#include "data/items.h"
#include "data/possessions.h"
#include "data/progress.h"
#include "data/stages.h"
#include "framework/serialize.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/prizes.h"
#include "server/stock.h"

namespace server {
namespace {

using Box = StageBoxRow;

// The grade is a template argument, not a parameter, so that each grade is a function of its own
// that fits the draw column of the contents. The same goes for the two below.
template <int grade>
Prize gear(const Player& player) {
    return {anyGear(player, grade), 1};
}
template <bool big>
Prize booster(const Player& player) {
    return {anyBooster(player, big), 1};
}

template <int item, int number>
Prize some(const Player&) {
    return {item, number};
}

// As much as suits the hospital.
Prize coins(const Player& player) {
    // At level 10 these are 4000 coins.
    return {money_item, 400 * static_cast<int>(held(player, Count::level))};
}
Prize experience(const Player& player) {
    // The pay table must have a row for each level that a hospital can have, as the result is used
    // unchecked.
    return {experience_item,
            20 * MissionPayRow::get(static_cast<int>(held(player, Count::level)))->exp_level};
}

Prize card(const Player& player) {
    // The numbers from blue_card to purple_card have to follow one another without a gap, since
    // one between them is drawn.
    return {player.world.random.between(blue_card, purple_card), 1};
}

// One table for all boxes: each entry ties a column of the box's row, which holds the chance, to
// the function that makes the prize. A box differs from another by its chances alone.
constexpr struct {
    int Box::*chance;
    Prize (*draw)(const Player&);
} contents[] = {
    {&Box::card_r, card},
    {&Box::speed_up_books, some<60016, 1>},
    {&Box::equip_purple_r, gear<3>},
    {&Box::equip_yellow_r, gear<4>},
    {&Box::equip_red_r, gear<5>},
    {&Box::equip_black_r, gear<6>},
    {&Box::exp_r, experience},
    {&Box::gold_r, some<gem_item, 10>},
    {&Box::experience_books, some<60011, 1>},
    {&Box::large_experience_books, some<60012, 1>},
    {&Box::money_r, coins},
    {&Box::rune_big_r, booster<true>},
    {&Box::rune_small_r, booster<false>},
};

Prize drawFrom(const Player& player, const Box& box) {
    const auto* const drawn = drawRow(contents, player.world.random.between(1, 1000),
                                      [&](const auto& content) { return box.*content.chance; });
    // The end of the table means that nothing was drawn. A card fills that gap, so that no box is
    // empty.
    return drawn == std::end(contents) ? card(player) : drawn->draw(player);
}

// The player sees what was in it.
bool open(Player& player, Good box, const Prize& prize) {
    // Box and prize go into one exchange. If that fails the player is told nothing here, and the
    // drawn prize is forgotten.
    if (!exchange(player, {{box, -1}, {item(prize.item), prize.number}}, Reason::none)) return false;
    player.send("notice_rewarded",
                {{"rewarded", serialize(Value{{std::to_string(prize.item), prize.number}})}},
                untilSeen(player, {prize}));
    return true;
}

void openStageBox(Player& player, const Value& request) {
    // The request names the box by its key. Less the key of box 0, the number is left, which is
    // then checked against 1 and last_box.
    const int number = request["box_id"].whole() - keyOfStageBox(0);
    const Box* const box = Box::get(keyOfStageBox(number));
    const bool is_box = number >= 1 && number <= last_box && box;
    const int item = is_box ? stageBox(number) : 0;
    // The order matters: the row is read only once the box is known to exist, and nothing is drawn
    // for somebody who has no such box. The local item hides the function of that name, hence the
    // server:: before it.
    if (!is_box || inStock(player, item) <= 0 || !open(player, server::item(item), drawFrom(player, *box)))
        return player.send("use_box_resp", {{"ret", "-1"}});
    // The stock is read again after opening: of 3 boxes, the game is told 2.
    player.send("use_box_resp",
                {{"ret", "1"}, {"bid", request["box_id"]}, {"num", std::to_string(inStock(player, item))}});
}

// It is as generous as the last box of the stages before the red ones.
void openChristmasBox(Player& player, const Value&) {
    constexpr int like_box = 10;
    // The draw comes before the check that there is a box; without one, open returns false and
    // this request gets no answer of its own. The row of that stage box must exist.
    open(player, Count::christmas_boxes, drawFrom(player, *Box::get(keyOfStageBox(like_box))));
}

const Feature boxes({
    .name = "boxes",
    .handlers = {{"use_box", openStageBox}, {"use_christmas_giftbox", openChristmasBox}},
});

}  // namespace
}  // namespace server
