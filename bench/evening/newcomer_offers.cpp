// What the measured player takes beside the hospital's own work: presents, prizes, finds and films, and what
// the gems that come of all that buy.
#include <algorithm>
#include <array>
#include <tuple>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/daily/daily_login.h"
#include "app/daily/lucky_wheel.h"
#include "app/events/event_purse.h"
#include "app/events/gift_pile.h"
#include "app/events/season_pass.h"
#include "app/events/seasons.h"
#include "app/facilities/safes.h"
#include "app/films/film_rewards.h"
#include "app/hospital_info.h"
#include "app/mail/letters.h"
#include "app/mail/system_gifts.h"
#include "app/offers/sales.h"
#include "app/progress/offline_rewards.h"
#include "app/progress/ranking.h"
#include "app/rooms/builders.h"
#include "app/server_link.h"
#include "app/things/belongings.h"
#include "app/visits/visit_mgr.h"
#include "data/items.h"
#include "data/new_functions.h"
#include "data/quests.h"
#include "data/season_pass.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "evening/newcomer.h"

bool Newcomer::takeOffers() {
    auto& wheel = LuckyWheel::getInstance();
    const bool can_spin = HospitalInfo::getInstance().getLevel() >= levelOf(NewFunction::lucky_wheel) &&
                          wheel.prize(1) && !wheel.isBusy() && takesPartIn(QuestGoal::spin_wheel);
    const bool has_ticket = HospitalInfo::getInstance().getSpinTickets() > 0;
    if (can_spin && (wheel.isFree() || has_ticket)) {
        wheel.spin(!wheel.isFree());
        return true;
    }
    if (!habits_.takes_offers) {
        // Nobody works there at night.
        if (!std::exchange(took_absence_, true))
            ServerLink::getInstance().send("offline_mode", {{"mode", "0"}});
        return false;
    }
    return takePresents() || takePassLevels() || openGifts() || watchFilm() || tradeFinds() || useBooster() ||
           spendGems() || visitTown();
}

// The earnings of the night, the calendar's present and whatever has come by mail.
bool Newcomer::takePresents() {
    auto& absence = OfflineRewards::getInstance();
    if (!took_absence_ && absence.earnings().came) {
        took_absence_ = true;
        absence.take();
        return true;
    }
    auto& calendar = DailyLogin::getInstance();
    if (const int day = calendar.waiting()) {
        calendar.take(day);
        return true;
    }
    auto& gifts = SystemGifts::getInstance();
    if (!gifts.gifts().empty()) {
        gifts.take(gifts.gifts().front());
        return true;
    }
    auto& mail = Letters::getInstance();
    const auto letter = std::ranges::find_if(mail.letters(), [](const auto& one) { return one.item != 0; });
    if (letter == mail.letters().end()) return false;
    mail.take(*letter);
    return true;
}

bool Newcomer::takePassLevels() {
    if (HospitalInfo::getInstance().getLevel() < season_pass::from_level) return false;
    auto& pass = SeasonPass::getInstance();
    const auto& quests = pass.quests();
    const auto finished = std::ranges::find_if(quests, &PassQuest::is_finished);
    if (finished != quests.end()) {
        pass.collect(static_cast<std::size_t>(finished - quests.begin()));
        ++diary_.pass_quests;
        return true;
    }
    if (!pass.claimable()) return false;
    pass.claimAll(0);
    return true;
}

// What cured patients have left, and the boxes of the challenges.
bool Newcomer::openGifts() {
    if (!TraitBoxes::getInstance().waiting().empty()) {
        TraitBoxes::getInstance().open();
        ++diary_.boxes;
        return true;
    }
    if (!RedPackets::getInstance().waiting().empty()) {
        RedPackets::getInstance().open();
        return true;
    }
    auto& bag = Belongings::getInstance();
    for (const BagItem& item : bag.inBag(Belongings::List::goods)) {
        if (item.type != PackType::box && item.type != PackType::christmas_box) continue;
        bag.open(item);
        return true;
    }
    return false;
}

