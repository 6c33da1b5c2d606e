/*
 * Keeps the device's picture of the tournament: the match, the round behind a door, the player's
 * standing and the group's ranks. What the player does is only sent; the state changes when the
 * server's messages arrive, are unserialized and replace what was there, after which the signals
 * tell the screens. begin() has to run first, as it registers the handlers and asks for the first
 * news. Rewards take a path of their own: their raw words lie in the device's store until
 * wasRead(), and begin() tells of them again from there. While a round is on, second() watches its
 * time and asks the server to end it.
 */
#include "app/contests/tournament_mgr.h"

#include <algorithm>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr const char *by_score = "rank_reward", *by_tier = "title_reward";

// The server tells once what a match has brought. The device keeps its words until the player has read them.
std::string unread(const char* reward) {
    // The player's id is part of the key, so two players on one device don't see each other's
    // rewards.
    return app().player_id + "_unread_" + reward;
}
void keepUnread(const char* reward, std::string_view words) {
    // Far more than a match brings: no server fills the device.
    constexpr std::size_t most = 4000;
    // Words that are too long are dropped whole, since a cut text could not be unserialized. Empty
    // words stand for nothing unread, which is also how a reward is cleared.
    engine::store().setText(unread(reward), words.size() > most ? "" : words);
    engine::store().flush();
}

int until(std::int64_t moment) {
    // A moment that has passed gives 0, never a negative time: with server_time at 940, 1000 gives
    // 60 and 900 gives 0.
    return static_cast<int>(std::max<std::int64_t>(0, moment - app().server_time));
}

std::vector<TournamentReward> readRewards(const Value& list) {
    std::vector<TournamentReward> rewards;
    for (const auto& [place, one] : list) {
        // An entry without an item number is left out, so the list may be shorter than what was
        // sent.
        if (one["item"].whole()) rewards.push_back({one["item"].whole(), one["num"].whole()});
    }
    return rewards;
}

TournamentInfo readInfo(const Value& info) {
    TournamentInfo read{.score = info["score"].whole(),
                        .next_door = info["step"].whole(),
                        .doors = {},
                        .tier = std::clamp(info["title"].whole(), 1, tournament::tiers),
                        .last_tier = std::clamp(info["last_title"].whole(), 1, tournament::tiers),
                        .has_fought = info["reward"].whole() == 1,
                        .rewards = {}};
    for (int i = 0; auto& door : read.doors) {
        // The server counts from 1, hence the increment before the lookup. Each door is filled,
        // whether or not the server has sent it.
        const Value& one = info["door_lst"][++i];
        door = {one["num"].whole(), one["score"].whole(), one["gold"].whole() != 0};
    }
    for (int i = 0; auto& rewards : read.rewards) rewards = readRewards(info["reward_lst"][++i]);
    return read;
}

std::vector<TournamentRankEntry> readRanks(const Value& list) {
    std::vector<TournamentRankEntry> ranks;
    // The place in the list is the rank. Reading stops at the first gap: with 1, 2 and 4 sent, two
    // entries come out.
    for (int rank = 1; list[rank].exists(); ++rank) {
        const Value& one = list[rank];
        ranks.push_back({.rank = rank,
                         .pid = one["pid"].text(),
                         .name = one["name"].text(),
                         .head = one["head"].whole(),
                         .level = one["lv"].whole(),
                         .score = one["score"].whole()});
    }
    return ranks;
}

}  // namespace

int TournamentQuestInfo::secondsLeft() const {
    // Never more than the door allows, even if server_time lags behind and the end seems further
    // away than a whole round.
    return std::min(until(end_time), tournament::behind(door).seconds);
}

bool TournamentInfo::opens(int door) const {
    // The next door is compared first and needs no entry in the list. Any other number has to be
    // from 1 to the count of doors, or at() throws.
    return door == next_door || doors.at(static_cast<std::size_t>(door - 1)).paid;
}

bool TournamentRankEntry::isOwn() const {
    return pid == app().player_id;
}

