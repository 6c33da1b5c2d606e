#pragma once

#include <string_view>

#include "server/player.h"

namespace server {

// Over the hospital's door. The next one costs gems.
void setName(const Player& player, std::string_view name);

}  // namespace server
