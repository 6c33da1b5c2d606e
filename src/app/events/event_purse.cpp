/*
 * Keeps what the player has collected for the seasonal events and settles the trades in their
 * shops. A trade begins in take, which sends the request of the good's season; the server's answer
 * comes to that season's handler, which leads to answered or tellRefusal. Balances have two
 * sources: held_ is filled from server messages, while mooncakes, party score and the bought
 * revive cards are read from HospitalInfo at the moment of asking. A handler that learns of a new
 * balance emits changed, after which has, bought and offer give the new state.
 */
#include "app/events/event_purse.h"

#include <algorithm>
#include <string>

#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/placing/warehouse.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int in_storage = 609496, in_garage = 679601;

// One member of that kind is enough; who it is doesn't matter.
bool worksHere(int kind) {
    return std::ranges::any_of(StaffRoster::getInstance().getMembers(),
                               [kind](const auto& member) { return member.second.kind->id == kind; });
}

// The warehouse judges a device by which one it is, while anything else needs just some space
// left.
bool hasRoom(const EventGood& good) {
    const auto& storage = Warehouse::getInstance();
    return good.kind == GoodsKind::device ? storage.hasSpaceForDevice(good.thing)
                                          : storage.getRemainingSpace() > 0;
}

// Staff come into the player's hand, which says enough.
void present(const EventGood& good) {
    // The order counts: a good that needs room gets the storage notice even if it is an item, and
    // only what is left over reaches the reward animation.
    if (good.needsRoom()) return toast(in_storage);
    if (good.kind == GoodsKind::vehicle) return toast(in_garage);
    if (good.kind == GoodsKind::item)
        RewardAnimate::getInstance().showReward(good.thing,
                                                numberIn(good, HospitalInfo::getInstance().getLevel()));
}

// Called once success is ruled out, so agreed here means that the server gave no reason known to
// us. A result of 0, for instance, becomes agreed, and tellRefusal answers that with the general
// notice.
EventTrade::Outcome outcomeOf(int result) {
    constexpr int sold_out = -2, over = -3;
    return result == sold_out ? EventTrade::Outcome::sold_out
           : result == over   ? EventTrade::Outcome::over
                              : EventTrade::Outcome::agreed;
}

}  // namespace

void EventPurse::begin() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"summer_buy_item_resp", &EventPurse::onSummerBuyItem},
                {"get_egg_resp", &EventPurse::onEgg},
                {"update_egg_resp", &EventPurse::onUpdateEgg},
                {"buy_egg_resp", &EventPurse::onBuyEgg},
                {"zqactive_data_updte_resp", &EventPurse::onMidAutumnDataUpdate},
                {"zqbuy_item_resp", &EventPurse::onMidAutumnBuyItem},
                {"update_party_score_resp", &EventPurse::onUpdatePartyScore},
                {"buy_party_item_resp", &EventPurse::onBuyPartyItem},
                {"get_meterials_resp", &EventPurse::onMaterials},
                {"exchange_rewards_resp", &EventPurse::onExchangeRewards}}));
    // has and bought read these three from the hospital's record and keep no copy, so a change of
    // the record has to be passed on as changed for listeners to notice it.
    for (const HospitalKey count :
         {HospitalKey::moon_cakes, HospitalKey::party_score, HospitalKey::revive_cards_bought}) {
        listening_.push_back(
            HospitalInfo::getInstance().listen(count, [this](std::int64_t, int) { changed(); }));
    }
    // Cured patients leave a sock now and then.
    listening_.push_back(OnShow::getInstance().asks.listen(
        [](hospital::Conditions& now) { now.festival = Seasons::getInstance().runs(Season::christmas); }));
    // Remembered for onUpdatePartyScore, whose message doesn't say who was cured. If several are
    // cured in one batch, the last of them stays.
    listening_.push_back(OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            const auto* const step = std::get_if<hospital::StepDone>(&one);
            if (step && step->cured) last_cured_ = step->who;
        }
    }));
    // Each day more guests of the festival may come.
    listening_.push_back(HospitalTime::getInstance().day_began.listen(
        [] { ServerLink::getInstance().send("zqactive_data"); }));
    // Until the answers are in, held_ has no entry for these seasons and has returns a default
    // Collected.
    for (const char* const question : {"get_egg", "zqactive_data"}) ServerLink::getInstance().send(question);
    ServerLink::getInstance().send("get_meterials", {{"id", std::to_string(christmas_sock)}});
}

