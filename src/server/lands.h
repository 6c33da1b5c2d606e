#pragma once

#include "data/map/tiles.h"
#include "server/feature.h"
#include "server/player.h"

namespace server {

// With the home land, which belongs to everybody.
int landsOpened(const Player& player);

// A hospital's ground with the lands that are open, and nothing on it.
Tiles openGround(const Player& player);
// With everything that stands there, but for what is being moved.
Tiles groundOf(const Player& player, const Moved& moved = {});

}  // namespace server
