#pragma once

#include <cstdint>

#include "server/player.h"

namespace server {

// What is left of bills that couldn't be paid. The next coins that are enough for it settle it.
std::int64_t debtOf(const Player& player);

}  // namespace server
