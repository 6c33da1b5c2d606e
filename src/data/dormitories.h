// The three dormitories: how large they can get, and what that costs in gems.
#pragma once

inline constexpr int dormitories = 3;
// A new one has two rooms with two beds each, and more can be added.
inline constexpr int first_dormitory_rooms = 2, most_dormitory_rooms = 5, beds_in_room = 2;
inline constexpr int dormitory_price = 120, dormitory_room_price = 250;

// Beds are numbered from 1, and rooms too.
constexpr int roomOfBed(int bed) {
    return (bed + 1) / beds_in_room;
}
