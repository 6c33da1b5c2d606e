/*
 * Turns an offer into the list of goods it holds, and judges such goods: from which level they are
 * of use, and what they would cost in gems elsewhere. costElsewhere takes the kind of list that
 * goodsIn returns.
 */
#include "data/offers.h"

#include <algorithm>
#include <limits>

#include "data/growth_prices.h"
#include "data/items.h"
#include "data/prices.h"
#include "data/rooms.h"

Table<OfferRow> OfferRow::table = {
    "offer",
    {
        {"name", &Row::name, text_id},
        {"price", &Row::price},
        {"days", &Row::days},
        {"item1", &Row::item, item_id},
        {"num1", &Row::num},
    },
};

Table<ValuePackRow> ValuePackRow::table = {
    "package",
    {
        {"exp1", &Row::exp},
        {"money1", &Row::money},
    },
};

std::vector<OfferedGood> goodsIn(const OfferRow& offer, int hospital_level) {
    constexpr int first_pack = 4;
    std::vector<OfferedGood> goods;
    if (offer.group() == OfferGroup::value) {
        const auto* const level = ValuePackRow::get(8000 + hospital_level);
        // Value packs are numbered from 4: offer 204 is number 4 and reads index 0, offer 206
        // reads index 2. A lower number would give an index outside the arrays.
        const auto pack = static_cast<std::size_t>(offer.number() - first_pack);
        if (level) goods = {{money_item, level->money[pack]}, {experience_item, level->exp[pack]}};
    }
    // The first 0 ends the list, so an item behind a gap is not seen.
    for (std::size_t i = 0; i < offer.item.size() && offer.item[i]; ++i)
        goods.push_back({offer.item[i], offer.num[i]});
    return goods;
}

int usefulFrom(const OfferRow& offer) {
    if (std::ranges::none_of(offer.item, isLandCard)) return 1;
    int first = std::numeric_limits<int>::max();
    for (const LandRow& land : LandRow::all()) {
        // Only lands that take cards count. If there are none, the largest int remains, which no
        // hospital level reaches.
        if (land.num.front()) first = std::min(first, land.unlock_level);
    }
    return first;
}

long long costElsewhere(const std::vector<OfferedGood>& goods) {
    long long all = 0;
    for (const auto& [item, number] : goods) {
        const auto* const booster = RuneRow::get(item);
        const long long cost = booster                ? 1LL * booster->need_gem * number
                               : item == crystal_item ? gemsForCrystals(number)
                                                      : gemsForCards(item, number).value_or(0);
        // One good without a price makes the whole answer 0, so that a partial sum never passes
        // for the full cost.
        if (!cost) return 0;
        all += cost;
    }
    return all;
}

const std::vector<OfferedGood>& dailyGift() {
    // Built at the first call and kept, so the returned reference stays valid.
    static const std::vector<OfferedGood> gift = {
        {blue_card, 2}, {yellow_card, 2}, {purple_card, 2}, {gem_item, 10}};
    return gift;
}
