// What patients pay. The game runs the hospital and reports each step; the server works out what it is worth.
#pragma once

#include "server/player.h"

namespace server {

// The hospital has all rooms on the way to a cure, and the research for it.
bool hasCureFor(const Player& player, int disease);

// The player has paid gems to end a step at once: the next one may come as early.
void freeStep(const Player& player);

// Somebody is about to treat all who wait in line along with the patient: they pay together.
void treatsLine(const Player& player);

// Somebody has been cured who pays nothing and has come since then: the hospital learns as much from them as
// from others. False when the room and the member that the report names can't have had the time for it.
bool cureWithoutFee(const Player& player, const Value& report, std::int64_t since);

// Everybody in the hospital is new: what its rooms could have done before doesn't count any more.
void beginWork(const Player& player);
// The hospital has stood still for so long.
void rest(const Player& player, std::int64_t seconds);

}  // namespace server
