// The goals of a hospital: from level 6 on, one after the other, three things to reach in each.
#include "data/goals.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <string>

#include "data/new_functions.h"
#include "data/progress.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/records.h"
#include "server/why.h"

namespace server {
namespace {

// A player without a stored goal starts with this one; reward() moves on by adding 1 to the id.
constexpr int first_goal = 71001;
// Also the number of bits in reached and of the before columns, so the three have to change
// together.
constexpr std::size_t parts = 3;

// Its fields stand in the order of the columns that goalOf() selects and of the list that begin()
// returns.
struct Goal {
    int id = first_goal;
    // What had been counted when it began.
    std::int64_t before1 = 0, before2 = 0, before3 = 0;
    // The parts that have been reached, a bit for each: coins may be spent again, and patients lost.
    int reached = 0;

    // The part counts from 0 and has to stay below parts, as nothing checks it here.
    std::int64_t before(std::size_t part) const { return std::array{before1, before2, before3}[part]; }
};

struct Asked {
    GoalMeasure goal;
    Measure measure;
};
// Links what a goal asks for to what the server measures: a Deed or a Standing. A measure that has
// no entry here counts as 0 in count().
constexpr Asked asked[] = {{GoalMeasure::perfect_emergencies, Deed::emergency_mastered},
                           {GoalMeasure::money_earned, Deed::money_earned},
                           {GoalMeasure::cures, Deed::cured},
                           {GoalMeasure::big_boxes, Deed::big_box_received},
                           {GoalMeasure::union_quests, Deed::union_quest_done},
                           {GoalMeasure::union_points, Deed::union_points_earned},
                           {GoalMeasure::three_star_stages, Standing::three_star_wins},
                           {GoalMeasure::stage_stars, Standing::stage_stars},
                           {GoalMeasure::level, Standing::level},
                           {GoalMeasure::money, Standing::money},
                           {GoalMeasure::cures_ever, Standing::cures},
                           {GoalMeasure::cure_rate, Standing::recent_cure_rate},
                           {GoalMeasure::score, Standing::score},
                           {GoalMeasure::staff, Standing::staff}};

// For a part of a goal, what measured() says, or measuredBefore().
std::int64_t count(const Player& player, const GoalRow& row, std::size_t part,
                   std::int64_t (*by)(const Player&, Measure, int)) {
    // An unknown kind yields the same end pointer as a failed search, so the one comparison below
    // covers both.
    const GoalKind* const kind = goalKind(row.tp[part]);
    const auto* const found = kind ? std::ranges::find(asked, kind->measure, &Asked::goal) : std::end(asked);
    if (found == std::end(asked)) return 0;
    // The last argument narrows the measure down: to a stage for stage stars, to a disease for the
    // rest.
    return by(player, found->measure,
              kind->measure == GoalMeasure::stage_stars ? stageOf(row, part) : kind->disease);
}

// After the last one there is none, and its number says so.
Goal begin(const Player& player, int id) {
    // Without a row the counts stay 0 but the goal is still stored; otherwise goalOf() would find
    // nothing and start again with the first.
    const auto* const row = GoalRow::get(id);
    std::array<std::int64_t, parts> before{};
    for (std::size_t part = 0; row && part < parts; ++part)
        before[part] = count(player, *row, part, measuredBefore);
    // The player is the primary key, so this replaces the goal before it. The last value clears
    // the reached bits.
    player.database.run("INSERT OR REPLACE INTO goal VALUES (?, ?, ?, ?, ?, 0)", player.id, id, before[0],
                        before[1], before[2]);
    return {id, before[0], before[1], before[2], 0};
}

// Isn't a mere lookup: for a player without a stored goal it writes the first one.
Goal goalOf(const Player& player) {
    const auto goal = player.database.first<Goal>(
        "SELECT id, before1, before2, before3, reached FROM goal WHERE player = ?", player.id);
    return goal ? *goal : begin(player, first_goal);
}

// With 40 counted at the start and 55 now, the progress is 15.
std::int64_t progressOf(const Player& player, const Goal& goal, const GoalRow& row, std::size_t part) {
    return count(player, row, part, measured) - goal.before(part);
}

// What is reached now stays so.
Goal look(const Player& player) {
    Goal goal = goalOf(player);
    const auto* const row = GoalRow::get(goal.id);
    const int before = goal.reached;
    for (std::size_t part = 0; row && part < parts; ++part) {
        // Bits are only ever added: with the first and third part reached, reached is 1 | 4 = 5,
        // and stays so if a count falls later.
        if (progressOf(player, goal, *row, part) >= neededFor(*row, part)) goal.reached |= 1 << part;
    }
    // Most looks change nothing, so the row is written only when a bit is new.
    if (goal.reached != before)
        player.database.run("UPDATE goal SET reached = ? WHERE player = ?", goal.reached, player.id);
    return goal;
}

// A counted measure shows its progress, another one 1 when reached. Until then a cure rate is cut
// down to full hundreds, 8750 to 8700, and can't be mistaken for that 1; the rest show 0.
std::int64_t saidOf(const Player& player, const Goal& goal, const GoalRow& row, std::size_t part) {
    const GoalKind* const kind = goalKind(row.tp[part]);
    if (kind && isCounted(kind->measure)) return progressOf(player, goal, row, part);
    if (goal.reached >> part & 1) return 1;
    // In whole percents, of which none is 1.
    return kind && kind->measure == GoalMeasure::cure_rate ? progressOf(player, goal, row, part) / 100 * 100
                                                           : 0;
}

// Both requests get the same content under different names. After the last goal the slots stay
// empty.
void tell(const Player& player, std::string_view message) {
    const Goal goal = look(player);
    Value slots = Value::table();
    const auto* const row = GoalRow::get(goal.id);
    for (std::size_t part = 0; row && part < parts; ++part) {
        // The game counts the slots from 1: part 0 is t1.
        slots.set("t" + std::to_string(part + 1), std::to_string(saidOf(player, goal, *row, part)));
    }
    player.send(message, {{"rs", {{goal.id, std::move(slots)}}}});
}

void sendGoal(Player& player, const Value&) {
    tell(player, "get_target_rate_resp");
}

void checkAgain(Player& player, const Value&) {
    tell(player, "refresh_target_list_resp");
}

// Three parts give (1 << 3) - 1 = 7. The level is asked for as well because parts can be reached
// before goals open.
bool isReached(const Player& player, const Goal& goal) {
    return goal.reached == (1 << parts) - 1 && held(player, Count::level) >= levelOf(NewFunction::goals);
}

bool reward(const Player& player, const Value& id) {
    const Goal goal = look(player);
    const auto* const row = rowIn<GoalRow>(id);
    // Only the current goal pays. When the same request comes twice, the second finds the next
    // goal in place and is refused.
    if (!row || row->id != goal.id || !isReached(player, goal)) return refuse(player, Why::has_changed);
    std::vector<Change> rewards;
    for (std::size_t i = 0; i < row->reward.size(); ++i) {
        // An id or a number of 0 marks an empty place in the row.
        if (row->reward[i] && row->num[i]) rewards.push_back({item(row->reward[i]), row->num[i]});
    }
    // When the reward can't be handed over, the goal stays as it is and can be claimed again.
    if (!exchange(player, rewards, Reason::goal_money)) return false;
    // Comes after the exchange, so the next goal takes its starting counts with this reward
    // already added.
    begin(player, goal.id + 1);
    return true;
}

void takeReward(Player& player, const Value& request) {
    player.send("get_target_reward_resp",
                {{"result", reward(player, request["targetid"])}, {"targetid", request["targetid"]}});
}

// What a level pays is spent soon: whoever has held so much needn't save it again, also before goals open.
void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (deed == Deed::level_reached) look(player);
}

// begin() inserts its values by position, so reached has to remain the last column.
const Feature goals({
    .name = "goals",
    .tables = {"CREATE TABLE goal (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL, before1 INTEGER NOT NULL, before2 INTEGER NOT NULL,"
               " before3 INTEGER NOT NULL)",
               "ALTER TABLE goal ADD COLUMN reached INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_target_rate", sendGoal},
                 {"refresh_target_list", checkAgain},
                 {"get_target_reward", takeReward}},
    .hears = hear,
});

}  // namespace
}  // namespace server
