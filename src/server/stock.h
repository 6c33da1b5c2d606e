// Goods of which a player has a number in the bag: runes, handcuffs, socks and the boxes of the stages.
#pragma once

#include "framework/value.h"
#include "server/player.h"

namespace server {

std::int64_t inStock(const Player& player, int item);

// As they travel: how many of each item, without the boxes, and how many of each box.
Value stockOf(const Player& player);
Value boxesOf(const Player& player);

}  // namespace server
