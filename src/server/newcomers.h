#pragma once

#include "server/player.h"

namespace server {

// A guest who only looks in for a moment leaves nothing for good: a stranger could come a thousand times.
// Called for each new hospital; some of those that were new three days ago, and were never played for a
// while, go. Whoever comes back to one begins anew.
void welcomeNewcomer(const Player& player);

// With all of its hospitals, and every way into it.
void forgetAccountOf(const Player& player);

}  // namespace server
