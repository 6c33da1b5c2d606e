#pragma once

#include <map>
#include <set>
#include <vector>

// What a hospital lacks for its next cure.
struct NextCure {
    std::vector<int> rooms;     // of the first ones
    std::map<int, int> people;  // how many of each profession

    long long priceOfRooms() const;
    int headcount() const;
};

// What it has: the types of its rooms, and how many there are of each profession.
struct RoomsAndStaff {
    std::set<int> rooms;
    std::map<int, int> people;
};
// The very first cure takes all of the first rooms, with somebody in each. Whoever has given them up later
// does with one nurse for all, and needs only the desk where later rooms can cure somebody.
NextCure missingForNextCure(const RoomsAndStaff& there, int hospital_level, bool is_first);
