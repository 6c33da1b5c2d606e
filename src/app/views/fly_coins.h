#pragma once

#include "engine/geometry.h"

// Money has come in: some coins fly from a point of the screen to the player's counter, more for a larger
// amount.
void flyCoins(engine::Point from, long long amount);
