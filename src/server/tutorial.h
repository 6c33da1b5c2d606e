#pragma once

#include "server/player.h"

namespace server {

// Whoever can't reach their first cure any more begins anew. Called before the login is answered: its answer
// tells the game which hospital it finds.
void helpOut(const Player& player);

}  // namespace server
