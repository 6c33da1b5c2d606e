/*
 * Takes a film from loading to its reward, and trades in the shop for what films pay. hear() turns
 * the bridge's events into status_. When a film has counted, the server is asked to prepare the
 * reward; its consent puts the film into waiting_, and the payout follows when toGainReward() asks
 * for it. A timer loads a new film when there is none. initAdToSundry() must run before the rest,
 * since it sets the bridge that loading and showing call.
 */
#include "app/films/ad_to_sundry.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/dataModel/hospital_info.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/hospital_time.h"
#include "app/net_sock.h"
#include "app/placing/warehouse.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/staff.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sound.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/protoagent.h"

namespace {

constexpr int tick = 5, rest_between_films = 60;

// A refusal leaves one of the two out.
std::optional<Film> filmIn(const Value& answer) {
    // The number is checked before the cast, so one that is no film can't open an entry in the
    // counts.
    const int film = answer["pos"].whole();
    const bool is_film = film == static_cast<int>(Film::tickets) || film == static_cast<int>(Film::gems);
    return is_film && isDone(answer["ret"]) ? std::optional(Film{film}) : std::nullopt;
}

}  // namespace

void adToSundry::initAdToSundry(AdBridge& bridge) {
    bridge_ = &bridge;
    listening_ = protoagent::getInstance().listen(
        *this, {{"resp_ad_prepare_reward", &adToSundry::resp_ad_prepare_reward},
                {"resp_ad_gain_reward", &adToSundry::resp_ad_gain_reward},
                {"resp_ad_sundry_info", &adToSundry::resp_ad_sundry_info},
                {"resp_ad_to_sundry", &adToSundry::resp_ad_to_sundry}});
    interface_ = EventDelegate::registerInterface<interfaces::adToSundry>(*this);
    events_ = bridge.callback.listen([this](AdBridge::Event event) { hear(event); });
    // The listeners are in place before the bridge begins and loads, so an event that comes at
    // once is heard.
    bridge.callFromGameSide(AdBridge::Command::begin);
    toLoadAd();
    ticking_ = engine::scheduler().every(tick, [this] { intervalToLoadAd(); });
    const auto ask = [] { net_sock::getInstance().send("ad_sundry_info"); };
    // The counts are those of a day, so they are asked for again when a new one begins.
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    ask();
}

// --- Films

int adToSundry::counted(Film film) const {
    const auto found = today_.find(film);
    return found == today_.end() ? 0 : found->second;
}

adToSundry::Status adToSundry::getAdStatus() {
    if (!bridge_) return Status::none;
    // The last film of the day still plays to its end, and tomorrow there are more.
    if (hasHadEnough(Film::tickets) && hasHadEnough(Film::gems)) return Status::run_out;
    // A film that was ready may have gone stale, and 0 is the answer that it still is there.
    // Otherwise the status falls back to none, from where the timer loads another. So this reading
    // can change the state.
    if (status_ == Status::ready && bridge_->callFromGameSide(AdBridge::Command::is_ready) != 0)
        status_ = Status::none;
    return status_;
}

bool adToSundry::offers(Film film) {
    return getAdStatus() == Status::ready && !hasHadEnough(film) && !rewardWaits(film);
}

void adToSundry::toLoadAd() {
    const auto answer = bridge_->callFromGameSide(AdBridge::Command::load);
    // 1 means that a film is there already; after 0 or 2 the ready event is awaited; anything else
    // leaves none, and the timer tries again.
    status_ = answer == 1 ? Status::ready : answer == 0 || answer == 2 ? Status::loading : Status::none;
    changed();
}

void adToSundry::intervalToLoadAd() {
    const Status status = getAdStatus();
    if (status == Status::run_out) return;
    // Checked before the tick is added: after a film closes, ticks see 0, 5, 10 and so on, and the
    // thirteenth sees 60 and loads. The count isn't reset by loading, so a load that fails is
    // repeated at the next tick.
    if (seconds_since_last_ >= rest_between_films && status == Status::none) toLoadAd();
    seconds_since_last_ += tick;
}

void adToSundry::toShowAd(Film film) {
    if (!offers(film)) return changed();
    // It may answer before the call returns.
    playing_ = film;
    // 0 means that the film is on. With another answer the music plays on and nothing is reported.
    if (bridge_->callFromGameSide(AdBridge::Command::show, static_cast<int>(film)) != 0) return;
    status_ = Status::playing;
    engine::sound().pauseMusic();
    net_sock::getInstance().report("get_ad");
    changed();
}

