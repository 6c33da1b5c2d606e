#pragma once

#include "engine/geometry.h"

namespace engine {

class Node;

// A finger that comes down on what has just appeared meant what was there before.

// For half a second from now, neither this node nor what stands in it takes a touch, nor does what lies
// below.
void ignoreEarlyTaps(Node& appeared);
// A button has gone with a tap on it there: for a moment, the second of two quick ones means nothing else.
void ignoreSecondTap(Point tapped);
// Whether a finger that came down there now would be ignored.
bool isTooEarly(Point position);
bool isTooEarly(const Node& node);

}  // namespace engine
