// What becomes of a player in unions while they may not be looking.
#pragma once

#include "server/union.h"

namespace server {

// By the letters that tell of them.
enum class UnionFate { sent_away = 10107, dissolved, taken_in, refused };
// Before the union itself may be gone.
void writeOfFate(const Player& player, UnionId home, UnionFate fate);

// The player leads the union from now on, or somebody else does, as the player has stayed away.
void tellWhoLeads(const Player& player, bool leads);
// They have given it away again.
void forgetWhoLeads(const Player& player);

}  // namespace server
