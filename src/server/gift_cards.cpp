// A card brings a gift each day, for a week or a month. Everybody gets a first one.
#include "server/gift_cards.h"

#include <string>
#include <vector>

#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

constexpr int week = 7, month = 30;

void tell(Player& player, const Value&) {
    const HeldCard held = cardOf(player);
    player.send("get_monthly_purchase_resp", {{"t", std::to_string(static_cast<int>(held.card))},
                                              {"ep", std::to_string(held.days)},
                                              {"cn", std::to_string(held.seconds_to_gift)}});
}

// A gift waits only if a card is running, today's gift is still there and the request names that
// same card. A `t` other than 1 or 2 gives nothing, which equals no card.
void take(Player& player, const Value& request) {
    const HeldCard held = cardOf(player);
    const bool waits = held.card != GiftCard::none && !held.seconds_to_gift &&
                       numberIn(request["t"], 1, 2) == static_cast<int>(held.card);
    std::vector<Change> gift;
    for (const auto& [id, number] : dailyGift()) gift.push_back({item(id), number});
    const bool taken = (waits || refuse(player, Why::has_changed)) && exchange(player, gift, Reason::granted);
    // The day is written only after the exchange has succeeded, so a failed one leaves the gift
    // waiting.
    if (taken)
        player.database.run("UPDATE gift_card SET taken = ? WHERE player = ?", player.today(), player.id);
    player.send("get_daily_reward_resp", {{"r", taken}});
}

const Feature gift_cards({
    .name = "gift cards",
    .tables = {"CREATE TABLE gift_card (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " card INTEGER NOT NULL, ends INTEGER NOT NULL, taken INTEGER NOT NULL)"},
    .handlers = {{"get_monthly_purchase", tell}, {"get_daily_reward", take}},
});

}  // namespace

// Asking can also write: whoever has reached the level and has no row gets the first card here,
// for a week. A card that has ended keeps its row, so this happens once.
HeldCard cardOf(const Player& player) {
    struct Row {
        int card;
        std::int64_t ends, taken;
    };
    const auto read = [&] {
        return player.database.first<Row>("SELECT card, ends, taken FROM gift_card WHERE player = ?",
                                          player.id);
    };
    auto row = read();
    if (!row && held(player, Count::level) >= gift_cards_from_level) {
        hold(player, GiftCard::week);
        row = read();
    }
    // `ends` is the first day without the card. A week begun on day 100 ends on 107: on day 106
    // there is 1 day left, on day 107 none.
    if (!row || row->ends <= player.today()) return {};
    const auto days = static_cast<int>(row->ends - player.today());
    // On the last day no further gift follows, which -1 says. 0 means that today's is still to be
    // taken.
    const auto to_next_day = days > 1 ? player.secondsToNextDay() : -1;
    return {static_cast<GiftCard>(row->card), days, row->taken >= player.today() ? to_next_day : 0};
}

// A new card replaces the old one, and days left on that aren't added. `taken` starts as
// yesterday, so a gift waits at once; if today, day 100, is already stored, max(100, 99) keeps it.
void hold(const Player& player, GiftCard card) {
    // Whoever has had today's gift finds the first one of the new card tomorrow. Nothing waits from before
    // it.
    player.database.run(
        "INSERT INTO gift_card VALUES (?1, ?2, ?3, ?4)"
        " ON CONFLICT DO UPDATE SET card = ?2, ends = ?3, taken = max(taken, ?4)",
        player.id, static_cast<int>(card), player.today() + (card == GiftCard::month ? month : week),
        player.today() - 1);
}

}  // namespace server
