// What others see of a player's achievements.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "server/player.h"

namespace server {

std::int64_t achievementPoints(const Player& player);
// The place among all players, from 1; nothing for who has no points, or stands beyond the first 500.
std::optional<int> achievementRank(const Player& player);
// When it was achieved; nothing before that.
std::optional<std::int64_t> achievedAt(const Player& player, int achievement);
// The picture that the player shows, by its number.
int faceOf(const Player& player);
void showFace(const Player& player, int face);

}  // namespace server
