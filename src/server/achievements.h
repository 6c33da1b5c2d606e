// What others see of a player's achievements.
#pragma once

#include <cstdint>

#include "server/player.h"

namespace server {

std::int64_t achievementPoints(const Player& player);
// The picture that the player shows, by its number.
int faceOf(const Player& player);
void showFace(const Player& player, int face);

}  // namespace server