// One every few minutes, as long as they pay.
bool Newcomer::watchFilm() {
    constexpr double rests = 180;
    auto& films = FilmRewards::getInstance();
    for (const Film film : {Film::gems, Film::tickets}) {
        if (!films.rewardWaits(film)) continue;
        films.toGainReward(film);
        return true;
    }
    const double now = engine::clock().now();
    const Film film = films.offers(Film::gems) ? Film::gems : Film::tickets;
    if (now < next_film_ || !films.offers(film)) return false;
    films.toShowAd(film);
    next_film_ = now + rests;
    busy_until_ = now + film_seconds + 1;
    return true;
}

// Somebody who comes to work here before what stands in the hospital, and that before the rest: one of each,
// the dearest first. The player saves for it as long as the event brings more.
bool Newcomer::tradeFinds() {
    auto& purse = EventPurse::getInstance();
    const auto wish = [this](const EventGood& good) {
        const GoodsKind kind = good.needsRoom() ? GoodsKind::device : good.kind;
        return std::tuple(diary_.finds[{good.season, kind}], kind == GoodsKind::staff ? 0 : 1,
                          kind == GoodsKind::item ? 1 : 0, -good.price);
    };
    for (const Season season : all_seasons) {
        auto goods = goodsOf(season);
        std::ranges::sort(goods, {}, wish);
        for (const EventGood& good : goods) {
            const auto outcome = purse.offer(good).outcome;
            if (outcome == EventTrade::Outcome::short_of_it && Seasons::getInstance().runs(season)) break;
            if (outcome != EventTrade::Outcome::agreed) continue;
            ++diary_.finds[{season, good.needsRoom() ? GoodsKind::device : good.kind}];
            purse.take(good);
            return true;
        }
    }
    return false;
}

// Once an evening to those who lead the town: each donation box has a share for visitors.
bool Newcomer::visitTown() {
    constexpr std::array others = {Busy::editor, Busy::stage, Busy::emergency, Busy::tournament,
                                   Busy::summer};
    constexpr std::size_t boxes_a_day = 10;
    if (!habits_.goes_out || tour_ || isLate() || std::ranges::any_of(others, goesOn)) return false;
    const auto& leaders = Rankings::getInstance().places(Rankings::score);
    if (leaders.empty()) {
        asked_for_leaders_ = asked_for_leaders_ || reportForRanking();
        return false;
    }
    tour_.emplace();
    for (const Rankings::Place& one : leaders) {
        if (!one.own && tour_->size() < boxes_a_day) tour_->push_back(one.player_id);
    }
    return !tour_->empty() && goOn();
}

// To the next one, and home after the last.
bool Newcomer::goOn() {
    auto& way = VisitMgr::getInstance();
    took_share_ = false;
    if (tour_->empty()) {
        way.goBackCity();
    } else {
        way.visitOtherPlayer(tour_->back(), {});
        tour_->pop_back();
    }
    return true;
}

// In another hospital, or on the way.
bool Newcomer::isOut() {
    if (!habits_.goes_out) return false;
    if (VisitMgr::getInstance().isOnTheWay()) return true;
    if (app().isMyCity) return false;
    if (std::exchange(took_share_, true)) return goOn();
    Safes::getInstance().requestToCollectCoins();
    busy_until_ = engine::clock().now() + 4;
    return true;
}

// Once there are builders enough: the largest value pack brings most for a gem.
bool Newcomer::spendGems() {
    constexpr int builders = 4, largest = 206;
    auto& sales = Sales::getInstance();
    if (Builders::getInstance().getWorkerNum() < builders) return false;
    for (const Sales::Offer& offer : sales.offers()) {
        if (offer.row->id != largest || !offer.waits ||
            sales.price(*offer.row) > HospitalInfo::getInstance().getGems())
            continue;
        sales.buy(*offer.row);
        return true;
    }
    return false;
}
