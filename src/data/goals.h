// What the goals of the hospital count, and the score that a hospital has: the game shows both as they grow,
// the server decides.
#pragma once

#include <cstddef>
#include <vector>

struct GoalRow;

// What stands in tp of GoalRow.
enum class GoalMeasure {
    // Counted from the moment the goal begins.
    perfect_emergencies,
    money_earned,
    cures,  // of one disease, or of any
    big_boxes,
    union_quests,
    union_points,
    // What the player has, whenever it came.
    three_star_stages,
    stage_stars,
    level,
    money,
    cures_ever,  // of one disease, or of any
    cure_rate,   // likewise, in hundredths of a percent
    score,
    staff,
};

struct GoalKind {
    int kind;
    GoalMeasure measure;
    int disease = 0;
};
// Null for a kind that nothing counts.
const GoalKind* goalKind(int kind);

// What a part of a goal takes. Of a challenge, which stageOf() tells, one, two or three stars are wanted.
int neededFor(const GoalRow& goal, std::size_t part);
int stageOf(const GoalRow& goal, std::size_t part);

// Such goals travel with their count, the others only say whether they are reached: 1. Until then, a cure
// rate says how far it is.
constexpr bool isCounted(GoalMeasure measure) {
    return measure <= GoalMeasure::stage_stars;
}

// What a hospital is worth in the eyes of others, before its extra prestige.
struct Reputation {
    int level = 1;
    std::vector<int> room_levels;
    int statues = 0;
    struct Member {
        int kind, star;
    };
    std::vector<Member> staff;
    long long cured = 0, died = 0, left = 0, sent_away = 0;
};
long long hospitalScore(const Reputation& hospital);
