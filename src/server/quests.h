// The main line of quests: one at a time, each with something for the next step.
#pragma once

#include "data/quests.h"
#include "server/player.h"

namespace server {

// Whether that is what the present one still waits for.
bool isAskedFor(const Player& player, QuestGoal goal);

}  // namespace server
