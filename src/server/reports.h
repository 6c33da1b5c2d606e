// What a game tells of its hospital. After a lost connection it tells once more what may not have been heard.
#pragma once

#include "server/player.h"

namespace server {

// False for a report that has been heard already.
bool isNew(const Player& player, const Value& request);

}  // namespace server
