#pragma once

#include <deque>

#include "server/player.h"

namespace server {

// A guest who only looks in for a moment leaves nothing for good: a stranger could come a thousand times.
// Called for each new hospital; some of those that were new three days ago, and were never played for a
// while, go. Whoever comes back to one begins anew.
void welcomeNewcomer(const Player& player);

// Of these, the oldest first, one is forgotten at once that was never played for a while, with its account.
// False when there is none. Those that were played are forgotten only in the list.
bool forgetOnePassing(World& world, std::deque<PlayerId>& newcomers);

// With all of its hospitals, and every way into it.
void forgetAccountOf(const Player& player);

}  // namespace server
