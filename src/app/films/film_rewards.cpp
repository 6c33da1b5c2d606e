/*
 * Runs the films that pay as a small state machine, with the shop beside it. Events from the
 * bridge and the answers to its commands move status_, while the server's answers fill the day's
 * counts and waiting_. These are separate on purpose: a reward can wait while the next film loads,
 * and offers() brings them together to say whether one may start. What is taken or traded is
 * booked when the server agrees, not when it's asked. showOn() comes first and sets the bridge on
 * which loading and playing depend.
 */
#include "app/films/film_rewards.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/placing/warehouse.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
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
#include "net/server_messages.h"

namespace {

// Both in seconds. The rest is counted in whole ticks, so its end can come up to one tick late.
constexpr int tick = 5, rest_between_films = 60;

// A refusal leaves one of the two out.
std::optional<Film> filmIn(const Value& answer) {
    // Both conditions are needed: the consent, and a number that stands for one of the two films.
    const int film = answer["pos"].whole();
    const bool is_film = film == static_cast<int>(Film::tickets) || film == static_cast<int>(Film::gems);
    return is_film && isDone(answer["ret"]) ? std::optional(Film{film}) : std::nullopt;
}

}  // namespace

void FilmRewards::showOn(AdBridge& bridge) {
    bridge_ = &bridge;
    // Handlers and events are bound before anything is sent or loaded, because the bridge may
    // answer within the call.
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"resp_ad_prepare_reward", &FilmRewards::onRewardReady},
                                                     {"resp_ad_gain_reward", &FilmRewards::onReward},
                                                     {"resp_ad_sundry_info", &FilmRewards::onFilmInfo},
                                                     {"resp_ad_to_sundry", &FilmRewards::onTrade}});
    tickets_ =
        HospitalInfo::getInstance().listen(HospitalKey::ad_tickets, [this](std::int64_t, int) { changed(); });
    events_ = bridge.callback.listen([this](AdBridge::Event event) { hear(event); });
    bridge.callFromGameSide(AdBridge::Command::begin);
    toLoadAd();
    ticking_ = engine::scheduler().every(tick, [this] { intervalToLoadAd(); });
    const auto ask = [] { ServerLink::getInstance().send("ad_sundry_info"); };
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    // Besides the question at each new day, one is needed now, or the counts would stay empty
    // until then.
    ask();
}

// --- Films

int FilmRewards::counted(Film film) const {
    const auto found = today_.find(film);
    return found == today_.end() ? 0 : found->second;
}

FilmRewards::Status FilmRewards::getAdStatus() {
    if (!bridge_) return Status::none;
    // The last film of the day still plays to its end, and tomorrow there are more.
    if (hasHadEnough(Film::tickets) && hasHadEnough(Film::gems)) return Status::run_out;
    // Asks the bridge again each time, since a loaded film can expire; an answer other than 0
    // means it has. The timer comes through here too, and so notices the loss by itself.
    if (status_ == Status::ready && bridge_->callFromGameSide(AdBridge::Command::is_ready) != 0)
        status_ = Status::none;
    return status_;
}

bool FilmRewards::offers(Film film) {
    return getAdStatus() == Status::ready && !hasHadEnough(film) && !rewardWaits(film);
}

void FilmRewards::toLoadAd() {
    const auto answer = bridge_->callFromGameSide(AdBridge::Command::load);
    // Loading, after 0 or 2, lasts until an event ends it, and the timer doesn't load again
    // meanwhile. Other answers but 1 give none, which the timer may act on.
    status_ = answer == 1 ? Status::ready : answer == 0 || answer == 2 ? Status::loading : Status::none;
    changed();
}

void FilmRewards::intervalToLoadAd() {
    const Status status = getAdStatus();
    if (status == Status::run_out) return;
    // Comes before the addition, so a full 60 must have been counted by earlier ticks. From then
    // on the count stays high until a film closes, and a load that failed is tried again five
    // seconds later.
    if (seconds_since_last_ >= rest_between_films && status == Status::none) toLoadAd();
    seconds_since_last_ += tick;
}

void FilmRewards::toShowAd(Film film) {
    // Whoever asked had an outdated view of the offer, so the signal lets it be drawn anew.
    if (!offers(film)) return changed();
    // It may answer before the call returns.
    playing_ = film;
    if (bridge_->callFromGameSide(AdBridge::Command::show, static_cast<int>(film)) != 0) return;
    // This status is also the note for over() that the music was paused and has to resume.
    status_ = Status::playing;
    engine::sound().pauseMusic();
    ServerLink::getInstance().report("get_ad");
    changed();
}

