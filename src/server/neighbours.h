// The town: hospitals that the server leads itself, so that nobody is alone on it. Each is a player like
// others to every feature, but has no account: nobody can log in as one.
#pragma once

#include <vector>

#include "server/player.h"

namespace server {

bool isNeighbour(const Player& player);
// All of them.
std::vector<PlayerId> neighbours(World& world);

}  // namespace server
