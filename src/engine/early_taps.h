#pragma once

#include "engine/node.h"

namespace engine {

// A finger that comes down on what has just appeared meant what was there before.

// For half a second from now, neither this node nor what stands in it takes a touch, nor does what lies
// below.
void ignoreEarlyTaps(Node& appeared);
// The same, from now on, for each thing below this node that appears by itself or moves.
void ignoreEarlyTapsBelow(Node& board);
// What has just been tapped there may go with that, or be covered until an answer comes, which may be sooner
// than the second of two quick taps: that one means nothing else. The stage sees to it for all that doesn't
// stand on the map.
void ignoreSecondTap(const Handle<>& tapped, Point position);
// Whether a finger that came down there now would be ignored.
bool isTooEarly(Point position);
bool isTooEarly(const Node& node);

}  // namespace engine
