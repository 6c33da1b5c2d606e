// The window of offers: what is in it for whom, and what has been bought. Everything there costs gems.
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "data/items.h"
#include "data/offers.h"
#include "data/perks.h"
#include "data/prices.h"
#include "data/staff.h"
#include "server/boosts.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/gift_cards.h"
#include "server/hospital.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

using Row = OfferRow;

// It can be had once in each period. The days count from 1970, so that everybody has the same.
std::int64_t periodOf(const Player& player, const Row& offer) {
    // Division rounds down, so an offer of 7 days has the period 2857 from day 19999 to day 20005,
    // and 2858 from day 20006. An offer without days stays in period 0: once bought, it is bought
    // for good.
    return offer.days ? player.today() / offer.days : 0;
}

// An offer can hold things as well as people. The look into EmployeeRow comes first, so that
// employs is asked about staff alone.
bool bringsSomebodyWhoWorksHere(const Player& player, const Row& offer) {
    return std::ranges::any_of(offer.item,
                               [&](int id) { return EmployeeRow::get(id) && employs(player, id); });
}

bool isUseful(const Player& player, const Row& offer) {
    return held(player, Count::level) >= usefulFrom(offer);
}

// Both the list and the purchase ask here, so that what is shown as waiting is judged by the same
// rule when it is paid for. Crystals have no condition at all, and a card can't be had while
// another one is held.
bool canBeHad(const Player& player, const Row& offer) {
    if (offer.group() == OfferGroup::crystals) return true;
    if (offer.group() == OfferGroup::cards)
        return held(player, Count::level) >= gift_cards_from_level && cardOf(player).card == GiftCard::none;
    // The database is asked last, only for offers that pass everything else. The period is part of
    // the question, so that a purchase of an earlier period doesn't stand in the way.
    return isUseful(player, offer) && offer.runsOn(player.today()) &&
           !bringsSomebodyWhoWorksHere(player, offer) &&
           !player.database.has("SELECT 1 FROM offer_bought WHERE player = ? AND offer = ? AND period = ?",
                                player.id, offer.id, periodOf(player, offer));
}

// The first limited offer in the table speaks for the whole group: when its period changes, the
// group counts as new.
std::int64_t changesOfLimited(const Player& player) {
    for (const Row& offer : Row::all()) {
        if (offer.group() == OfferGroup::limited) return periodOf(player, offer);
    }
    return 0;
}

// Of the first group there is nothing once it is bought, of the limited ones only what can still be had. The
// daily ones are marked as bought, but for those that are of no use yet.
Value offersFor(const Player& player) {
    std::vector<Value> first, limited, value, specials;
    for (const Row& offer : Row::all()) {
        const bool waits = canBeHad(player, offer);
        // An offer has one group, so at most one of the branches below moves the entry away.
        Value entry = {{"tp", offer.number()}, {"state", waits ? 1 : 0}};
        if (offer.group() == OfferGroup::first && waits) first.push_back(std::move(entry));
        if (offer.group() == OfferGroup::limited && waits) {
            // Seconds until the next period begins. With 7 days and period 2857 that is the start
            // of day 20006. A limited offer needs days, for with 0 the result would be negative.
            entry.set("sec", (periodOf(player, offer) + 1) * offer.days * seconds_a_day - player.now);
            limited.push_back(std::move(entry));
        }
        if (offer.group() == OfferGroup::value) value.push_back(std::move(entry));
        if (offer.group() == OfferGroup::specials && isUseful(player, offer))
            specials.push_back(std::move(entry));
    }
    return {{0, Value::list(std::move(first))},
            {1, Value::list(std::move(limited))},
            {2, {{"item", Value::list(std::move(value))}}},
            {3, Value::list(std::move(specials))}};
}

void answer(const Player& player, std::string_view action) {
    // Empty for whoever has never opened the window. An empty optional differs from every number,
    // also from 0, so the group is then shown as new.
    const auto seen =
        player.database.first<std::int64_t>("SELECT period FROM offers_seen WHERE player = ?", player.id);
    const HeldCard card = cardOf(player);
    Value message = {{"rt", offersFor(player)},
                     {"new_lst", {{1, seen != changesOfLimited(player)}}},
                     {"t", std::to_string(static_cast<int>(card.card))},
                     {"ep", std::to_string(card.days)},
                     {"cn", std::to_string(card.seconds_to_gift)}};
    if (!action.empty()) message.set("action", action);
    player.send("get_package_resp", message);
}

bool buy(const Player& player, const Value& request) {
    const auto group = numberIn(request["group"], 0, 6), number = numberIn(request["tp"], 1, 99);
    // The id is made of both numbers: group 2 and number 5 give 205. A missing or unfit number
    // leaves no offer, and the purchase is refused.
    const auto* const offer = group && number ? Row::get(*group * 100 + *number) : nullptr;
    if (!offer || !canBeHad(player, *offer)) return refuse(player, Why::offer_is_over);
    const auto price = priceIn(gem_item, offer->price, rate(player, perk::offer_price)).gems;
    // Price and goods go into one exchange, and nothing is marked as bought unless it succeeds.
    std::vector<Change> changes = {{Count::gems, -price}, {Count::payments, 1}};
    for (const auto& [id, count] : goodsIn(*offer, static_cast<int>(held(player, Count::level))))
        changes.push_back({item(id), count});
    if (!exchange(player, changes, Reason::none)) return false;
    if (offer->group() == OfferGroup::cards) {
        hold(player, static_cast<GiftCard>(offer->number()));
    } else if (offer->group() != OfferGroup::crystals) {
        // The key is player and offer without the period, so a purchase in a new period replaces
        // the row of the old one.
        player.database.run("INSERT OR REPLACE INTO offer_bought VALUES (?, ?, ?)", player.id, offer->id,
                            periodOf(player, *offer));
    }
    return true;
}

void hear(Player& player, const Value& request) {
    constexpr int look = 1, purchase = 2;
    const int action = request["action"].whole();
    if (action == look) return answer(player, "1");
    // The purchase is over before the answer is put together, so the list in it shows the offer as
    // it stands afterwards.
    if (action == purchase) return answer(player, buy(player, request) ? "2" : "-2");
    // The answer has to go out before the period is noted as seen. The other way round, the
    // limited group would never be shown as new.
    answer(player, "");
    player.database.run("INSERT OR REPLACE INTO offers_seen VALUES (?, ?)", player.id,
                        changesOfLimited(player));
}

const Feature offers({
    // Its tables are kept under this name.
    .name = "sales",
    .tables = {"CREATE TABLE offer_bought (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " offer INTEGER NOT NULL, period INTEGER NOT NULL, PRIMARY KEY (player, offer)) WITHOUT ROWID;"
               "CREATE TABLE offers_seen (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " period INTEGER NOT NULL)"},
    .handlers = {{"get_package", hear}},
});

}  // namespace
}  // namespace server
