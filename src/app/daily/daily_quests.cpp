/*
 * Keeps the day's quests in three places and follows what the server says of them. A full list
 * replaces every place, a removal refills one, and an update changes only the counts; each then
 * fires `changed`. Handing in only sends a request, and the answer to it fires `rewarded` without
 * touching the places. Which quests the player has read is kept in the device's store as a string
 * of ids.
 */
#include "app/daily/daily_quests.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/server_link.h"
#include "app/unions/union_mgr.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// Those for which the server chooses the number have it in their words.
bool isMeasuredOut(const DailyQuestRow& kind) {
    return kind.require_num == 0;
}

// Empty when the data names no known kind; that is also how a place without a quest comes about.
std::optional<DailyQuest> questIn(const Value& data) {
    const auto* const kind = DailyQuestRow::get(data["tp_id"].whole());
    if (!kind) return {};
    DailyQuest quest{.id = data["q_id"].text(),
                     .kind = kind,
                     .tally = {data["finish_num"].integer(), data["num"].integer()}};
    for (std::size_t i = 0; i < kind->reward_type.size(); ++i) {
        const std::string reward = "reward" + std::to_string(i + 1);
        // The row's gap is skipped but the numbering goes on: with types in the first and third
        // slot, reward1 and reward3 are read.
        if (!kind->reward_type[i]) continue;
        // An event may pay more than the quest is worth.
        const Value& paid = data[reward + "_paid"];
        quest.rewards.push_back(
            {data[reward + "_type"].whole(), (paid.exists() ? paid : data[reward + "_num"]).integer()});
    }
    return quest;
}

// What the player had read is remembered on the device.
std::string key() {
    // With the player's id in the key, players who share a device don't mark each other's quests
    // as read.
    return app().player_id + "_dailyquest_ids";
}

}  // namespace

std::string DailyQuest::words() const {
    return isMeasuredOut(*kind) ? fillText(kind->quest_des, tally.needed)
                                : std::string(getlang(kind->quest_des));
}

void DailyQuests::begin() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"daily_quest_list_resp", &DailyQuests::onDailyQuestList},
                {"remove_daily_quest_resp", &DailyQuests::onRemoveDailyQuest},
                {"daily_quest_reward_resp", &DailyQuests::onDailyQuestReward},
                {"update_daily_quest_resp", &DailyQuests::onUpdateDailyQuest}}));
    listening_.push_back(HospitalTime::getInstance().day_began.listen([this] { ask(); }));
    // A new level brings others within reach.
    listening_.push_back(
        HospitalInfo::getInstance().listen(HospitalKey::level, [this](std::int64_t level, int) {
            // A notice that repeats the level already known asks for nothing.
            if (std::exchange(level_, level) != level) ask();
        }));
    // What only members can do goes with the union.
    listening_.push_back(UnionMgr::getInstance().moved.listen([this] { ask(); }));
    // Without the present level here, the first notice would look like a new level and ask a
    // second time.
    level_ = HospitalInfo::getInstance().getLevel();
    ask();
}

void DailyQuests::ask() {
    ServerLink::getInstance().send("daily_quest_list");
}

const DailyQuest* DailyQuests::quest(int place) const {
    // A place outside 1 to 3 throws; 0 wraps round to a huge index and is caught by at() as well.
    const auto& quest = quests_.at(static_cast<std::size_t>(place) - 1);
    return quest ? &*quest : nullptr;
}

void DailyQuests::handIn(int place) {
    sendOnce("daily_quest_reward", {{"pos", place}});
}

// --- What is new

// Where one was handed in and none has come, there is nothing new.
bool DailyQuests::hasNews() const {
    // The dash in front makes each stored id stand between two dashes. From "12-15-" comes
    // "-12-15-", in which "-12-" is found but "-1-" isn't.
    const std::string known = "-" + engine::store().text(key());
    return std::ranges::any_of(quests_, [&known](const auto& quest) {
        return quest && known.find("-" + quest->id + "-") == std::string::npos;
    });
}

void DailyQuests::read() const {
    if (!hasNews()) return;
    // The list is written anew from the quests that lie there now, so ids of earlier ones drop out
    // and it can't grow.
    std::string ids;
    for (const auto& quest : quests_) {
        if (quest) ids += quest->id + "-";
    }
    engine::store().setText(key(), ids);
    engine::store().flush();
}

// --- What the server says

void DailyQuests::onDailyQuestList(const Value& answer) {
    const Value list = unserialize(answer["rs"]);
    // The server counts places from 1. A place that the list leaves out becomes empty.
    for (int place = 1; place <= places; ++place)
        quests_[static_cast<std::size_t>(place) - 1] = questIn(list[place]["q_data"]);
    changed();
}

void DailyQuests::onRemoveDailyQuest(const Value& answer) {
    const int place = answer["pos"].whole();
    if (place < 1 || place > places) return;
    auto& quest = quests_[static_cast<std::size_t>(place) - 1];
    quest = questIn(unserialize(answer["new_quest"])["q_data"]);
    // A quest that takes the place of another doesn't count as news. read() marks the other places
    // too.
    if (quest) read();
    changed();
}

void DailyQuests::onDailyQuestReward(const Value& answer) {
    // The quest is built from the answer, so it doesn't matter what lies in its place by now.
    if (const auto quest = questIn(unserialize(answer["q_data"]))) rewarded(*quest);
}

void DailyQuests::onUpdateDailyQuest(const Value& answer) {
    for (const auto& [place, count] : unserialize(answer["list"])) {
        const int number = place.whole();
        if (number < 1 || number > places) continue;
        // A count for an empty place is passed over, and the rest of the list still goes through.
        if (auto& quest = quests_[static_cast<std::size_t>(number) - 1]) quest->tally.now = count.integer();
    }
    changed();
}
