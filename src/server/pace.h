// How often something that only the game sees can have happened.
#pragma once

#include <string_view>

#include "server/player.h"

namespace server {

// True when it may have happened once more: it takes so many seconds, and up to so many times can have been
// saved up.
bool keepsPace(const Player& player, std::string_view what, double seconds, int saved = 1);

}  // namespace server
