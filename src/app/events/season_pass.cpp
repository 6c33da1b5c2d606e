/*
 * Holds the player's state in the season pass and sends what the player does with it. onPassMatch
 * replaces the whole state, while the other answers touch only their part of it. Requests for
 * quests, rewards and purchases go through ask, which adds the season, and change nothing
 * themselves: the state moves when the answer arrives, and a refusal is told by doneOrTold and
 * leaves it alone. Handlers emit their signals after storing the new state, so listeners can read
 * it at once.
 */
#include "app/events/season_pass.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/attention.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

using season_pass::Track;

namespace {

// An unknown id gives a null kind, and callers must drop such a quest, since words dereferences
// it. A quest without the active field is shown; only an explicit 0 hides it.
PassQuest readQuest(const Value& quest) {
    const auto* const kind = PassQuestRow::get(quest["id"].whole());
    return {.kind = kind,
            .tally = {.now = quest["cur_num"].integer(), .needed = kind ? kind->target_num : 0},
            .is_finished = quest["finish"].whole() == 1,
            .is_hidden = quest["active"].exists() && quest["active"].whole() == 0};
}

// The bounds matter to claimable, which walks through every level up to this one.
int levelIn(const Value& answer) {
    return std::clamp(answer["cur_level"].whole(), 0, season_pass::levels);
}

std::size_t placeOf(Track track) {
    return track == Track::premium ? 0 : 1;
}

}  // namespace

std::string PassQuest::words() const {
    return fillText(kind->quest_des, kind->target_num);
}

void SeasonPass::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_pass_match_resp", &SeasonPass::onPassMatch},
                {"update_pass_quest_resp", &SeasonPass::onUpdatePassQuest},
                {"finish_pass_quest_resp", &SeasonPass::onFinishPassQuest},
                {"get_pass_reward_resp", &SeasonPass::onPassReward},
                {"buy_supperpass_resp", &SeasonPass::onBuyPass},
                {"upgrade_pass_lv_resp", &SeasonPass::onUpgradePassLevel},
                {"clear_pass_reward_resp", &SeasonPass::onClearPassReward}});
    // With a day, new quests may come, or another season.
    const auto look = [] { ServerLink::getInstance().send("get_pass_match"); };
    // Sent without an action, so this only refreshes the state.
    new_day_ = HospitalTime::getInstance().day_began.listen(look);
    look();
}

bool SeasonPass::isOpen() {
    return HospitalInfo::getInstance().getLevel() >= season_pass::from_level;
}

void SeasonPass::visit() {
    constexpr int opens_at = 630470;
    if (!isOpen()) return toast(fillText(opens_at, season_pass::from_level));
    // An action in the answer is what makes onPassMatch open the window or say that no season
    // runs.
    sendOnce("get_pass_match", {{"action", 1}});
}

// --- How far the player is

std::int64_t SeasonPass::getTimeLeft() const {
    // ends_ is 0 while no season runs, which gives 0 here rather than a negative time.
    return std::max<std::int64_t>(0, ends_ - app().server_time);
}

std::int64_t SeasonPass::timeToNewQuests() const {
    // Weeks are counted back from the end of the season: with ten days left, new quests are three
    // days away.
    return getTimeLeft() % season_pass::seconds_a_week;
}

Tally SeasonPass::points() const {
    // There is no next level to fill, so the bar stays full however many points come.
    if (level_ >= season_pass::levels) return {season_pass::points_for_level, season_pass::points_for_level};
    // points_ runs through the whole season. If a level took 100 points, 250 points at level 2
    // would show as 50 of 100.
    return {points_ - level_ * season_pass::points_for_level, season_pass::points_for_level};
}

bool SeasonPass::isClaimed(Track track, int level) const {
    return claimed_[placeOf(track)].contains(level);
}

bool SeasonPass::isClaimable(Track track, int level) const {
    // The normal track is open to everybody, the premium one only once bought. A level whose
    // reward has the number 0 has nothing to claim on that track.
    return level <= level_ && (track == Track::normal || is_premium_) && !isClaimed(track, level) &&
           season_pass::rewardOf(track, level).number;
}

int SeasonPass::claimable() const {
    int number = 0;
    // Levels start at 1, and a level can count twice, once for each track.
    for (int level = 1; level <= level_; ++level)
        number += isClaimable(Track::premium, level) + isClaimable(Track::normal, level);
    return number;
}

// --- What the player does

// For the season on show: should another one have begun, the server does nothing.
void SeasonPass::ask(std::string_view request, Value fields) {
    fields.set("season", season_);
    sendOnce(request, std::move(fields));
}

void SeasonPass::collect(std::size_t place) {
    // Places count from 0 here and from 1 at the server, so the first quest is sent as 1.
    ask("finish_pass_quest", {{"index", place + 1}});
}

void SeasonPass::claim(Track track, int level) {
    ask("get_pass_reward", {{"tp", static_cast<int>(track)}, {"index", level}});
}

// The premium reward of the last level is a member of staff of the player's choice, so the request
// is fixed to that level and adds the chosen kind.
void SeasonPass::claimStaff(int kind) {
    ask("get_pass_reward",
        {{"tp", static_cast<int>(Track::premium)}, {"index", season_pass::levels}, {"m_id", kind}});
}

