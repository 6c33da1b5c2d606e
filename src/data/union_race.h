// The race of a week: how many unions run side by side, how many quests their members may take, and what more
// of them cost in gems.
#pragma once

#include <algorithm>
#include <cstddef>

inline constexpr std::size_t race_lanes = 5;
inline constexpr int quests_a_race = 16, super_quests_a_race = 60;
inline constexpr int another_quest_price = 20;

// Each further try costs more.
constexpr int anotherTryPrice(int tries_bought) {
    return 5 * (tries_bought + 1);
}

// For a place of the board that would open by itself after so many seconds.
constexpr int openPlacePrice(int seconds_left) {
    constexpr int seconds_a_gem = 240, most = 8;
    return std::min(most, (seconds_left + seconds_a_gem - 1) / seconds_a_gem);
}
