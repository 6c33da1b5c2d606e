// What staff has learned: how to do its work in one type of room better.
#pragma once

#include <cstdint>

#include "data/staff.h"
#include "framework/value.h"
#include "server/player.h"

namespace server {

// Specialists bring a skill with them.
void bringSkill(const Player& player, std::int64_t member, const vexa_table_employee& kind);
// False when the member doesn't have it.
bool forgetSkill(const Player& player, std::int64_t member, int room);
// All skills of a member, by their room types, as they travel.
Value skillsOf(const Player& player, std::int64_t member);

}  // namespace server
