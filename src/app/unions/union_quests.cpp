/*
 * Keeps the union's quest board, the quests that others are on, the log and the player's own
 * quest, and lets in the patients that the own quest calls for. When UnionMgr has a fresh record,
 * refresh() asks for two lists: the first fills the board quietly, the second fills the rest and
 * then raises listed(). Between those, onUpdateQuestData() patches single places and the own
 * quest. The player's actions just send a request; the handlers of the answers report to UnionMgr
 * what has been used up and start or end the quest. own_ holds the quest and brings_ the id of the
 * one whose patients are coming, and end() clears both together.
 */
#include "app/unions/union_quests.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_mgr.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "data/patients.h"
#include "data/unions.h"
#include "framework/serialize.h"
#include "hospital/conditions.h"
#include "net/server_messages.h"

namespace {

int secondsUntil(std::int64_t time) {
    constexpr std::int64_t never = 1'000'000'000;
    // Limited before it is narrowed to int, so that a far-off time can't overflow. A time 100
    // seconds ahead gives 100, one that has passed gives 0.
    return static_cast<int>(std::clamp<std::int64_t>(time - app().server_time, 0, never));
}

std::vector<int> readTraits(const Value& list) {
    std::vector<int> traits;
    for (const auto& [place, trait] : list) traits.push_back(trait.whole());
    return traits;
}

std::optional<UnionQuestSlot> readSlot(const Value& record) {
    // An id that the table doesn't know gives no slot. row() relies on this and uses the found row
    // without asking, so a slot made elsewhere needs the same check.
    if (!UnionQuestRow::get(record["id"].whole())) return {};
    return UnionQuestSlot{.pos = record["pos"].whole(),
                          .id = record["id"].whole(),
                          .opens = record["active_time"].integer(),
                          .traits = readTraits(record["s_data"])};
}

std::optional<UnionQuest> readQuest(const Value& record) {
    // The same rule as for a slot. For the own quest, an empty result also means that the player
    // has none.
    if (!UnionQuestRow::get(record["id"].whole())) return {};
    return UnionQuest{.pid = record["pid"].text(),
                      .name = record["p_name"].text(),
                      .lv = record["lv"].whole(),
                      .id = record["id"].whole(),
                      .ends = record["active_time"].integer(),
                      .finished = record["finish_num"].whole(),
                      .cured = record["cure_num"].whole(),
                      .score = record["score"].whole(),
                      .traits = readTraits(record["s_data"])};
}

}  // namespace

const UnionQuestRow& UnionQuestSlot::row() const {
    return *UnionQuestRow::get(id);
}
int UnionQuestSlot::secondsLeft() const {
    return secondsUntil(opens);
}

const UnionQuestRow& UnionQuest::row() const {
    return *UnionQuestRow::get(id);
}
int UnionQuest::secondsLeft() const {
    return secondsUntil(ends);
}
bool UnionQuest::isDone() const {
    // Reaching the goal exactly is enough, and going beyond it still counts as done.
    return finished >= row().goal();
}
bool UnionQuest::isOwn() const {
    return pid == app().player_id;
}

UnionQuests::UnionQuests() : BringsPatients(PatientEvent::union_quest) {
    using Self = UnionQuests;
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"get_union_quest_resp", &Self::onUnionQuest},
                {"get_union_active_quest_resp", &Self::onUnionActiveQuest},
                {"start_gang_quest_resp", &Self::onStartUnionQuest},
                {"give_up_quest_resp", &Self::onGiveUpQuest},
                {"reset_quest_resp", &Self::onResetQuest},
                {"complete_quest_resp", &Self::onCompleteQuest},
                {"kill_quest_cd_resp", &Self::onKillQuestCountdown},
                {"remove_union_quest_resp", &Self::onRemoveUnionQuest},
                {"buy_union_quest_resp", &Self::onBuyUnionQuest},
                {"update_quest_data_resp", &Self::onUpdateQuestData}}));
    auto& unions = UnionMgr::getInstance();
    // Raised after UnionMgr has stored the new record, so refresh() already sees whether there is
    // a union.
    listening_.push_back(unions.told.listen([this] {
        refresh();
        // On another device, the player may have left the union in the middle of one.
        if (!UnionMgr::getInstance().getUnionInfo().exists()) noneIsOn();
    }));
    // Whoever leaves a union gives its quest up.
    listening_.push_back(unions.moved.listen([this] {
        // Emptied before end(), which raises changed(): windows would otherwise draw the old
        // union's board once more. On entering a union this runs too, and the lists are fetched
        // when told() follows.
        board_.clear();
        others_.clear();
        log_.clear();
        end();
    }));
}

