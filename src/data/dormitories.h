// The three dormitories: how large they can get, and what that costs in gems.
#pragma once

#include <algorithm>
#include <cstdint>

inline constexpr int dormitories = 3;
// A new one has two rooms with two beds each, and more can be added.
inline constexpr int first_dormitory_rooms = 2, most_dormitory_rooms = 5, beds_in_room = 2;
inline constexpr int dormitory_price = 120, dormitory_room_price = 250;

// Beds are numbered from 1, and rooms too.
constexpr int roomOfBed(int bed) {
    return (bed + 1) / beds_in_room;
}

// What so long in bed gives back, of energy and of morale: ten points a minute.
constexpr int recoveredInBed(std::int64_t seconds) {
    constexpr std::int64_t seconds_a_point = 6, whole_night = 3600;
    return static_cast<int>(std::min(seconds, whole_night) / seconds_a_point);
}