TournamentMgr::TournamentMgr() : BringsPatients(PatientEvent::tournament) {}

void TournamentMgr::begin() {
    using Self = TournamentMgr;
    // The handlers are in place before the first question is sent, so its answer finds them.
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"competion_info_resp", &Self::onTournamentInfo},
                {"finish_competion_quest_resp", &Self::onFinishTournamentQuest},
                {"cancle_competion_quest_resp", &Self::onCancelTournamentQuest},
                {"competion_accept_quest_resp", &Self::onTournamentAcceptQuest},
                {"competion_retry_resp", &Self::onTournamentRetry},
                {"update_competion_match_resp", &Self::onUpdateTournamentMatch},
                {"update_competion_rank_resp", &Self::onUpdateTournamentRank},
                {"competion_reward_resp", &Self::onTournamentReward}});
    ServerLink::getInstance().send("competion_info");
    // A new hospital has none of it.
    if (app().starts_over)
        for (const char* const reward : {by_score, by_tier}) keepUnread(reward, "");
    // Stored rewards get the same shape as the server's message, so one method reads both. This
    // comes after the clearing above, or a new hospital would hear of old rewards.
    tellOfRewards({{by_score, engine::store().text(unread(by_score))},
                   {by_tier, engine::store().text(unread(by_tier))}});
}

int TournamentMgr::getMatchOverTime() const {
    return match_ ? until(match_->end_time) : 0;
}

int TournamentMgr::getMatchBeginTime() const {
    return match_ ? until(match_->next) : 0;
}

void TournamentMgr::askForNews() {
    // Between matches a different question is sent, which also covers a match that has yet to be
    // settled.
    ServerLink::getInstance().send(getIsMatchBegin() ? "competion_info" : "competion_between_matches");
}

// --- What the server tells

void TournamentMgr::onTournamentInfo(const Value& message) {
    const Value state = unserialize(message["rt"]);
    if (!state.exists()) return;
    if (state["quest_info"].exists()) startQuest(state["quest_info"]);
    if (state["match_info"].exists()) readMatch(state["match_info"]);
    // Whoever hears how they stand hears of their rivals as well: there may be none any more.
    if (state["competion_info"].exists()) {
        info_ = readInfo(state["competion_info"]);
        ranks_ = readRanks(state["rank_info"]);
    }
    // All parts are stored before anybody is told, so listeners see the round, the match and the
    // ranks of the same message. The record of an ended round follows last, when quest_ is already
    // up to date.
    changed();
    if (const Value& record = state["quest_record"]; record.exists())
        quest_ended({.door = record["pos"].whole(),
                     .score = record["score"].whole(),
                     .best_score = record["best_score"].whole(),
                     .seconds = record["time"].whole(),
                     .accept = record["accept"].whole(),
                     .cure = record["cure"].whole()});
}

void TournamentMgr::readMatch(const Value& match) {
    // Without "open" in the message there is no tournament, and the old match must not linger.
    match_.reset();
    if (match["open"].exists())
        match_ = {match["open"].whole() == 1, match["end_time"].integer(), match["next_time"].integer()};
}

// A round has begun, goes on after a reload, has got further, or is over.
void TournamentMgr::startQuest(const Value& quest) {
    const std::string id = quest["q_id"].text();
    const int door = quest["pos"].whole();
    // No id, or a door that doesn't exist, means that no round is on. The id becomes empty rather
    // than unset, because the server has now told.
    if (id.empty() || door < 1 || door > static_cast<int>(tournament::doors.size())) {
        quest_id_ = "";
        quest_.reset();
        return noneIsOn();
    }
    quest_ = {.door = door,
              .end_time = quest["end_time"].integer(),
              .accept = quest["accept"].whole(),
              .cure = quest["cure"].whole(),
              .score = quest["score"].whole()};
    // The same id means the same round: its counts are fresh by now, and letting the patients in
    // again would start them over.
    if (quest_id_ == id) return;
    quest_id_ = id;
    // After a reload some have gone already: with accept at 37, the count of those sent starts at
    // 37 and not at 0.
    letIn({.most = tournament::patients_behind, .sent = quest_->accept}, id);
}

