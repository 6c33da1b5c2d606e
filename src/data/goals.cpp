/*
 * Looks up what a goal's kind measures and works out the score of a hospital, without keeping any
 * state. goalKind() searches a constant table, and neededFor() asks it to tell the challenges,
 * whose number of stars lies in the kind, from goals whose amount stands in the row. The score is
 * separate from these: it builds a base from level, rooms and staff and weighs it by how the
 * patients fared.
 */
#include "data/goals.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "data/progress.h"

namespace {

// Searched from the front, so the kinds may have gaps, as between 722 and 731, but must not
// repeat: a second line of the same kind would never be found.
constexpr GoalKind kinds[] = {
    {680, GoalMeasure::perfect_emergencies},
    {681, GoalMeasure::level},
    {682, GoalMeasure::money},
    {683, GoalMeasure::cures_ever},
    {684, GoalMeasure::cure_rate},
    {685, GoalMeasure::score},
    {686, GoalMeasure::staff},
    {687, GoalMeasure::cures_ever, 201002},
    {688, GoalMeasure::cures_ever, 203001},
    {689, GoalMeasure::cure_rate, 204001},
    {690, GoalMeasure::cure_rate, 202003},
    {691, GoalMeasure::cure_rate, 205002},
    {692, GoalMeasure::cure_rate, 205001},
    {693, GoalMeasure::cure_rate, 205004},
    {694, GoalMeasure::cure_rate, 205005},
    {695, GoalMeasure::cures_ever, 204003},
    {696, GoalMeasure::cures_ever, 204002},
    {697, GoalMeasure::cures_ever, 202004},
    {698, GoalMeasure::cures_ever, 205004},
    {699, GoalMeasure::cures_ever, 204005},
    {700, GoalMeasure::cures_ever, 205001},
    {701, GoalMeasure::cures_ever, 206001},
    {702, GoalMeasure::cures_ever, 202006},
    {703, GoalMeasure::cures_ever, 203006},
    {704, GoalMeasure::cures_ever, 202007},
    {705, GoalMeasure::cures_ever, 205006},
    {706, GoalMeasure::cures_ever, 203007},
    {707, GoalMeasure::cures_ever, 206003},
    {708, GoalMeasure::cures_ever, 205007},
    {709, GoalMeasure::cure_rate, 201007},
    {710, GoalMeasure::cure_rate, 204007},
    {711, GoalMeasure::cure_rate, 205007},
    {712, GoalMeasure::three_star_stages},
    {713, GoalMeasure::cures_ever, 206004},
    {714, GoalMeasure::cures_ever, 206005},
    {715, GoalMeasure::cures_ever, 206006},
    {716, GoalMeasure::cure_rate, 206004},
    {717, GoalMeasure::cure_rate, 206005},
    {718, GoalMeasure::cure_rate, 206006},
    {719, GoalMeasure::cures_ever, 204008},
    {720, GoalMeasure::cures_ever, 206007},
    {721, GoalMeasure::cure_rate, 204008},
    {722, GoalMeasure::cure_rate, 206007},
    {731, GoalMeasure::stage_stars},
    {732, GoalMeasure::stage_stars},
    {733, GoalMeasure::stage_stars},
    {736, GoalMeasure::union_quests},
    {737, GoalMeasure::union_points},
    {738, GoalMeasure::money_earned},
    {739, GoalMeasure::cures},
    {740, GoalMeasure::cures, 207003},
    {741, GoalMeasure::cures, 207004},
    {742, GoalMeasure::cures, 207005},
    {743, GoalMeasure::big_boxes},
    {744, GoalMeasure::cures, 207006},
    {745, GoalMeasure::cures, 207007},
    {750, GoalMeasure::cures, 208007},
    {751, GoalMeasure::cures, 209001},
    {752, GoalMeasure::cures, 209002},
    {753, GoalMeasure::cures, 209004},
    {754, GoalMeasure::cures, 209003},
    {755, GoalMeasure::cures, 210001},
    {756, GoalMeasure::cures, 210002},
    {757, GoalMeasure::cures, 210004},
    {758, GoalMeasure::cures, 209005},
    {759, GoalMeasure::cures, 210005},
};

// Rounds down, so levels 2 and 3 average 2. The caller says what an empty list counts as, which
// also avoids dividing by zero.
double average(double sum, std::size_t number, double of_none) {
    return number ? std::floor(sum / static_cast<double>(number)) : of_none;
}

}  // namespace

const GoalKind* goalKind(int kind) {
    const auto* const found = std::ranges::find(kinds, kind, &GoalKind::kind);
    return found == std::end(kinds) ? nullptr : found;
}

// Kinds 731, 732 and 733 want 731 - 730 = 1, 2 and 3 stars, since their target tells the stage
// instead. A kind that the table lacks takes its target as it stands.
int neededFor(const GoalRow& goal, std::size_t part) {
    constexpr int no_star = 730;
    const GoalKind* const kind = goalKind(goal.tp[part]);
    return kind && kind->measure == GoalMeasure::stage_stars ? kind->kind - no_star : goal.target[part];
}

// Drops the last two digits of the target: 1203 gives stage 12.
int stageOf(const GoalRow& goal, std::size_t part) {
    return goal.target[part] / 100;
}

// A hospital with default values has base 1 and quality of about 0.7, so it scores floor(3 * 0.7 +
// 3 * 1) = 5.
long long hospitalScore(const Reputation& hospital) {
    double level_sum = 0, star_sum = 0, staff_part = 0;
    for (const int level : hospital.room_levels) level_sum += level;
    for (const auto& [kind, star] : hospital.staff) {
        star_sum += star;
        staff_part += kind < 40000 ? 1 : kind < 50000 ? 3 : 2;
    }
    const double stars = average(star_sum, hospital.staff.size(), 1);
    // 40 members with 3 stars on average add floor(40 * 3 * 0.02) = 2.
    staff_part += std::floor(static_cast<double>(hospital.staff.size()) * stars * 0.02);

    const double levels = average(level_sum, hospital.room_levels.size(), 0);
    // Rooms beyond 180 do not add to the number, yet their levels enter the average: 200 rooms of
    // level 2 give 180 + floor(180 * 2 * 0.05) = 198.
    const double rooms = std::min(180., static_cast<double>(hospital.room_levels.size()));
    const double room_part = rooms + std::floor(rooms * levels * 0.05) + hospital.statues;
    const double base = hospital.level + room_part + staff_part;

    // With few patients nobody knows yet how good it is.
    const double all = static_cast<double>(
        std::max(1LL, hospital.cured + hospital.died + hospital.left + hospital.sent_away));
    const double cured = static_cast<double>(hospital.cured) / all;
    // The share of cures counts for more as patients grow in number; at 1300 it weighs as much as
    // the fixed 0.7. With all of those cured, this is 0.5 / 1.1 + 0.5 * 0.7, about 0.80.
    const double quality = all / (all + 1300) / (1 + std::pow(10, -cured)) + 1300 / (all + 1300) * 0.7;
    // A death weighs twice, so this runs from 0 to 2 and 1 - lost from 1 down to -1.
    const double lost = static_cast<double>(2 * hospital.died + hospital.left + hospital.sent_away) / all;
    return static_cast<long long>(std::floor(3 * (base * quality) + 3 * (base * (1 - lost))));
}
