#pragma once

#include "server/player.h"

namespace server {

// How many pieces lie on the floor.
int litterOf(const Player& player);

void sweepAll(const Player& player);

}  // namespace server
