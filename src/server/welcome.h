#pragma once

#include <cstdint>

#include "server/player.h"

namespace server {

// When the player was last here: now, for who plays.
std::int64_t lastSeen(const Player& player);
// Of whoever is just coming: for how many seconds they were away. They are here now.
std::int64_t comeBack(const Player& player);

}  // namespace server
