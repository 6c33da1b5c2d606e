// What the games are told of unions.
#pragma once

#include "server/union.h"

namespace server {

// Everything that the player's game shows of its own union; nothing for a player who belongs to none.
void sendUnion(const Player& player);
// How a member stands in the union, for anybody.
Value memberRecord(const Player& member);
Value membersRecord(World& world, UnionId id);

// Somebody has entered: no other union waits for them, and everybody hears of it.
void welcome(const Player& member, UnionId home);

// Says to all of them what has become of a member: "join", "quit", "kick", "promote", "removal", "transform".
// Whoever was sent away, by the sponsor, hears it as well.
void tellOfMember(const Player& member, UnionId home, const char* action, const Player* sponsor = nullptr);

}  // namespace server
