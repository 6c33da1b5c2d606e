#pragma once

#include "server/player.h"

namespace server {

// Gems for what the hospital has earned while the player was away: they get it twice. False when nothing
// waits, when it has been doubled before, or when the gems are missing.
bool doubleEarnings(const Player& player);

}  // namespace server
