// What boxes hold.
#pragma once

#include "server/player.h"

namespace server {

struct Prize {
    int item, number;
};

// Any piece of this grade.
int anyGear(const Player& player, int grade);
// Of those that work for up to an hour, or of those for half a day or longer.
int anyBooster(const Player& player, bool big);

}  // namespace server
