#pragma once

#include "server/player.h"

namespace server {

// The others hear of it, and whoever leads them now. False for who belongs to none.
bool quitUnion(const Player& player);

}  // namespace server
