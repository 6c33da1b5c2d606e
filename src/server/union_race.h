// The race of the week: five unions each, and whoever has the most medals.
#pragma once

#include <optional>

#include "server/union.h"

namespace server {

// The race that runs, or else the last one.
struct Race {
    std::int64_t begins, ends;
    bool runs;
};
std::optional<Race> presentRace(const World& world);
// The one in which the player's union takes part; nothing between two races.
std::optional<Race> raceFor(const Player& player);
// Whether there is one; without it the player is refused.
bool mayRace(const Player& player);
// What the union has won in it; nothing for one that doesn't take part.
std::optional<std::int64_t> medalsOf(World& world, UnionId id);

// What the player has won and not taken: gems for the union's place, and rewards of its milestones.
struct Prizes {
    bool place = false;
    int rewards = 0;
};
Prizes prizesFor(const Player& player);

// One of the town's unions runs wherever runners are missing, rather among those that are about as strong.
// `strength`: the medals that it wins in a race.
void runForTown(World& world, UnionId id, std::int64_t strength);
// It has become one of the players'.
void runForItself(World& world, UnionId id);

// A member has earned them, in a quest of the race that runs or has just ended. From now on they have a share
// in what the union wins there, wherever they go.
void winMedals(const Player& member, std::int64_t medals);

}  // namespace server
