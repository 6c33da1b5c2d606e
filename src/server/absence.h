#pragma once

#include <cstdint>
#include <optional>

#include "server/player.h"

namespace server {

// Gems for what the hospital has earned while the player was away: they get it twice. False when nothing
// waits, when it has been doubled before, or when the gems are missing.
bool doubleEarnings(const Player& player);

// The coins that it has earned then, until they are taken; nothing for whoever wasn't away.
std::optional<std::int64_t> coinsOfAbsence(const Player& player);

}  // namespace server