void TournamentMgr::onUpdateTournamentMatch(const Value& message) {
    const Value match = unserialize(message["rt"]);
    if (!match.exists()) return;
    readMatch(match);
    changed();
    // The standing and the ranks belong to a match, so they are asked for anew when it changes.
    ServerLink::getInstance().send("competion_info");
}

void TournamentMgr::onUpdateTournamentRank(const Value& message) {
    const Value ranks = unserialize(message["rt"]);
    if (!ranks.exists()) return;
    ranks_ = readRanks(ranks);
    changed();
}

void TournamentMgr::onTournamentReward(const Value& message) {
    // The server may not have heard that it came: then it comes with the next connection, too.
    const auto waits = [&message](const char* reward) {
        return engine::store().text(unread(reward)) == message[reward].bytes();
    };
    // Both parts are the same as those kept, so they have been told already and still wait for the
    // player.
    if (waits(by_score) && waits(by_tier)) return;
    // Kept before they are told: a listener may call wasRead() at once, and storing afterwards
    // would bring the reward back.
    for (const char* const reward : {by_score, by_tier}) keepUnread(reward, message[reward].bytes());
    tellOfRewards(message);
}

void TournamentMgr::tellOfRewards(const Value& message) {
    const Value score = unserialize(message[by_score]), tier = unserialize(message[by_tier]);
    std::optional<TournamentRankReward> rank;
    std::optional<TournamentTitleReward> title;
    if (score.exists()) rank = {score["score"].whole(), readRewards(score["reward"])};
    if (tier.exists())
        title = {tier["action"].whole() == 1, std::clamp(tier["title"].whole(), 1, tournament::tiers),
                 readRewards(tier["reward"])};
    // Either part may be missing, but with neither there is nothing to tell, as at a start without
    // unread rewards.
    if (rank || title) rewarded(rank, title);
}

// The argument only picks the overload. Each part is cleared by itself, so the other stays unread.
void TournamentMgr::wasRead(const TournamentRankReward&) {
    keepUnread(by_score, "");
}
void TournamentMgr::wasRead(const TournamentTitleReward&) {
    keepUnread(by_tier, "");
}

// --- What the player does

void TournamentMgr::accept(int door) {
    // Nothing changes here yet: quest_ is set only in startQuest(), when the server tells of the
    // round.
    sendOnce("competion_accept_quest", {{"pos", door}});
}

void TournamentMgr::onTournamentAcceptQuest(const Value& message) {
    doneOrTold(message["ret"]);
}

void TournamentMgr::retry(int door) {
    sendOnce("competion_retry", {{"pos", door}});
}

void TournamentMgr::onTournamentRetry(const Value& message) {
    doneOrTold(message["ret"]);
}

void TournamentMgr::giveUp() {
    sendOnce("cancle_competion_quest");
}

void TournamentMgr::onCancelTournamentQuest(const Value& message) {
    doneOrTold(message["ret"]);
}

// --- While a door is open

void TournamentMgr::tells(hospital::Conditions& now) {
    now.tournament = true;
    // Needs a round: quest_ is read without a check, here and in second(), and isOn() says whether
    // there is one.
    now.tournament_door = quest_->door;
}

// The server ends it, and may not have heard.
void TournamentMgr::second() {
    constexpr int patience = 10;
    // Asks once the time is up, and again after 10 at the earliest: asked at 500, the next time is
    // 510. The round stays on here until the server says that it is over.
    if (quest_->secondsLeft() > 0 || app().server_time < asked_for_end_ + patience) return;
    asked_for_end_ = app().server_time;
    ServerLink::getInstance().send("finish_competion_quest");
}

void TournamentMgr::onFinishTournamentQuest(const Value& message) {
    doneOrTold(message["ret"]);
}