void FilmRewards::over() {
    bridge_->callFromGameSide(AdBridge::Command::release);
    // One film may end with both closed and released. The first call leaves none behind, so the
    // second finds nothing to resume.
    if (std::exchange(status_, Status::none) == Status::playing) engine::sound().resumeMusic();
}

void FilmRewards::hear(AdBridge::Event event) {
    switch (event) {
        case AdBridge::Event::ready:
            status_ = Status::ready;
            break;
        case AdBridge::Event::effective:
            return ServerLink::getInstance().report("ad_prepare_reward",
                                                    {{"pos", static_cast<int>(playing_)}});
        case AdBridge::Event::closed:
            over();
            // Starts the rest: the next film is loaded about a minute from now.
            seconds_since_last_ = 0;
            break;
        case AdBridge::Event::failed:
            over();
            // Loads at once, without the rest, and signals by itself.
            return toLoadAd();
        case AdBridge::Event::released:
            over();
            break;
        default:
            return;
    }
    changed();
}

void FilmRewards::onRewardReady(const Value& answer) {
    const auto film = filmIn(answer);
    if (!film) return toast(did_not_work);
    waiting_.insert(*film);
    // The day's count rises together with the waiting reward. If the limit is 5 and this was the
    // fifth, hasHadEnough() is true from here on, yet the reward can still be taken.
    ++today_[*film];
    changed();
}

void FilmRewards::toGainReward(Film film) const {
    // The film stays in waiting_ until the server has paid, so a lost answer doesn't lose the
    // reward.
    if (rewardWaits(film)) sendOnce("ad_gain_reward", {{"pos", static_cast<int>(film)}});
}

void FilmRewards::onReward(const Value& answer) {
    const auto film = filmIn(answer);
    if (!film) return toast(did_not_work);
    waiting_.erase(*film);
    RewardAnimate::getInstance().showReward(paidBy(*film), 1);
    changed();
}

void FilmRewards::onFilmInfo(const Value& answer) {
    today_ = {{Film::tickets, answer["possundry"].whole()}, {Film::gems, answer["posdiamond"].whole()}};
    // Goods that the new list doesn't name count as not taken, so yesterday's entries have to go
    // first.
    taken_today_.clear();
    const Value taken = unserialize(answer["daily_lst"]);
    for (const auto& [good, number] : taken) taken_today_[good.whole()] = number.whole();
    changed();
}

// --- The shop

FilmRewards::Trade FilmRewards::canExchange(const FilmShopRow& good) {
    const auto& hospital = HospitalInfo::getInstance();
    // People are told from things by this table. Nobody can be hired twice, and the checks for
    // number and room below don't concern them.
    if (EmployeeRow::get(good.item)) {
        const auto& staff = StaffRoster::getInstance().getMembers();
        const bool works_here = std::ranges::any_of(
            staff, [&](const auto& member) { return member.second.kind->id == good.item; });
        return works_here ? Trade::works_here : Trade::agreed;
    }
    // Only the two kinds of ticket are counted; for other goods it's 0, which stays below a limit
    // above 0.
    const int has = good.item == spin_ticket    ? hospital.getSpinTickets()
                    : good.item == stage_ticket ? hospital.getStageTickets()
                                                : 0;
    if (good.max_all && has >= good.max_all) return Trade::too_many;
    const bool has_room = !isDevice(good) || Warehouse::getInstance().hasSpaceForDevice(good.item);
    return has_room ? Trade::agreed : Trade::no_room;
}

int FilmRewards::leftToday(const FilmShopRow& good) const {
    const auto taken = taken_today_.find(good.id);
    // A good without an entry hasn't been taken today. The floor of 0 covers a count above the
    // day's number, such as 4 of 3.
    return std::max(0, good.daily_num - (taken == taken_today_.end() ? 0 : taken->second));
}

void FilmRewards::toExchange(const FilmShopRow& good) const {
    sendOnce("ad_to_sundry", {{"id", good.id}});
}

void FilmRewards::onTrade(const Value& answer) {
    constexpr int no_more_today = 632410;
    const auto* const good = FilmShopRow::get(answer["id"].whole());
    // Tested ahead of the general refusal, which would otherwise catch it and show the less exact
    // text.
    if (answer["ret"].text() == "6") return toast(no_more_today);
    if (answer["ret"].text() != "0" || !good) return toast(did_not_work);
    // The server's total for the day, not an addition: after 2, an answer of 3 gives 3. Listeners
    // to the signals below can already rely on it.
    taken_today_[good->id] = answer["daily_num"].whole();
    exchanged(*good);
    changed();
}
