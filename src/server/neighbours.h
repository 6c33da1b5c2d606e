// The town: hospitals that the server leads itself, so that nobody is alone on it. Each is a player like
// others to every feature, but has no account: nobody can log in as one.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "server/player.h"

namespace server {

// The one of this row, if it lives here.
std::optional<PlayerId> neighbour(World& world, int number);
// All of them.
std::vector<PlayerId> neighbours(World& world);
// The same, those with the largest hospitals at that time first.
std::vector<PlayerId> neighboursBySize(World& world, std::int64_t time);
// For places that no player takes: those whose level is nearest to this one. What they reach in a contest
// says rivals.h.
std::vector<PlayerId> neighboursAround(World& world, int level, std::size_t most);

}  // namespace server
