#pragma once

#include "server/player.h"

namespace server {

// Every fifty likes are worth a reward.
inline constexpr int reward_for_likes = 5000;
// What a like that counts for it is about: Deed::like_received.
inline constexpr int from_a_player = 1;
// Whether one of them has ever liked the other's hospital.
bool hasLiked(const Player& player, const Player& owner);
// The likes for which a reward is due, which is promised with this; 0 when none is.
int promiseLikesReward(const Player& player);

}  // namespace server