// --- The board

void UnionQuests::refresh() {
    if (!UnionMgr::getInstance().getUnionInfo().exists()) return;
    // The order matters: the handler of the second answer counts on the board being there and then
    // tells windows that everything can be shown.
    ServerLink::getInstance().send("get_union_quest");
    ServerLink::getInstance().send("get_union_active_quest");
}

void UnionQuests::onUnionQuest(const Value& answer) {
    board_.clear();
    const Value board = unserialize(answer["rt"]);
    for (const auto& [place, record] : board["quest_list"]) {
        // Kept by its place on the board, not by its order in the list. A quest that isn't known
        // here leaves its place out.
        if (auto slot = readSlot(unserialize(record))) board_[slot->pos] = std::move(*slot);
    }
}

// The board has come before.
void UnionQuests::onUnionActiveQuest(const Value& answer) {
    const Value lists = unserialize(answer["rt"]);
    others_.clear();
    for (const auto& [place, record] : lists["active_list"]) {
        if (auto quest = readQuest(record)) others_.push_back(std::move(*quest));
    }
    log_.clear();
    for (const auto& [place, record] : lists["log_list"]) {
        // Unlike the quests above, each line of the log is a serialized text of its own.
        const Value line = unserialize(record);
        if (UnionQuestRow::get(line["id"].whole()))
            log_.push_back({UnionQuestLine::Outcome{line["action_type"].whole()}, line["id"].whole(),
                            line["score"].whole()});
    }
    // What the server lists last is to stand first.
    std::ranges::reverse(log_);
    own_ = readQuest(lists["my_active"]);
    if (own_) {
        // Also reached when the quest is already running, for instance after a refresh; bring()
        // notices that by itself.
        bring();
    } else {
        end();
        noneIsOn();
    }
    // Waits for the very end, when board, others, log and own quest fit together.
    listed();
}

void UnionQuests::onUpdateQuestData(const Value& message) {
    constexpr int lock_seconds = 5;
    if (auto slot = readSlot(unserialize(message["quest_info"]))) {
        const std::string who = message["pid"].text();
        // A place that somebody else has just changed is held for a moment: at server time 1000,
        // until 1005. The player's own changes and those without a name aren't held.
        if (!who.empty() && who != app().player_id) slot->locked_until = app().server_time + lock_seconds;
        // One place alone would look like a whole board. Until the board has been loaded it is
        // left out, as onUnionQuest() brings it along with the others.
        if (!board_.empty()) board_[slot->pos] = std::move(*slot);
        changed();
    }
    if (auto quest = readQuest(unserialize(message["my_active"]))) {
        // Compared before own_ is replaced. With a goal of 10, going from 3 to 4 is a mere step
        // and stays quiet, while going from 9 to 10 makes it done and raises changed().
        const bool is_step = own_ && own_->id == quest->id && own_->isDone() == quest->isDone();
        own_ = std::move(quest);
        if (!is_step) changed();
    }
    const auto told = readNews(unserialize(message["message"]));
    if (!told) return;
    if (told->what == News::What::race_over) {
        end();
        UnionGifts::getInstance().collectKeys();
    }
    // The fresh record raises told(), which leads back to refresh(), so the lists are renewed as
    // well.
    if (told->what != News::What::quest_done) UnionMgr::getInstance().askAgain();
    // A union that took no part has nothing to celebrate.
    if (told->what != News::What::race_over || told->rank) news(*told);
}

std::optional<UnionQuests::News> UnionQuests::readNews(const Value& record) {
    const auto what = News::What{record["action"].whole()};
    // Numbers outside the known kinds are no news. This needs quest_done to stay the first of them
    // and race_over the last, without gaps between.
    if (what < News::What::quest_done || what > News::What::race_over) return {};
    const bool is_race = what == News::What::race_over;
    // The server counts ranks from 0 and the game from 1, so 0 becomes 1. No rank at all means
    // that the union didn't take part.
    const auto rank = record["rank"].exists() ? std::optional(record["rank"].whole() + 1) : std::nullopt;
    return News{what, record["name"].text(), record[is_race ? "medal" : "score"].whole(), rank};
}

// --- The player's own

