// What runs for a while and makes something better or cheaper: the runes that a player uses, and the
// activities of an event.
#pragma once

#include <cstdint>
#include <vector>

#include "data/perks.h"
#include "server/player.h"

namespace server {

// How strong it is now, in percent: 100 where nothing runs. Those that are added to something rather than
// multiplied say what they add: 0 where nothing runs.
int rate(const Player& player, int boost);
// All that change the same thing, together.
Rate rate(const Player& player, const Perk& perk);

// The shortest time between two of a contest's patients since it began: a booster may have ended meanwhile.
int shortestArrivalPeriod(const Player& player, int frequency, std::int64_t begun);

struct Boost {
    int id;
    std::int64_t ends;
};
std::vector<Boost> running(const Player& player);

// Goes on for so long from now; one that runs already begins anew.
void start(const Player& player, int boost, int seconds);

}  // namespace server
