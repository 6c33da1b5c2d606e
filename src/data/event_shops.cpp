/*
 * Lists the goods of a season and works out what buying one would pay, lack and cost in gems.
 * goodsOf() brings two tables into one form, findGood() looks up a number in that list, and
 * trade() judges the good against the buyer's state at the rates of currencyOf(). Nothing here
 * changes what the buyer has: the result only describes the trade.
 */
#include "data/event_shops.h"

#include <algorithm>
#include <numeric>

#include "data/items.h"
#include "data/shops.h"

Table<EventGoodRow> EventGoodRow::table = {
    "eventshop",
    {
        {"price", &Row::price},
        {"kind", &Row::kind},
        {"thing", &Row::thing},
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"most", &Row::most},
    },
};

namespace {

// Row 203 is good 3 of the season with the value 1, as the ids count seasons from 1.
constexpr int goods_a_season = 100;

}  // namespace

std::vector<EventGood> goodsOf(Season season) {
    std::vector<EventGood> goods;
    if (season == Season::christmas) {
        // These rows keep their whole id as the number, are all items, and have no limit, as most
        // is 0.
        for (const ChristmasGoodRow& row : ChristmasGoodRow::all())
            goods.push_back(
                {season, row.id, row.cost, GoodsKind::item, row.item, nameOfItem(row.item), 0, 0});
        return goods;
    }
    for (const EventGoodRow& row : EventGoodRow::all()) {
        if (row.id / goods_a_season != static_cast<int>(season) + 1) continue;
        goods.push_back({season, row.id % goods_a_season, row.price, static_cast<GoodsKind>(row.kind),
                         row.thing, row.name, row.desc, row.most});
    }
    return goods;
}

// The result points into the caller's vector, so that must outlive it and stay unchanged.
const EventGood* findGood(const std::vector<EventGood>& goods, int number) {
    const auto found = std::ranges::find(goods, number, &EventGood::number);
    return found == goods.end() ? nullptr : &*found;
}

std::int64_t numberIn(const EventGood& good, int hospital_level) {
    constexpr int coins_for_each_level = 20;
    return good.kind == GoodsKind::item && good.thing == money_item ? coins_for_each_level * hospital_level
                                                                    : 1;
}

EventCurrency currencyOf(Season season) {
    switch (season) {
        case Season::summer:
            return {.gems = 1, .for_pieces = 10, .coins = 1};
        case Season::easter:
            return {.kinds = 4, .gems = 3, .coins = 7};
        case Season::mid_autumn:
            return {.coins = 4};
        case Season::party:
            return {.coins = 2};
        case Season::christmas:
            return {.gems = 0, .coins = 20};
        case Season::red_packets:
            break;
    }
    // for_pieces stays 1 here, so trade() can still divide by it.
    return {.gems = 0};
}

EventTrade trade(const EventGood& good, const EventBuyer& buyer) {
    using enum EventTrade::Outcome;
    // The refusals that return early leave paid and missing at zero, so isCovered() is true for
    // them: look at the outcome first.
    if (buyer.phase == SeasonPhase::closed) return {over};
    if (good.most && buyer.bought >= good.most) return {sold_out};
    if (buyer.works_here) return {works_here};
    const EventCurrency currency = currencyOf(good.season);
    EventTrade result;
    for (std::size_t kind = 0; kind < currency.kinds; ++kind) {
        // The price counts for each kind: at a price of 10, someone with 7 of a colour pays 7 and
        // misses 3, and more of another colour doesn't help.
        result.paid[kind] = std::min<std::int64_t>(good.price, buyer.has[kind]);
        result.missing[kind] = good.price - result.paid[kind];
    }
    const auto missing = std::accumulate(result.missing.begin(), result.missing.end(), std::int64_t{0});
    // Rounded up, so a started group costs a full gem: in summer, 11 missing pieces cost 2 gems.
    result.gems = static_cast<int>((missing * currency.gems + currency.for_pieces - 1) / currency.for_pieces);
    // A full warehouse comes before missing pieces, since gems can't make up for it. The amounts
    // are filled in either way.
    if (good.needsRoom() && !buyer.has_room) {
        result.outcome = no_room;
    } else if (missing) {
        result.outcome = short_of_it;
    }
    return result;
}