// They go on where they were: who has gone home is counted, who is here isn't sent again.
void UnionQuests::bring() {
    constexpr int strongest = 3;
    const UnionQuestRow& row = own_->row();
    if (!row.sendsPatients() || own_->isOver()) {
        // On another device, it was done or made way for this one: whoever is still here came for nothing.
        brings_ = 0;
        noneIsOn();
        return changed();
    }
    // The same quest can be reported again by a refresh or by the answer to taking it, and its
    // patients must not be let in twice. end() sets brings_ to 0, so the same quest taken anew
    // later does start again.
    if (brings_ == own_->id) return changed();
    brings_ = own_->id;
    std::map<int, int> affixes;
    // Traits become affixes at one fixed strength, and a trait that is listed twice counts once.
    for (const int trait : own_->traits) affixes[trait] = strongest;
    // Starts from those already finished: of 10 patients with 4 finished, counting goes on at 4.
    // The text made of id and end tells this run from another one of the same quest.
    letIn({.kind = row.first_parameter,
           .m = row.second_parameter,
           .most = row.num,
           .sent = own_->finished,
           .affixes = std::move(affixes)},
          std::to_string(own_->id) + " until " + std::to_string(own_->ends));
    changed();
}

void UnionQuests::tells(hospital::Conditions& now) {
    // It is 0 while no quest brings patients.
    now.union_quest = brings_;
}

// Handed in or not: with its last patient, it is in nobody's way any more.
void UnionQuests::second() {
    // As long as the quest still runs, its patients stay.
    if (own_ && !own_->isOver()) return;
    brings_ = 0;
    sendHome();
    changed();
}

void UnionQuests::end() {
    // Quest and id are cleared before anybody is told, so that listeners to changed() find no
    // quest. Calling it without one is allowed.
    own_.reset();
    brings_ = 0;
    sendHome();
    changed();
}

// --- What the player does

void UnionQuests::take(const UnionQuestSlot& slot) {
    // Nothing is taken yet: the quest arrives in onUpdateQuestData(), and onStartUnionQuest() then
    // counts it and brings its patients.
    sendOnce("start_gang_quest", {{"pos", slot.pos}, {"q_id", slot.id}});
}
void UnionQuests::throwAway(const UnionQuestSlot& slot) {
    sendOnce("remove_union_quest", {{"pos", slot.pos}, {"q_id", slot.id}});
}
void UnionQuests::open(const UnionQuestSlot& slot) {
    sendOnce("kill_quest_cd", {{"pos", slot.pos}});
}
void UnionQuests::buyAnother() {
    sendOnce("buy_union_quest");
}
void UnionQuests::giveUp() {
    sendOnce("give_up_quest");
}
void UnionQuests::reset() {
    sendOnce("reset_quest");
}
void UnionQuests::handIn() {
    sendOnce("complete_quest");
}

// The quest itself, and its place on the board, have come before.
void UnionQuests::onStartUnionQuest(const Value& answer) {
    constexpr int somebody_was_faster = 690206;
    // The board here is out of date if this fails, so it is fetched again and nothing is counted.
    if (!doneOrTold(answer["ret"], {{-2, somebody_was_faster}})) return refresh();
    UnionMgr::getInstance().count(1, 0, 0);
    if (own_) bring();
}

void UnionQuests::onGiveUpQuest(const Value& answer) {
    // The quest stays counted as taken, unlike after a reset. The lists are fetched either way, as
    // a refusal may mean that they are out of date.
    if (doneOrTold(answer["ret"])) end();
    refresh();
}

void UnionQuests::onResetQuest(const Value& answer) {
    if (doneOrTold(answer["ret"])) {
        // Gives the quest back and uses up one reset: with 4 taken, 3 remain.
        UnionMgr::getInstance().count(-1, 0, 1);
        end();
    }
    refresh();
}

void UnionQuests::onCompleteQuest(const Value& answer) {
    if (doneOrTold(answer["ret"])) {
        end();
        // Handing in may have won keys. Nothing is counted here, since the quest was counted when
        // it was taken.
        UnionGifts::getInstance().collectKeys();
    }
    refresh();
}

// The place itself comes in a message of its own.
void UnionQuests::onKillQuestCountdown(const Value& answer) {
    doneOrTold(answer["ret"]);
}
void UnionQuests::onRemoveUnionQuest(const Value& answer) {
    doneOrTold(answer["ret"]);
}

void UnionQuests::onBuyUnionQuest(const Value& answer) {
    // One more bought, none taken: taking it is a step of its own.
    if (doneOrTold(answer["ret"])) UnionMgr::getInstance().count(0, 1, 0);
}
