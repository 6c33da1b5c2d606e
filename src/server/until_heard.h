// What a game is told once: how a contest has ended, or what was paid by itself. Where the connection breaks
// before the player has seen it, they read it with the next one, and so does whoever was away.
#pragma once

#include <string_view>

#include "server/player.h"

namespace server {

// Gives the number with which the message is sent. Until the game has heard it, it is told `news` again,
// which says nothing of how things stand: that may have changed by then.
//
//     player.send("daily_quest_reward_resp", news, untilHeard(player, "daily_quest_reward_resp", news));
std::int64_t untilHeard(const Player& player, std::string_view message, const Value& news);
// It is so no longer.
void tellNoMore(const Player& player, std::string_view message);

}  // namespace server
