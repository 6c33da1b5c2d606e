// The shops of the year's events: staff, furniture and boxes for what was collected. Gems make up for what is
// missing.
#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/items.h"
#include "framework/serialize.h"
#include "server/all_or_nothing.h"
#include "server/deeds.h"
#include "server/event_purse.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/seasons.h"
#include "server/staff.h"

namespace server {
namespace {

// What the game hears of a purchase.
enum : int { done = 1, refused = -1, sold_out = -2, over = -3 };

// Revive cards have a counter in the record, which settle() in event_purse.cpp takes back after
// Easter; all other goods are counted in event_taken.
std::int64_t boughtOf(const Player& player, const EventGood& good) {
    return good.thing == revive_card ? held(player, Count::revive_cards_bought) : timesTaken(player, good);
}

// Kinds without a case of their own come as items, staff among them: exchange() gets the same sort
// of Good for a nurse as for a box.
Good goodOf(const EventGood& good) {
    switch (good.kind) {
        case GoodsKind::device:
            return device(good.thing);
        case GoodsKind::vehicle:
            return vehicle(good.thing);
        case GoodsKind::room:
            return {GoodKind::room, good.thing};
        default:
            return item(good.thing);
    }
}

// Payment, goods and the count of what was taken belong together, so commit() comes last. When
// exchange() refuses, the function leaves before anything is counted, and the player keeps what he
// had.
bool handOver(const Player& player, const EventGood& good, const EventTrade& trade) {
    AllOrNothing all(player.world);
    std::vector<Change> changes;
    for (std::size_t kind = 0; kind < trade.paid.size(); ++kind) {
        // Only the kinds that are really paid become a change, each with its own sign: what is
        // paid is negative, what comes is positive.
        if (trade.paid[kind]) changes.push_back({collected(good.season, kind), -trade.paid[kind]});
    }
    if (trade.gems) changes.push_back({Count::gems, -trade.gems});
    // The counter moves within the same exchange, so a card that doesn't come isn't counted.
    // boughtOf() reads it the next time.
    if (good.thing == revive_card) changes.push_back({Count::revive_cards_bought, 1});
    // How many pieces come depends on the good and on the level at the time of buying.
    changes.push_back({goodOf(good), numberIn(good, static_cast<int>(held(player, Count::level)))});
    if (!exchange(player, changes, Reason::none)) return false;
    countTaken(player, good);
    all.commit();
    return true;
}

// Whoever is asked to buy something for the hall may buy it here.
void countAsBought(const Player& player, const EventGood& good) {
    if (good.kind == GoodsKind::device) did(player, Deed::device_bought);
    if (good.kind == GoodsKind::vehicle) did(player, Deed::vehicle_bought);
}

// The way that all five shops share: find the good, let trade() judge, hand over, then tell the
// deeds. The result is one of the codes above, and each shop wraps it in its own answer.
int sell(const Player& player, Season season, const Value& number, std::optional<Deed> deed = {}) {
    using Outcome = EventTrade::Outcome;
    const auto goods = goodsOf(season);
    // Numbers go from 1 to 99. A missing one or, say, 120 becomes 0, and where findGood() has
    // nothing for it, the sale is refused.
    const EventGood* const good = findGood(goods, numberIn(number, 1, 99).value_or(0));
    if (!good) return refused;
    // Whether there is room for it shows when it comes.
    const EventTrade wanted =
        trade(*good, {.phase = phaseOf(player.world, season),
                      .has = collectedBy(player, season),
                      .bought = boughtOf(player, *good),
                      .works_here = good->kind == GoodsKind::staff && employs(player, good->thing)});
    // These two have codes of their own; whatever else goes wrong ends as refused.
    if (wanted.outcome == Outcome::over) return over;
    if (wanted.outcome == Outcome::sold_out) return sold_out;
    // Being short of it is no obstacle as long as trade() has set a price in gems for the rest.
    // Without gems in the trade there is nothing to make up for it.
    const bool can_pay =
        wanted.outcome == Outcome::agreed || (wanted.outcome == Outcome::short_of_it && wanted.gems);
    // handOver() runs only when the trade can be paid, and may still fail, as when there is no
    // room or there are too few gems.
    if (!can_pay || !handOver(player, *good, wanted)) return refused;
    countAsBought(player, *good);
    // Told after the sale has succeeded, so a refused one never counts. Summer passes no deed.
    if (deed) did(player, *deed);
    return done;
}

// --- Summer

void sellForStars(Player& player, const Value& request) {
    // Sold before the answer is put together: my_score then shows what is left after paying.
    const int result = sell(player, Season::summer, request["item"]);
    player.send("summer_buy_item_resp", {{"ret", std::to_string(result)},
                                         {"my_score", std::to_string(collectedBy(player, Season::summer)[0])},
                                         {"item", request["item"].text()}});
}

// --- Easter

void tellEggs(Player& player, const Value&) {
    // One flat list, colour and number by turns: 3 eggs of the first colour and none of the second
    // begin it with 1, 3, 2, 0. Colours without eggs are listed, too.
    std::vector<Value> list;
    int colour = 0;
    for (const auto eggs : collectedBy(player, Season::easter)) {
        list.emplace_back(++colour);
        list.emplace_back(eggs);
    }
    player.send("get_egg_resp", {{"rs", serialize(Value::list(std::move(list)))}});
}

void sellForEggs(Player& player, const Value& request) {
    // Here egg_type is the number of the good in the shop, not a colour as in update_egg_resp.
    const int result = sell(player, Season::easter, request["egg_type"], Deed::easter_good_taken);
    player.send("buy_egg_resp", {{"ret", std::to_string(result)}, {"egg_type", request["egg_type"].text()}});
}

// --- Mid-autumn

void tellCakes(Player& player, const Value&) {
    Value taken = Value::table();
    for (const EventGood& good : goodsOf(Season::mid_autumn)) {
        // Goods never taken in this event are left out.
        if (const auto times = timesTaken(player, good)) taken.set(good.number, times);
    }
    player.send("zqactive_data_updte_resp",
                {{"num", std::to_string(held(player, Count::moon_cakes))},
                 {"today_num", std::to_string(timesToday(player, Deed::festival_patient_cured))},
                 {"item_lst", serialize(taken)}});
}

void sellForCakes(Player& player, const Value& request) {
    const int result = sell(player, Season::mid_autumn, request["item"], Deed::cake_good_taken);
    // The new number of cakes and the goods taken go out first, then the answer to the purchase.
    // After a refusal nothing has changed, and only the answer is sent.
    if (result == done) tellCakes(player, {});
    player.send("zqbuy_item_resp", {{"ret", std::to_string(result)}, {"item", request["item"].text()}});
}

// --- The party

void sellForScore(Player& player, const Value& request) {
    const int result = sell(player, Season::party, request["item"], Deed::party_good_taken);
    player.send("buy_party_item_resp", {{"ret", std::to_string(result)}, {"item", request["item"].text()}});
}

// --- Christmas

std::string socksOf(const Player& player) {
    // Socks lie in the stock as items, so this is what the stock holds now, not what was ever
    // found.
    return std::to_string(collectedBy(player, Season::christmas)[0]);
}

void tellSocks(Player& player, const Value&) {
    const SeasonTimes times = timesOf(player.world, Season::christmas);
    // While the event is closed, -1 stands for the number of socks, and no time is sent with it.
    if (phaseOf(player.world, Season::christmas) == SeasonPhase::closed)
        return player.send("get_meterials_resp", {{"n", "-1"}});
    // In the days of grace the end has passed already: cd stays at 0 then instead of going below.
    player.send(
        "get_meterials_resp",
        {{"n", socksOf(player)}, {"cd", std::to_string(std::max<std::int64_t>(0, times.ends - player.now))}});
}

void sellForSocks(Player& player, const Value& request) {
    const auto goods = goodsOf(Season::christmas);
    // Looked up here as well, since the answer names the good. sell() searches with the same
    // number, so after done this can't be null.
    const EventGood* const good = findGood(goods, numberIn(request["id"], 1, 99).value_or(0));
    const int result = sell(player, Season::christmas, request["id"], Deed::sock_good_taken);
    // This answer has 0 for success, where the others have 1; the refusals keep their codes, such
    // as -2 for sold out.
    Value answer{{"rst", result == done ? "0" : std::to_string(result)}, {"num", socksOf(player)}};
    if (result == done) {
        answer.set("item", std::to_string(good->thing));
        answer.set("id", std::to_string(good->number));
    }
    player.send("exchange_rewards_resp", answer);
}

// It has no tables: what was paid and taken is kept by event_purse and the record.
const Feature event_shop({
    .name = "event_shop",
    .handlers = {{"summer_buy_item", sellForStars},
                 {"get_egg", tellEggs},
                 {"buy_egg", sellForEggs},
                 {"zqactive_data", tellCakes},
                 {"zqbuy_item", sellForCakes},
                 {"buy_party_item", sellForScore},
                 {"get_meterials", tellSocks},
                 {"exchange_rewards", sellForSocks}},
});

}  // namespace
}  // namespace server
