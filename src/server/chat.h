// What players say to each other: to everybody, and to their union.
#pragma once

#include <string>

#include "server/union.h"

namespace server {

// A line that only the server can write, to a union: it stands in the history as well.
void say(World& world, UnionId id, const Value& record);
// For those who read the chat later: what was said, or what has become of a member.
void remember(World& world, UnionId id, const Value& record);
// A quest is done, a race begins or is over: all of them hear it, and can read it later.
void tellOfRace(World& world, UnionId id, const Value& news);
// What stands above all lines of their union, in their name.
void giveNotice(const Player& leader, const std::string& text);

// Until then, the player says nothing to everybody. A moment that has passed lets them speak again.
void silence(const Player& player, std::int64_t until);

}  // namespace server
