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
// What the union has won in it; nothing for one that doesn't take part.
std::optional<std::int64_t> medalsOf(World& world, UnionId id);

// A member has earned them. They count while the race runs.
void winMedals(const Player& member, std::int64_t medals);

}  // namespace server
