// What game and server know of the season pass: its levels, its prices, and what its rewards are.
#pragma once

#include <cstdint>

#include "data/day.h"
#include "data/shops.h"

namespace season_pass {

inline constexpr int levels = 40, points_for_level = 300;
// Its building opens with this level of the hospital. What was done before counts.
inline constexpr int from_level = 14;
// In gems.
inline constexpr int level_price = 30, premium_price = 2080;
inline constexpr int seconds_a_week = 7 * seconds_a_day, weeks = 8;

// As requests name them.
enum class Track { premium = 1, normal = 2 };
inline constexpr Track tracks[] = {Track::premium, Track::normal};

// What a level gives on a track: a kind of reward, how many of it, and its picture below img/.
struct Reward {
    int kind = 0;
    int number = 0;  // 0: nothing
    std::string_view picture;
};
Reward rewardOf(Track track, int level);

// Of gear and boosters any, which the server draws.
namespace kind {
inline constexpr int yellow_gear = 1, red_gear = 2, black_gear = 16, small_booster = 9, big_booster = 10,
                     staff = 20, gems = 5, crystals = 21;
}
// What a kind is; 0 for one of many.
int itemOf(int kind);

}  // namespace season_pass
