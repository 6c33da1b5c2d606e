#pragma once

#include <functional>

#include "engine/geometry.h"

namespace engine {
class Node;
}

// The moment that the player has worked for: they claim what this card shows, right after this call. Their
// button is off at once. When the server has paid, a stamp falls, and what it pays flies from there
// (RewardAnimate); what it refuses is never stamped. The card is still seen for a moment and then drawn from
// the pile, whatever has taken its place; nobody who taps on waits for that.
//
// Where one tap claims several cards, `is_paid` says of each what the server has answered.
void stampClaimed(engine::Node& card, std::function<bool()> is_paid = nullptr);
// For what stays as it is: only the stamp falls, and stays.
engine::Node& stamp(engine::Node& card, engine::Point place);
