#pragma once

#include "engine/node.h"

// What is gained or lost on the map rises from there and fades away, in so many seconds.
constexpr double rising_seconds = 1.6;

// `what` stands on the head, or the roof, over which it rises, and is as large as this box, counted from its
// own place. It comes to rest where it covers no face, and nothing else that was gained there.
void riseFromMap(engine::Node& what, engine::Rect box, double after = 0);
