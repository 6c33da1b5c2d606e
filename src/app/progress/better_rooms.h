// What the hospital learns by its rooms and by whoever works there, in figures that compare.
#pragma once

#include <optional>
#include <string>

// How much more a hundred patients bring once the room has its next level: by how many of them come by and
// are cured, and by the stars of whoever works there. 0 while another room of its kind is better.
long long gainFromUpgrade(const std::string& room_id);

// What each cure brings by this room: 0 while another one of its kind is better.
int experienceBy(const std::string& room_id);

// What each cure brings by somebody where they work, and how much more with the next star.
struct StarWorth {
    int now = 0, next = 0;
};
StarWorth worthOfStars(const std::string& member_id);

// The upgrade that brings most for its price.
struct BestUpgrade {
    std::string room_id;
    int kind = 0;  // of the room
};
// Of one kind of room, or of all. With `money`: what can begin now and costs no more. Otherwise also what
// opens with one of the next levels, if there is nothing else.
std::optional<BestUpgrade> bestUpgrade(std::optional<long long> money = {}, int kind = 0);
