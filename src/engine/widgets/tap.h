#pragma once

#include <functional>

#include "engine/node.h"

namespace engine {

// Lets something that is no button answer a tap as a button does: it swells a little under the finger, and
// sounds. From what doesn't swallow touches, a finger may drag the map as well: then it is no tap.
void onTap(Node& node, std::function<void()> tapped);
// The same for a part of something that swells whole.
void onTap(Node& part, Node& whole, std::function<void()> tapped);

}  // namespace engine