void SeasonPass::claimAll(int staff) {
    ask("clear_pass_reward", {{"m_id", staff}});
}

void SeasonPass::buyPremium() {
    ask("buy_supperpass");
}

void SeasonPass::buyLevel() {
    ask("upgrade_pass_lv");
}

// --- What the server says

void SeasonPass::readQuests(const Value& list) {
    // Far more than a season has: the window would take long to open.
    constexpr std::size_t most = 500;
    quests_.clear();
    for (const auto& [place, quest] : unserialize(list)) {
        if (quests_.size() == most) break;
        // Quests without a row in the data are left out, so every entry in quests_ has a kind that
        // can be dereferenced.
        if (PassQuest read = readQuest(quest); read.kind) quests_.push_back(read);
    }
}

void SeasonPass::readClaims(const Value& record) {
    const Value claims = unserialize(record);
    for (const Track track : season_pass::tracks) {
        auto& levels = claimed_[placeOf(track)];
        // Cleared even if the record has nothing for this track, or claims of an earlier season
        // would remain.
        levels.clear();
        // The keys are levels raised by 1000, so 1007 stands for level 7. Being listed is enough;
        // the value isn't read.
        for (const auto& [key, claimed] : claims[track == Track::premium ? "pay" : "normal"])
            levels.insert(key.whole() - 1000);
    }
}

void SeasonPass::onPassMatch(const Value& answer) {
    constexpr int not_begun = 631825;
    const bool runs = answer["active"].whole() == 1;
    // The former season is kept for the comparison below, as season_changed may go out only when
    // everything has been read.
    const auto before = std::exchange(season_, answer["season"].integer());
    // The server tells the time left. Stored as a moment, it lets getTimeLeft count down without
    // asking again.
    ends_ = runs ? app().server_time + answer["left"].integer() : 0;
    level_ = levelIn(answer);
    points_ = answer["points"].whole();
    is_premium_ = answer["is_pay"].whole() == 1;
    readClaims(answer["reward_record"]);
    readQuests(answer["quest_list"]);
    staff_.clear();
    // The kinds come as a bare list, which needs braces to be read as a table: 3,5 becomes {3,5},
    // and an empty text an empty table.
    for (const auto& [place, kind] : unserialize("{" + answer["m_id"].text() + "}"))
        staff_.push_back(kind.whole());
    if (season_ != before) season_changed();
    changed();
    if (answer["action"].exists()) runs ? openWindow(DialogId::season_pass) : toast(not_begun);
}

void SeasonPass::onUpdatePassQuest(const Value& message) {
    for (const auto& [place, quest] : unserialize(message["quest_item_lst"])) {
        // The server's places count from 1, so 2 is index 1; anything below 1 is taken as the
        // first. A place past the end is ignored.
        const auto index = static_cast<std::size_t>(std::max(1, place.whole())) - 1;
        if (PassQuest read = readQuest(quest); read.kind && index < quests_.size()) quests_[index] = read;
    }
    const Value finished = unserialize(message["finish_lst"]);
    // They are told in this order.
    for (std::size_t left = finished.size(); const auto& [place, quest] : finished) {
        // Only the last one carries whenSeen: with three finished quests, left falls to 2, 1 and
        // 0, and the first two get nullptr. With none finished, whenSeen isn't called at all.
        Attention::getInstance().tell(News::pass, quest.whole(),
                                      --left ? nullptr : ServerMessages::getInstance().whenSeen());
    }
    counted();
}

void SeasonPass::onFinishPassQuest(const Value& answer) {
    constexpr int level_up = 631811;
    if (!doneOrTold(answer["ret"])) return;
    points_ = answer["points"].whole();
    // The level is sent only at times, and its presence alone is taken as a level gained. The
    // quests below are likewise replaced only if they were sent.
    if (answer["cur_level"].exists()) {
        level_ = levelIn(answer);
        toast(level_up);
    }
    if (answer["quest_list"].exists()) readQuests(answer["quest_list"]);
    changed();
}

void SeasonPass::onPassReward(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    // The answer has the full record of claims, so it is read anew instead of adding one level.
    readClaims(answer["reward_record"]);
    changed();
    // A new member of staff introduces themselves.
    const bool is_staff =
        answer["index"].whole() == season_pass::levels && Track{answer["tp"].whole()} == Track::premium;
    if (!is_staff)
        RewardAnimate::getInstance().showReward(answer["reward_item"].whole(),
                                                answer["reward_num"].integer());
}

void SeasonPass::onBuyPass(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    // Premium rewards of levels already reached become claimable at once, so this has to be set
    // before changed goes out.
    is_premium_ = true;
    changed();
}

void SeasonPass::onUpgradePassLevel(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    level_ = levelIn(answer);
    points_ = answer["points"].whole();
    changed();
}

void SeasonPass::onClearPassReward(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    readClaims(answer["reward_record"]);
    changed();
    // Holds the gains of the latest collecting only, and is filled before the window opens.
    gains_.clear();
    for (const auto& [place, gain] : unserialize(answer["all_reward_lst"]))
        gains_.push_back({gain["tp"].whole(), gain["id"].whole(), gain["num"].whole()});
    openWindow(DialogId::pass_reward);
}
