#pragma once

#include <cstdint>

#include "server/player.h"

namespace server {

// Whether a member of staff sleeps in a dormitory.
bool isInBed(const Player& player, std::int64_t member);

}  // namespace server
