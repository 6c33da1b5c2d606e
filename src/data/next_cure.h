#pragma once

#include <set>
#include <vector>

// What a hospital lacks for its next cure, once it may have given up the rooms and people of the first one.
struct NextCure {
    std::vector<int> rooms;        // of the first ones; later ones do without them, but not without a desk
    std::vector<int> professions;  // one nurse is enough for all rooms
};
// Of what a hospital of this level has: the types of its rooms, wherever they are, and the professions of its
// staff.
NextCure missingForNextCure(int level, const std::set<int>& room_types, const std::set<int>& professions);
