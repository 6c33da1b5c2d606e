// How the player runs the hospital.
#pragma once

#include "server/player.h"

namespace server {

// How many patients the player has wanted while those were coming who are treated now (data/crowd.h).
double countedPace(const Player& player);

}  // namespace server
