// What members do for the race: each takes a quest from the union's board, and hands it in.
#pragma once

#include "server/union.h"

namespace server {

// How somebody stands in the race of this week; and the points of all time.
struct Runner {
    int taken, bought, resets;
    std::int64_t week_points, points;
};
Runner runnerOf(const Player& player);

// A member has scored in the race, in so many more quests than had been taken: the union has the medals.
void countQuests(const Player& member, int taken, int score);

// A neighbour is seen at work on a quest, which takes so many seconds. It counts only with countQuests().
void showAtWork(const Player& member, std::int64_t seconds);

// The member's quest, as it travels; nothing without one.
Value questOf(const Player& player);

}  // namespace server
