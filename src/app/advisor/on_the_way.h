#pragma once

#include <set>

// What the player has seen to already, so that nobody need ask for it: the types of rooms that are being
// built, and of those for which research runs.
struct OnTheWay {
    std::set<int> rooms, research;
};

// In the player's own hospital, now.
OnTheWay whatIsOnTheWay();
