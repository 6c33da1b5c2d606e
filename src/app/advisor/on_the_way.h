#pragma once

#include <set>

// What the player has seen to already, so that nobody need ask for it: the types of rooms that are being
// built, and of those for which research runs.
struct OnTheWay {
    std::set<int> rooms, research;
    // These only have to be taken out of the warehouse.
    std::set<int> stored;
};

// In the player's own hospital, now.
OnTheWay whatIsOnTheWay();

// The types of rooms for whose opening, or research, it's worth a patient's while to stay.
std::set<int> whatOpensSoon();
