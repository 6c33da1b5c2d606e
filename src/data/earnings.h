// Which money counts as earned: for goals, quests and achievements.
#pragma once

// By the reason that travels with it. What comes back to the player is none, and what they have bought.
constexpr bool isEarned(int reason) {
    constexpr int for_gems = 10, research_cancelled = 19, room_cancelled = 22, room_removed = 23, bought = 61;
    return reason != for_gems && reason != research_cancelled && reason != room_cancelled &&
           reason != room_removed && reason != bought;
}
