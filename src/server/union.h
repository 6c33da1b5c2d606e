// What a player's union does for its members.
#pragma once

#include <cstdint>
#include <optional>

#include "server/player.h"

namespace server {

struct Union {
    std::int64_t id;
    int level;
};
// Nothing for a player who belongs to none.
std::optional<Union> unionOf(const Player& player);

}  // namespace server
