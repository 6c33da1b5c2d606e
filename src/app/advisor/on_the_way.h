#pragma once

#include <map>
#include <set>

// What the player has seen to already, so that nobody need ask for it: the types of rooms that are being
// built, and the level that research is about to reach, by room type.
struct OnTheWay {
    std::set<int> rooms;
    std::map<int, int> research;
};

// In the player's own hospital, now.
OnTheWay whatIsOnTheWay();
