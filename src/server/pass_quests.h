// The quests of the season pass: what a player does anyway, counted from the day on which a quest comes.
#pragma once

#include <string>

#include "framework/value.h"
#include "server/player.h"

namespace server {

// The season is over. The score of those that were finished and not collected.
int dropPassQuests(const Player& player);
// Those of this week come, and what is left of the last one stays.
void dealPassQuests(const Player& player, int week);
// What hangs there, as the game is told.
std::string passQuests(const Player& player);
// The one at this place of the list, as a request names it. Its score, or 0 where none is finished. For
// whoever has missed a week another one takes its place, until all of the season so far have come.
int collectPassQuest(const Player& player, const Value& place, int week);

}  // namespace server
