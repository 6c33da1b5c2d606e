// What game and server know of the tournament: its doors, its boxes, and where the places of a group lead.
#pragma once

#include <array>
#include <cstddef>

namespace tournament {

inline constexpr int from_level = 20, retry_price = 5;

// Behind each door come so many patients. Each door is harder than the one before, and worth more.
inline constexpr int patients_behind = 100;
struct Door {
    int seconds;
    int points;  // for everybody who goes home cured
};
inline constexpr std::array<Door, 3> doors = {{{1200, 10}, {1080, 12}, {960, 14}}};
constexpr const Door& behind(int door) {
    return doors.at(static_cast<std::size_t>(door - 1));
}

// Of all three doors together, and what a box takes: the best one last.
inline constexpr int most_points = 3600;
inline constexpr std::array boxes = {2170, 2850, 3500};

inline constexpr int tiers = 5, places_in_a_group = 50, last_who_rises = 15, first_who_falls = 31;

}  // namespace tournament
