#pragma once

#include <vector>

#include "engine/node.h"

// Where more of an item can be had.
struct ItemWays {
    // Whose cure may leave it behind, by the ids of the diseases.
    std::vector<int> patient;
    // The lucky wheel has it.
    bool spin = false;
    // Only boxes have it.
    bool box = false;
};
ItemWays waysTo(int item);

// Tells the player, in front of the window that asks.
struct WaysToItem {
    static void tell(int item, engine::Node& window);
};
