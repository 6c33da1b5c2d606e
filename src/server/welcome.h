#pragma once

#include <cstdint>

#include "server/player.h"

namespace server {

// When the player was last here: now, for who plays.
std::int64_t lastSeen(const Player& player);

}  // namespace server
