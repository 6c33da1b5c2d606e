// What boxes hold.
#pragma once

#include <cstdint>
#include <vector>

#include "server/player.h"

namespace server {

struct Prize {
    int item, number;
};

// The player has opened something: for the message that shows what was in it. Should the connection break
// just then, they see it with the next one (until_heard.h).
std::int64_t untilSeen(const Player& player, const std::vector<Prize>& prizes);

// Any piece of this grade.
int anyGear(const Player& player, int grade);
// Of those that work for up to an hour, or of those for half a day or longer.
int anyBooster(const Player& player, bool big);

}  // namespace server
