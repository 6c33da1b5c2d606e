/*
 * Keeps the offers and the player's card as the server tells them, and handles purchases and the
 * daily gift. begin, open and buy all send get_package, and the action in the answer tells
 * onPackage what to do: mark the button, report on a purchase, or open the window. buy leaves
 * wanted_ and goods_ behind for that answer. The card comes both with the offers and by itself,
 * and takeCard reads it in either case.
 */
#include "app/offers/sales.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/prices.h"
#include "data/staff.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int bought = 681015, is_over = 681016;
// Sent as the action and found again in the answer; a purchase that came to nothing has the sign
// turned, -2.
constexpr int look = 1, purchase = 2;

void celebrate(const std::vector<OfferedGood>& goods) {
    for (const auto& [item, number] : goods) RewardAnimate::getInstance().showReward(item, number);
}

bool isSomebody(const OfferedGood& good) {
    return EmployeeRow::get(good.item) != nullptr;
}

// Most who do the same work here have more stars: somebody for a start would be no help any more.
bool isOutgrown(const OfferRow& offer) {
    const auto somebody = std::ranges::find_if(offer.item, [](int item) { return EmployeeRow::get(item); });
    // An offer with nobody in it can't be outgrown.
    if (somebody == offer.item.end()) return false;
    const EmployeeRow& newcomer = *EmployeeRow::get(*somebody);
    int colleagues = 0, better = 0;
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) {
        if (member.kind->tp != newcomer.tp) continue;
        ++colleagues;
        better += member.star > newcomer.star;
    }
    // More than half must be better: of four colleagues two are not enough (4 > 4 fails), three
    // are. Without colleagues 0 > 0 fails too, and the offer stays.
    return 2 * better > colleagues;
}

}  // namespace

void Sales::begin() {
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"get_package_resp", &Sales::onPackage},
                                                     {"get_monthly_purchase_resp", &Sales::onMonthlyPurchase},
                                                     {"get_daily_reward_resp", &Sales::onDailyReward}});
    // Asks with look, so that the answer of a new day marks the button and doesn't open the
    // window.
    const auto ask = [] { ServerLink::getInstance().send("get_package", {{"action", look}}); };
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    ask();
}

void Sales::open(SalesTab tab) {
    tab_ = tab;
    // Sent without an action: the answer then matches neither look nor purchase, and onPackage
    // opens the window. tab_ waits there for takeTab.
    sendOnce("get_package");
}

SalesTab Sales::takeTab() {
    // Goes back to by_itself, so that a page asked for once doesn't decide where the next window
    // begins.
    return std::exchange(tab_, SalesTab::by_itself);
}

long long Sales::price(const OfferRow& offer) const {
    return priceIn(gem_item, offer.price, BonusDays::getInstance().rate(perk::offer_price)).gems;
}

void Sales::buy(const OfferRow& offer) {
    if (!hasGems(price(offer))) return;
    const bool sent = trySendOnce(
        "get_package",
        {{"action", purchase}, {"group", static_cast<int>(offer.group())}, {"tp", offer.number()}});
    // When nothing was sent, wanted_ and goods_ must stay as they are: they may belong to a
    // purchase still on its way.
    if (!sent) return;
    // Points to the row and not into offers_, which onPackage clears before it looks at the price
    // again.
    wanted_ = &offer;
    goods_ = goodsIn(offer, HospitalInfo::getInstance().getLevel());
}

void Sales::onPackage(const Value& message) {
    const Value groups = unserialize(message["rt"]);
    offers_.clear();
    const auto add = [this](OfferGroup group, const Value& entries) {
        for (const auto& [place, entry] : entries) {
            // The group makes the hundreds: tp 4 in a group of value 3 is row 304. An entry
            // without a row is left out.
            const auto* const row = OfferRow::get(static_cast<int>(group) * 100 + entry["tp"].whole());
            // The seconds left become a point in time: 60 at a server time of 1000 ends at 1060. 0
            // stays 0, for no end.
            const std::int64_t seconds = entry["sec"].integer();
            if (row && !(group == OfferGroup::first && isOutgrown(*row)))
                offers_.push_back(
                    {row, entry["state"].whole() != 0, seconds ? app().server_time + seconds : 0});
        }
    };
    // Written as 0. because a plain 0 could also be taken for a null pointer.
    add(OfferGroup::first, groups[0.]);
    add(OfferGroup::limited, groups[1]);
    add(OfferGroup::value, groups[2]["item"]);
    add(OfferGroup::specials, groups[3]);
    has_news_ = unserialize(message["new_lst"])[1].boolean();
    takeCard(message);

    const int action = message["action"].whole();
    if (action == look) {
        if (app().isMyCity && has_news_) marked(true);
    } else if (action == purchase) {
        // Below the offers, beside the way to the pass. Somebody new has a card of their own.
        if (!wanted_ || std::ranges::none_of(goods_, isSomebody))
            ToastTips::getInstance().addItem(getlang(bought),
                                             engine::Point{engine::stage().size().width / 2 - 130, 103});
        // Without wanted_, goods_ may still be those of an earlier purchase.
        if (wanted_) celebrate(goods_);
    } else if (action == -purchase) {
        // The gems may have gone elsewhere meanwhile: a box says how many are missing.
        if (!wanted_ || hasGems(price(*wanted_))) toast(is_over);
    } else {
        openWindow(DialogId::offers);
    }
    // Another answer may come before that to the purchase.
    if (action == purchase || action == -purchase) wanted_ = nullptr;
    // Comes last, so that listeners find the offers, the card and wanted_ all up to date.
    changed();
}

// --- The card

void Sales::takeCard(const Value& message) {
    const auto seconds = message["cn"].integer();
    // Below zero there is no further gift and next_gift is 0; zero seconds give the present server
    // time, so the gift can be taken at once.
    card_ = {static_cast<GiftCard>(message["t"].whole()), message["ep"].whole(),
             seconds < 0 ? 0 : app().server_time + seconds};
}

void Sales::askForCard() const {
    ServerLink::getInstance().send("get_monthly_purchase");
}

void Sales::onMonthlyPurchase(const Value& message) {
    takeCard(message);
    changed();
}

bool Sales::giftWaits() const {
    // next_gift has to be tested by itself: its 0 means no gift, yet as a time it would long be
    // past.
    return card_.card != GiftCard::none && card_.next_gift && app().server_time >= card_.next_gift;
}

void Sales::takeGift() {
    sendOnce("get_daily_reward", {{"t", static_cast<int>(card_.card)}});
}

void Sales::onDailyReward(const Value& answer) {
    if (doneOrTold(answer["r"])) celebrate(dailyGift());
    // Until then, the same gift still seems to wait.
    askForCard();
    // Keeps the player from taking the gift again before the card is up to date.
    coverUntilAnswered();
}
