// What a hospital has from the expansion store.
#pragma once

#include "server/player.h"

namespace server {

inline constexpr int inspector_expansion = 1004, thief_expansion = 1005;

bool ownsExpansion(const Player& player, int expansion);

}  // namespace server