// --- What there is

Collected EventPurse::has(Season season) const {
    // A season with a single currency uses the first place only; Easter has one place for each egg
    // colour.
    if (season == Season::mid_autumn) return {HospitalInfo::getInstance().held(HospitalKey::moon_cakes)};
    if (season == Season::party) return {HospitalInfo::getInstance().held(HospitalKey::party_score)};
    const auto found = held_.find(season);
    return found == held_.end() ? Collected{} : found->second;
}

// Takes the new total, not a gain: 300 followed by 500 leaves 500.
void EventPurse::setSummerPoints(std::int64_t points) {
    held_[Season::summer] = {points};
    changed();
}

// At Easter the good's number isn't looked at, since the record holds one count for the whole
// shop.
std::int64_t EventPurse::bought(const EventGood& good) const {
    if (good.season == Season::easter)
        return HospitalInfo::getInstance().held(HospitalKey::revive_cards_bought);
    // cake_goods_ is keyed by the good's number alone. Without the check of the season, good 3 of
    // another shop would be given the count of mooncake good 3.
    const auto found = cake_goods_.find(good.number);
    return good.season != Season::mid_autumn || found == cake_goods_.end() ? 0 : found->second;
}

// --- Trading

EventTrade EventPurse::offer(const EventGood& good) const {
    // Only gathers the facts and leaves the verdict to trade; nothing is sent. The staff roster is
    // searched for staff only, and a good that needs no room counts as having it, so a full
    // warehouse can't block it.
    return trade(good, {.phase = Seasons::getInstance().phase(good.season),
                        .has = has(good.season),
                        .bought = bought(good),
                        .works_here = good.kind == GoodsKind::staff && worksHere(good.thing),
                        .has_room = !good.needsRoom() || hasRoom(good)});
}

// Nothing is deducted here: balances move only when the server's messages arrive. Each request has
// its own name for the good's number, and answered finds the good again by the number that comes
// back.
void EventPurse::take(const EventGood& good) {
    switch (good.season) {
        case Season::summer:
            return sendOnce("summer_buy_item", {{"item", good.number}});
        case Season::easter:
            return sendOnce("buy_egg", {{"egg_type", good.number}});
        case Season::mid_autumn:
            return sendOnce("zqbuy_item", {{"item", good.number}});
        case Season::party:
            return sendOnce("buy_party_item", {{"item", good.number}});
        case Season::christmas:
            // The exchange also names what is given away, the sock, and takes both ids as text,
            // unlike the other shops.
            return sendOnce("exchange_rewards",
                            {{"ori", std::to_string(christmas_sock)}, {"id", std::to_string(good.number)}});
        // No trade is sent for red packets; they are opened through their GiftPile.
        case Season::red_packets:
            return;
    }
}

// Common end of every trade. It expects 1 for success, so a handler whose message counts
// differently has to translate first, as onExchangeRewards does.
void EventPurse::answered(Season season, const Value& number, int result) {
    const auto goods = goodsOf(season);
    const EventGood* const good = findGood(goods, number.whole());
    // A number that isn't among the season's goods leaves nothing to present, even if the result
    // was a success.
    if (!good) return toast(did_not_work);
    if (result != 1) return tellRefusal(*good, outcomeOf(result));
    present(*good);
    taken(*good);
}

