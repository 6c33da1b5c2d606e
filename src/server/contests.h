// What a player's hospital competes in at the moment.
#pragma once

#include "data/care_rules.h"
#include "server/player.h"

namespace server {

Contest contestOf(const Player& player);

}  // namespace server
