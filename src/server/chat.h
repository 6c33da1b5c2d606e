// What players say to each other: to everybody, and to their union.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "server/union.h"

namespace server {

// A line that only the server can write, to a union: it stands in the history as well.
void say(World& world, UnionId id, const Value& record);
// For those who read the chat later: what was said, or what has become of a member.
void remember(World& world, UnionId id, const Value& record);

// What everybody has heard since then, the last first.
struct Said {
    PlayerId speaker;
    std::int64_t time;
};
std::vector<Said> saidToWorld(World& world, std::int64_t since);
// A neighbour says one of the game's texts, which each player reads in the own language. `about` fills its
// gap.
void speakForTown(const Player& neighbour, int words, const std::string& about, std::int64_t time);
// A quest is done, a race begins or is over: all of them hear it, and can read it later.
void tellOfRace(World& world, UnionId id, const Value& news);
// What stands above all lines of their union, in their name.
void giveNotice(const Player& leader, const std::string& text);

// Nobody reads them any more.
void forgetLinesOf(const Player& player);

// Until then, the player says nothing to everybody. A moment that has passed lets them speak again.
void silence(const Player& player, std::int64_t until);

}  // namespace server
