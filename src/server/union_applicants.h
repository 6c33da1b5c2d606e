// Who would like to belong to a union, who may not, and who has come and gone.
#pragma once

#include "server/union.h"

namespace server {

// Whoever has applied, by their ids.
Value applicantsOf(World& world, UnionId id);
bool hasApplied(const Player& player, UnionId id);
// Taken in, refused, or in another union by now: whoever reads the list is told.
void forgetApplication(const Player& player, UnionId id);
void forgetApplications(const Player& player);

bool isBanned(const Player& player, UnionId id);
void ban(const Player& player, UnionId id);
// The ban list, and who came and went: each deputy may have them open.
void showNewLists(World& world, UnionId id);

enum class Passage { came = 1, went };
void writeDown(const Player& player, UnionId id, Passage passage);
// All members hear of each: whoever went may come back after some minutes.
bool hasJustLeft(const Player& player, UnionId id);

}  // namespace server
