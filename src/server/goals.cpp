// The goals of a hospital: from level 6 on, one after the other, three things to reach in each.
#include "data/goals.h"

#include <array>
#include <string>

#include "data/progress.h"
#include "framework/pending.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/records.h"
#include "server/staff.h"

namespace server {
namespace {

constexpr int first_goal = 71001, from_level = 6;
constexpr std::size_t parts = 3;

struct Goal {
    int id = first_goal;
    // What had been counted when it began.
    std::int64_t before1 = 0, before2 = 0, before3 = 0;
    // The parts that have been reached, a bit for each: coins may be spent again, and patients lost.
    int reached = 0;

    std::int64_t before(std::size_t part) const { return std::array{before1, before2, before3}[part]; }
};

std::int64_t bigBoxes(const Player& player) {
    constexpr int from_box_level = 7, top_box_level = 10;
    std::int64_t boxes = 0;
    for (int level = from_box_level; level <= top_box_level; ++level)
        boxes += times(player, Deed::box_opened, level);
    return boxes;
}

std::int64_t stateOf(const Player& player, const GoalKind& kind) {
    switch (kind.measure) {
        case GoalMeasure::perfect_emergencies:
            return times(player, Deed::emergency_mastered);
        case GoalMeasure::money_earned:
            return times(player, Deed::money_earned);
        case GoalMeasure::cures:
        case GoalMeasure::cures_ever:
            return times(player, Deed::cured, kind.disease);
        case GoalMeasure::big_boxes:
            return bigBoxes(player);
        case GoalMeasure::union_quests:
            return times(player, Deed::union_quest_done);
        case GoalMeasure::union_points:
            return times(player, Deed::union_points_earned);
        case GoalMeasure::three_star_stages:
        case GoalMeasure::stage_stars:
            pending("server::starsOf");
            return 0;
        case GoalMeasure::level:
            return held(player, Count::level);
        case GoalMeasure::money:
            return held(player, Count::money);
        case GoalMeasure::cure_rate:
            return cureRate(player, kind.disease);
        case GoalMeasure::score:
            return scoreOf(player);
        case GoalMeasure::staff:
            return staffSize(player);
    }
    return 0;
}

bool isSince(GoalMeasure measure) {
    return measure <= GoalMeasure::union_points;
}

std::int64_t stateOf(const Player& player, const vexa_table_target& row, std::size_t part) {
    const GoalKind* const kind = goalKind(row.tp[part]);
    return kind ? stateOf(player, *kind) : 0;
}

// After the last one there is none, and its number says so.
Goal begin(const Player& player, int id) {
    const auto* const row = reachableGoalFrom(id);
    id = row ? row->id : vexa_table_target::get_all_data().back().id + 1;
    std::array<std::int64_t, parts> before{};
    for (std::size_t part = 0; row && part < parts; ++part) {
        const GoalKind* const kind = goalKind(row->tp[part]);
        if (kind && isSince(kind->measure)) before[part] = stateOf(player, *kind);
    }
    player.database.run("INSERT OR REPLACE INTO goal VALUES (?, ?, ?, ?, ?, 0)", player.id, id, before[0],
                        before[1], before[2]);
    return {id, before[0], before[1], before[2], 0};
}

Goal goalOf(const Player& player) {
    const auto goal = player.database.first<Goal>(
        "SELECT id, before1, before2, before3, reached FROM goal WHERE player = ?", player.id);
    if (!goal) return begin(player, first_goal);
    const auto* const row = vexa_table_target::get_data(goal->id);
    return row && !canBeReached(*row) ? begin(player, goal->id) : *goal;
}

// Stars are named by their stage: one, two or three of them are wanted.
std::int64_t needed(const vexa_table_target& row, std::size_t part) {
    const GoalKind* const kind = goalKind(row.tp[part]);
    const bool is_stage = kind && kind->measure == GoalMeasure::stage_stars;
    return is_stage ? kind->kind - 730 : row.target[part];
}

std::int64_t progressOf(const Player& player, const Goal& goal, const vexa_table_target& row,
                        std::size_t part) {
    return stateOf(player, row, part) - goal.before(part);
}

// What is reached now stays so.
Goal look(const Player& player) {
    Goal goal = goalOf(player);
    const auto* const row = vexa_table_target::get_data(goal.id);
    const int before = goal.reached;
    for (std::size_t part = 0; row && part < parts; ++part) {
        if (progressOf(player, goal, *row, part) >= needed(*row, part)) goal.reached |= 1 << part;
    }
    if (goal.reached != before)
        player.database.run("UPDATE goal SET reached = ? WHERE player = ?", goal.reached, player.id);
    return goal;
}

void tell(const Player& player, std::string_view message) {
    const Goal goal = look(player);
    Value slots = Value::table();
    const auto* const row = vexa_table_target::get_data(goal.id);
    for (std::size_t part = 0; row && part < parts; ++part) {
        const GoalKind* const kind = goalKind(row->tp[part]);
        const bool as_count = kind && isCounted(kind->measure);
        slots.set("t" + std::to_string(part + 1),
                  std::to_string(as_count ? progressOf(player, goal, *row, part) : goal.reached >> part & 1));
    }
    player.send(message, {{"rs", {{goal.id, std::move(slots)}}}});
}

void sendGoal(Player& player, const Value&) {
    tell(player, "get_target_rate_resp");
}

void checkAgain(Player& player, const Value&) {
    tell(player, "refresh_target_list_resp");
}

bool isReached(const Player& player, const Goal& goal) {
    constexpr int all = (1 << parts) - 1;
    return goal.reached == all && held(player, Count::level) >= from_level;
}

bool reward(const Player& player, const Value& id) {
    const Goal goal = look(player);
    const auto* const row = rowIn<vexa_table_target>(id);
    if (!row || row->id != goal.id || !isReached(player, goal)) return false;
    std::vector<Change> rewards;
    for (std::size_t i = 0; i < row->reward.size(); ++i) {
        if (row->reward[i] && row->num[i]) rewards.push_back({item(row->reward[i]), row->num[i]});
    }
    if (!exchange(player, rewards, Reason::goal_money)) return false;
    begin(player, goal.id + 1);
    return true;
}

void takeReward(Player& player, const Value& request) {
    player.send("get_target_reward_resp",
                {{"result", reward(player, request["targetid"])}, {"targetid", request["targetid"]}});
}

const Feature goals({
    .name = "goals",
    .tables = {"CREATE TABLE goal (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, before1 INTEGER NOT NULL, before2 INTEGER NOT NULL,"
               " before3 INTEGER NOT NULL)",
               "ALTER TABLE goal ADD COLUMN reached INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_target_rate", sendGoal},
                 {"refresh_target_list", checkAgain},
                 {"get_target_reward", takeReward}},
});

}  // namespace
}  // namespace server
