#pragma once

#include <vector>

#include "engine/geometry.h"

namespace engine {
class Node;
}

// The place nearest to `wished` where something of this size lies within `room` and on nothing that is taken.
// Places are those of lower left corners. Where there is none, it lies within `room` all the same.
engine::Point freePlace(engine::Point wished, engine::Size size, const engine::Rect& room,
                        const std::vector<engine::Rect>& taken);

// So far from everything else, and from the edges.
constexpr float beside_others = 8;
// The screen below the numbers along its upper edge.
engine::Rect roomOverMap();
// What lies over the map and would take a tap there, but for what looks for its own place.
std::vector<engine::Rect> takenOverMap(const engine::Node* seeker = nullptr);
