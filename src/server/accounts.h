#pragma once

#include <cstdint>
#include <string>

#include "server/player.h"

namespace server {

// Somebody new with a new hospital, whom the server leads: nobody can log in to them.
PlayerId newPlayer(World& world);

// Until then, nobody logs in to the account that the player belongs to, and whoever tries reads why. A moment
// that has passed lets them in again. False for whom the server leads.
bool shutOut(const Player& player, std::int64_t until, const std::string& reason);
// Whether nobody can log in there before then.
bool staysOut(const Player& player, std::int64_t until);

// As it is stored; slow on purpose.
std::string newPassword(const std::string& words);
// For whoever has forgotten theirs. False when nobody has signed up with the name.
bool changePassword(World& world, const std::string& name, const std::string& hash);

// A damage of the file may have taken that they belong to nobody.
void keepFromAccounts(const Player& player);

}  // namespace server
