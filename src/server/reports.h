// What a game tells of its hospital. After a lost connection it tells once more what may not have been heard.
#pragma once

#include "server/player.h"

namespace server {

// False when this report has been heard already. Whatever carries no number is news.
bool isNews(const Player& player, const Value& request);

}  // namespace server
