// What a hospital's past and present come to, for all who set it a goal.
#pragma once

#include "server/player.h"

namespace server {

// Of a disease, or of all of them for 0: how many patients have left, and in hundredths of a percent how many
// of them cured.
std::int64_t patientsGone(const Player& player, int disease = 0);
int cureRate(const Player& player, int disease = 0);

// With its extra prestige.
std::int64_t scoreOf(const Player& player);

}  // namespace server
