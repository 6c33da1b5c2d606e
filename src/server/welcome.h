#pragma once

#include <cstdint>

#include "data/day.h"
#include "server/player.h"

namespace server {

// When the player was last here: now, for who plays.
std::int64_t lastSeen(const Player& player);
// Whoever stays away for longer has stopped playing.
inline constexpr std::int64_t longest_absence = 30 * seconds_a_day;
// Of whoever is just coming: for how many seconds they were away. They are here now.
std::int64_t comeBack(const Player& player);

}  // namespace server