void adToSundry::over() {
    bridge_->callFromGameSide(AdBridge::Command::release);
    // Music resumes only if the film was playing. The status is replaced in the same step, so a
    // released event after closed doesn't resume it a second time.
    if (std::exchange(status_, Status::none) == Status::playing) engine::sound().resumeMusic();
}

void adToSundry::hear(AdBridge::Event event) {
    switch (event) {
        case AdBridge::Event::ready:
            status_ = Status::ready;
            break;
        case AdBridge::Event::effective:
            // The event doesn't say which film it was; playing_ has kept that since the showing.
            return net_sock::getInstance().send("ad_prepare_reward", {{"pos", static_cast<int>(playing_)}});
        case AdBridge::Event::closed:
            over();
            seconds_since_last_ = 0;
            break;
        case AdBridge::Event::failed:
            over();
            // A failed film gets no rest, unlike a closed one. Loading signals the change itself,
            // hence the return.
            return toLoadAd();
        case AdBridge::Event::released:
            over();
            break;
        default:
            return;
    }
    changed();
}

void adToSundry::resp_ad_prepare_reward(const Value& answer) {
    const auto film = filmIn(answer);
    if (!film) return toast(did_not_work);
    waiting_.insert(*film);
    // Counted on the server's consent and not at the film's end, so a refused reward uses up none
    // of the day's films.
    ++today_[*film];
    changed();
}

void adToSundry::toGainReward(Film film) const {
    if (rewardWaits(film)) sendOnce("ad_gain_reward", {{"pos", static_cast<int>(film)}});
}

void adToSundry::resp_ad_gain_reward(const Value& answer) {
    // After a refusal the film stays in waiting_, and its reward can be asked for again.
    const auto film = filmIn(answer);
    if (!film) return toast(did_not_work);
    waiting_.erase(*film);
    RewardAnimate::getInstance().play_reward_ani(paidBy(*film), 1);
    changed();
}

void adToSundry::resp_ad_sundry_info(const Value& answer) {
    // The server's numbers replace those counted here. waiting_ is left alone, so a reward not yet
    // taken outlasts the change of day.
    today_ = {{Film::tickets, answer["possundry"].whole()}, {Film::gems, answer["posdiamond"].whole()}};
    taken_today_.clear();
    const Value taken = unserialize(answer["daily_lst"]);
    for (const auto& [good, number] : taken) taken_today_[good.whole()] = number.whole();
    changed();
}

// --- The shop

adToSundry::Trade adToSundry::canExchange(const vexa_table_adsshop& good) {
    const auto& hospital = HospitalInfo::getInstance();
    // An item found in the employee table is a person, for whom neither a limit nor room is
    // checked, only whether they work here already.
    if (vexa_table_employee::get_data(good.itemid)) {
        const auto& staff = ModelPlayerMemberInfo::getInstance().getMembers();
        const bool works_here = std::ranges::any_of(
            staff, [&](const auto& member) { return member.second.kind->id == good.itemid; });
        return works_here ? Trade::works_here : Trade::agreed;
    }
    const int has = good.itemid == spin_ticket    ? hospital.getcjj()
                    : good.itemid == stage_ticket ? hospital.getTZJ()
                                                  : 0;
    // A maxall of 0 sets no limit. With 10, a player who has 10 is refused and one with 9 isn't,
    // even if the trade brings several.
    if (good.maxall && has >= good.maxall) return Trade::too_many;
    const bool has_room = !isDevice(good) || warehouse::getInstance().hasSpaceForDevice(good.itemid);
    return has_room ? Trade::agreed : Trade::no_room;
}

int adToSundry::leftToday(const vexa_table_adsshop& good) const {
    const auto taken = taken_today_.find(good.id);
    // If the day's number is 3 and 5 were taken, 0 are left and not -2.
    return std::max(0, good.daily_num - (taken == taken_today_.end() ? 0 : taken->second));
}

void adToSundry::toExchange(const vexa_table_adsshop& good) const {
    sendOnce("ad_to_sundry", {{"id", good.id}});
}

void adToSundry::resp_ad_to_sundry(const Value& answer) {
    constexpr int no_more_today = 632410;
    const auto* const good = vexa_table_adsshop::get_data(answer["id"].whole());
    if (answer["ret"].text() == "6") return toast(no_more_today);
    if (answer["ret"].text() != "0" || !good) return toast(did_not_work);
    // The answer holds the day's total, so it replaces the old count. It's stored before both
    // signals, so that leftToday() is right for their listeners.
    taken_today_[good->id] = answer["daily_num"].whole();
    exchanged(*good);
    changed();
}