// Only the sold-out notice needs the good, for its limit. Outcomes without a notice of their own,
// agreed among them, end in the general one.
void tellRefusal(const EventGood& good, EventTrade::Outcome why) {
    using enum EventTrade::Outcome;
    constexpr int event_over = 611431, only_so_many = 632530, hired = 679602, storage_full = 609497;
    if (why == over) return toast(event_over);
    if (why == sold_out) return toast(fillText(only_so_many, good.most));
    if (why == works_here) return toast(hired);
    toast(why == no_room ? storage_full : did_not_work);
}

// --- What the server says

void EventPurse::onSummerBuyItem(const Value& answer) {
    // The score comes first, so that it is right after a refusal too, and listeners of taken
    // already see the new balance.
    setSummerPoints(answer["my_score"].integer());
    answered(Season::summer, answer["item"], answer["ret"].whole());
}

void EventPurse::onEgg(const Value& answer) {
    const Value list = unserialize(answer["rs"]);
    Collected& eggs = held_[Season::easter];
    // The list is flat and counts from 1: colours at odd places, their numbers right behind. So 1,
    // 4, 2, 7 means four eggs of the first colour and seven of the second. A colour without its
    // number at the end is skipped, as place must stay below the size.
    for (int place = 1; place < static_cast<int>(list.size()); place += 2) {
        // A colour of 0 becomes -1 and, unsigned, a huge number, so the single comparison below
        // turns away both too small and too large colours.
        const auto colour = static_cast<std::size_t>(list[place].whole() - 1);
        if (colour < eggs.size()) eggs[colour] = list[place + 1].integer();
    }
    changed();
}

// Carries the new number of one colour, which replaces the old one; the other colours stay as they
// are.
void EventPurse::onUpdateEgg(const Value& message) {
    const auto colour = static_cast<std::size_t>(message["egg_type"].whole() - 1);
    Collected& eggs = held_[Season::easter];
    if (colour < eggs.size()) eggs[colour] = message["egg_num"].integer();
    changed();
}

void EventPurse::onBuyEgg(const Value& answer) {
    answered(Season::easter, answer["egg_type"], answer["ret"].whole());
}

void EventPurse::onMidAutumnDataUpdate(const Value& message) {
    // The message may bring either part alone, and a missing part leaves what was known before.
    if (message["today_num"].exists()) festival_patients_ = message["today_num"].whole();
    if (message["item_lst"].exists()) {
        // The list replaces the earlier one: a good that is no longer in it counts as bought 0
        // times.
        cake_goods_.clear();
        for (const auto& [good, times] : unserialize(message["item_lst"]))
            cake_goods_[good.whole()] = times.integer();
    }
    changed();
}

void EventPurse::onMidAutumnBuyItem(const Value& answer) {
    answered(Season::mid_autumn, answer["item"], answer["ret"].whole());
}

// The record has it already. What a cure was worth rises from whoever was cured last.
void EventPurse::onUpdatePartyScore(const Value& message) {
    // Without the own hospital on show there is nobody for the points to rise from, but listeners
    // still hear of the change.
    if (auto* const hospital = OnShow::getInstance().own())
        hospital->tell(
            hospital::Effect{last_cured_, hospital::Shown::gains_party_points, message["add_score"].whole()});
    changed();
}

void EventPurse::onBuyPartyItem(const Value& answer) {
    answered(Season::party, answer["item"], answer["ret"].whole());
}

void EventPurse::onMaterials(const Value& message) {
    // Replaces the number of socks and never lets it fall below zero: -1 is kept as 0.
    held_[Season::christmas] = {std::max<std::int64_t>(0, message["n"].integer())};
    changed();
}

void EventPurse::onExchangeRewards(const Value& answer) {
    // Wrapped as a message, the remaining socks take the same way as any other update, with the
    // same lower bound and signal. This happens before the result is looked at, so a refusal
    // corrects the number too.
    if (answer["num"].exists()) onMaterials({{"n", answer["num"]}});
    const int result = answer["rst"].whole();
    // Here 0 is success, whereas answered expects 1.
    if (result == 0) return answered(Season::christmas, answer["id"], 1);
    tellRefusal({}, outcomeOf(result));
}
