#pragma once

#include "data/map/tiles.h"
#include "server/player.h"

namespace server {

// A hospital's ground with the lands that are open, and nothing on it.
tiles openGround(const Player& player);

}  // namespace server
