// What patients pay. The game runs the hospital and reports each step; the server works out what it is worth.
#pragma once

#include "server/player.h"

namespace server {

// The player has paid gems to end a step at once: the next one may come as early.
void freeStep(const Player& player);

// Somebody is about to treat all who wait in line along with the patient: they pay together.
void treatsLine(const Player& player);

}  // namespace server
