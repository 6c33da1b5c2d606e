#pragma once

#include "engine/node.h"

// Whether a finger means this thing: of all that stands on the map there, it is what one sees. Asked when the
// finger comes down, so that only one thing answers a tap.
bool isInFront(const engine::Node& thing, engine::Point screen);
