#pragma once

#include "engine/node.h"

// What is gained or lost on the map rises from there and fades away, in so many seconds.
constexpr double rising_seconds = 1.6;

// `what` stands where it begins. It is as large as this box, counted from its own place. Two that rise from
// the same spot stand one over the other.
void riseFromMap(engine::Node& what, engine::Rect box, double after = 0);
