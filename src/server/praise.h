#pragma once

#include "server/player.h"

namespace server {

// What a grateful patient gives: coins or experience, as the player has chosen.
void rewardPraise(const Player& player, int item);

}  // namespace server
