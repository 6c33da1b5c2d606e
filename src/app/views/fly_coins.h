#pragma once

#include <string>

#include "app/config/layers.h"
#include "engine/node.h"

// What the player is given flies from a point of the screen to where it is counted, one piece after the
// other. Gives the seconds until the first is there.
double flyTo(const engine::Node& counter, const std::string& picture, engine::Point from, int pieces,
             LayerType layer);

// Money has come in: some coins fly from a point of the screen to the player's counter, more for a larger
// amount.
void flyCoins(engine::Point from, long long amount);
