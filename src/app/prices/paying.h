#pragma once

#include <cstdint>
#include <functional>

#include "app/agreement.h"

// Asked before anything is bought. It only asks: the server checks once more, and takes what it costs.

// Whether the player has so many gems. If not, a box says how many are missing.
bool hasGems(std::int64_t gems);

// Whether a newcomer who pays so much for something else can still open the first rooms: without them nobody
// is cured, and no coin comes in.
bool leavesEnough(std::int64_t coins);
// The same, and tells the player if not.
bool canSpare(std::int64_t coins);

// What nobody gets back, and takes more than half of the coins, is bought with a second tap: the first one
// asks for it.
//
//     if (isMeant(price.money)) afford(price, ...);
bool isMeant(std::int64_t coins);

// Goes on with `buy` when the player can pay, and can spare it. Coins that are missing are offered for gems
// first: if the player agrees, `in_gems` is true, and the request has to say so.
void afford(const Price& price, std::function<void(bool in_gems)> buy);
// The same for what the tutorial asks for: nothing is spared for that.
void affordFirst(const Price& price, std::function<void(bool in_gems)> buy);
