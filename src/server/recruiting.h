// Who looks for work, and what hiring costs.
#pragma once

#include "server/player.h"

namespace server {

struct Wages {
    int lowest, highest;
};
// What those want who have the fewest stars of all who look for work at the player's level.
Wages leastWages(const Player& player);

// Others look for work at once, not only with the next hour. But nobody loses those whom they have paid for.
void bringApplicants(const Player& player);

}  // namespace server
