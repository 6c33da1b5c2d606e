#pragma once

#include "engine/node.h"

// Somebody or something on the map has brought the hospital money: the amount rises above it, and a few coins
// fly to the player's counter. `is_fee`: a badge tells of the booster that makes more of it.
void popMoney(engine::Node& node, engine::Point top, int amount, bool is_fee = false);
// Somebody is well, and pays: a handful of coins, and the amount written large on this heart.
void payHandful(engine::Node& heart, int amount);
