// Research, by which the treatment rooms learn to treat more diseases.
#pragma once

#include <optional>

#include "server/player.h"

namespace server {

// What a hospital has reached for a treatment room, a row of ResearchRow; 0 for all other rooms.
int researchOf(const Player& player, int room_type);
// How many levels of it have been researched here.
int levelsResearched(const Player& player, int room_type);

// Brings the end of the research that runs nearer, and tells how many seconds are left. Nothing when none
// runs.
std::optional<int> shortenResearch(const Player& player, int seconds);

}  // namespace server
