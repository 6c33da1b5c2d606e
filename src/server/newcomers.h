#pragma once

#include "server/player.h"

namespace server {

// A guest who looks in and does nothing leaves nothing for good: a stranger could come a thousand times.
// Called for each new hospital; some of those that were new a day ago and still are go, and whoever comes
// back to one begins where they left off, with the next.
void welcomeNewcomer(const Player& player);

}  // namespace server
