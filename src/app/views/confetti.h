#pragma once

#include "engine/geometry.h"

namespace engine {
class Node;
}

// A handful of it bursts out of this place, at most so far to each side, and sinks.
engine::Node& throwConfetti(engine::Node& sky, engine::Point from, engine::Size reach);
