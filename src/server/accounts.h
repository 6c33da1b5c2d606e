#pragma once

#include "server/player.h"

namespace server {

// Somebody new with a new hospital, whom the server leads: nobody can log in to them.
PlayerId newPlayer(World& world);
// A damage of the file may have taken that they belong to nobody.
void keepFromAccounts(const Player& player);

}  // namespace server
