// What becomes of a player in unions while they aren't looking. Whoever plays hears it at once; everybody
// else finds it when they come back.
#pragma once

#include "server/union.h"

namespace server {

// By the letters that tell of them.
enum class UnionFate { sent_away = 10107, dissolved, taken_in, refused };
// Before the union itself may be gone.
void writeOfFate(const Player& player, UnionId home, UnionFate fate);

// The player leads the union from now on, or somebody else does, as the player has stayed away.
void tellWhoLeads(const Player& player, bool leads);

}  // namespace server
