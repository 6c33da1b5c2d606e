// How many patients a hospital receives in a day.
#pragma once

#include "server/player.h"

namespace server {

// One more ordinary patient, or several, went home cured. False when no more can have come in a day.
bool countCured(const Player& player, int patients);

}  // namespace server
