// What members give their union, and what it becomes by that.
#pragma once

#include "data/unions.h"
#include "server/union.h"

namespace server {

// A member has done something for the union: it counts for both. `number` says how much of it: the quest's
// points, the medals, gems or patients. Nothing for a player without a union.
void contribute(const Player& member, UnionGift gift, std::int64_t number);

// Towards the next level.
struct UnionPurse {
    std::int64_t experience, gems;
};
UnionPurse purseOf(World& world, UnionId id);

// Everything that the next level takes has been given. Any member may then raise the union.
bool mayRise(const Player& member);
void raise(const Player& member);

// A key is due: 1 is iron, 2 silver, 3 gold. The player finds it when the game asks.
void oweKey(const Player& player, int kind);

}  // namespace server
