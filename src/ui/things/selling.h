#pragma once

#include "app/things/belongings.h"

namespace engine {
class Node;
}

// Both stand over the bag, and wait for the player.

// How many of a stack are sold?
void showSellStack(engine::Node& bag, const BagItem& item);
// All equipment below a grade.
void showSellGear(engine::Node& bag);
