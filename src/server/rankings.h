#pragma once

#include "server/player.h"

namespace server {

// Gives the hospital its places in all rankings, once it is large enough for them.
void rank(const Player& player);
// Whether any list leads to another hospital.
bool isAnybodyElseRanked(const Player& player);

}  // namespace server
