/*
 * Keeps the player's achievement records by id and answers questions about them. The full list
 * from the server sets up one record for each row of the table, and updates then replace single
 * ones; the counts, tests and lists below read that map. report() goes the other way: it sends
 * progress, and the records change only when the server answers.
 */
#include "app/progress/achievements.h"

#include <algorithm>
#include <string>
#include <tuple>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/server_link.h"
#include "app/views/attention.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/faces.h"
#include "data/quests.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

using Row = AchievementRow;

AchievementRecord readRecord(const Value& text) {
    const Value record = unserialize(text);
    const std::int64_t time = record["time"].integer();
    // No time gives an empty date, which getIsComplete() and the update below take for not
    // finished.
    return {record["id"].whole(), record["finish_num"].integer(), time ? formatDate(time) : "", time};
}

}  // namespace

Tally AchievementRecord::tally() const {
    // The id has to be in the table. The handlers see to that: they drop records with any other.
    return {finish_num, Row::get(id)->target_1};
}

void Achievements::begin() {
    using Self = Achievements;
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"achievement_resp", &Self::onAchievement},
                {"achievement_update", &Self::onAchievementUpdate},
                {"achievement_finish_lst_resp", &Self::onAchievementFinishList},
                {"get_head_resp", &Self::onHead}});
    ServerLink::getInstance().send("get_head");
}

// --- What the server tells

void Achievements::onAchievement(const Value& answer) {
    const auto rank = answer["rank"].optionalInteger();
    // The server counts from 0 and rank_ from 1, so 0 becomes 1, and a missing rank becomes
    // last_rank + 1. Clamping comes before the cast, while the number still has 64 bits.
    rank_ = static_cast<int>(std::clamp<std::int64_t>(rank.value_or(last_rank), 0, last_rank)) + 1;
    records_.clear();
    // Rows that the server doesn't mention keep this empty record, so getData() finds them with
    // nothing done.
    for (const Row& row : Row::all()) records_[row.id] = {.id = row.id};
    for (const auto& [id, text] : unserialize(answer["rs"])) {
        const AchievementRecord record = readRecord(text);
        if (const auto known = records_.find(record.id); known != records_.end()) known->second = record;
    }
    loaded_ = true;
}

void Achievements::onAchievementUpdate(const Value& message) {
    if (const auto rank = message["rank"].optionalInteger()) rank_ = static_cast<int>(*rank) + 1;
    const int id = message["id"].whole();
    if (!Row::get(id)) return;
    AchievementRecord& record = records_[id] = readRecord(message["data"]);
    // The data carries an id of its own. The one checked above wins, so that key and record agree.
    record.id = id;
    // Without a date it is mere progress: the record is kept, but nothing is announced.
    if (record.date.empty()) return;
    setNewsInBook(Row::get(id)->big_type);
    Attention::getInstance().tell(News::achievement, id, ServerMessages::getInstance().whenSeen());
}

void Achievements::onAchievementFinishList(const Value& answer) {
    latest_.clear();
    for (const auto& [place, text] : unserialize(answer["rs"])) {
        const AchievementRecord record = readRecord(text);
        if (Row::get(record.id)) latest_.push_back(record);
    }
    // Opened last, when latest_ is filled.
    openWindow(DialogId::achievements);
}

void Achievements::onHead(const Value& answer) {
    head_ = answer["head"].whole();
    head_changed();
}

// --- What others ask

const AchievementRecord* Achievements::getData(int id) const {
    const auto found = records_.find(id);
    return found == records_.end() ? nullptr : &found->second;
}

// Goes by the count against the target, while getIsComplete() goes by the date from the server;
// one can be true without the other.
bool Achievements::isReached(int id) const {
    const AchievementRecord* const record = getData(id);
    return record && record->tally().isFull();
}

bool Achievements::getIsComplete(int id) const {
    const AchievementRecord* const record = getData(id);
    return record && !record->date.empty();
}

void Achievements::report(AchievementGoal goal) {
    const int chain = static_cast<int>(goal);
    // The day's patients are counted by the rescues, too, and a quest counts whom the player has looked at.
    const bool counts = goal == AchievementGoal::rescues || goal == AchievementGoal::patients_looked_at ||
                        std::ranges::any_of(Row::all(), [&](const Row& row) {
                            // Once all steps of a chain are complete, its progress is no longer
                            // sent.
                            return row.small_type == chain && !getIsComplete(row.id);
                        });
    if (counts) ServerLink::getInstance().report("achievement_progress", {{"a_type", std::to_string(chain)}});
}

Achievements::Sum Achievements::countPoints() const {
    Sum sum;
    for (const Row& row : Row::all()) {
        // Each row counts twice, in the total and in its category. A reached row of 10 points and
        // an open one of 20 give cur 10 and max 30.
        for (AchievementPoints* const points : {&sum.all, &sum.of_category[row.big_type]}) {
            points->max += row.point_reward;
            if (isReached(row.id)) points->cur += row.point_reward;
        }
    }
    sum.medal = &MedalRow::of(sum.all.cur);
    return sum;
}

bool Achievements::isWithinReach(const Row& row) const {
    constexpr int first_of_staff = 10000, first_of_diseases = 200000;
    // From 10000 up to 199999 the chain's number is also the key of an employee row. An open step
    // about staff is within reach only if that row exists and is in the gallery or looks for work.
    const bool is_about_staff = row.small_type >= first_of_staff && row.small_type < first_of_diseases;
    if (!is_about_staff || isReached(row.id)) return true;
    const auto* const kind = EmployeeRow::get(row.small_type);
    return kind && (isInGallery(*kind) || looksForWork(*kind));
}

std::vector<AchievementRecord> Achievements::listOf(int category) const {
    std::vector<AchievementRecord> list;
    // The first step of a chain that isn't reached yet: the table has them in their order.
    std::map<int, int> next;
    for (const Row& row : Row::all()) {
        const AchievementRecord* const record = getData(row.id);
        if (row.big_type != category || !record) continue;
        // The order matters: try_emplace() runs only for an open step within reach, so a hidden
        // one doesn't take the chain's place. With step 1 full and 2 and 3 open, 1 and 2 are
        // listed.
        if (record->tally().isFull() ||
            (isWithinReach(row) && next.try_emplace(row.small_type, row.id).second))
            list.push_back(*record);
    }
    // Latest first, and those without a time last, by id: times 50, 0, 80 become 80, 50, 0.
    std::ranges::sort(list, {}, [](const AchievementRecord& one) { return std::tuple(-one.time, one.id); });
    return list;
}

void Achievements::chooseHead(int head) {
    sendOnce("get_head", {{"head", head}});
}
