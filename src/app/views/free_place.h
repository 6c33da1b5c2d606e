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

// Something that words should leave free, and how much that matters.
struct Matter {
    engine::Rect place;
    float weight;
    friend bool operator==(const Matter&, const Matter&) = default;
};
// The place, by its lower left corner, where something of this size hides as little as can be of what
// matters. Among those that are as good it is the nearest to `wished`, within one of the `rooms`.
engine::Point leastHiding(engine::Point wished, engine::Size size, const std::vector<engine::Rect>& rooms,
                          const std::vector<Matter>& matters);
// What is tapped on the screen now, and what else is said there; but for `seeker` and all that lies behind a
// window.
std::vector<Matter> controlsOnScreen(const engine::Node* seeker);
void addControls(const engine::Node& node, std::vector<Matter>& all);
