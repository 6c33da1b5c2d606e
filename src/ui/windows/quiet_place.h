#pragma once

#include <vector>

#include "app/views/free_place.h"
#include "engine/geometry.h"

namespace engine {
class Node;
}

// The place for these words, by its lower left corner, where they lie over nothing that one reads or taps: no
// button, no clock of a building site, no sign, nobody who is being treated; and if it can be, nobody and
// nothing else. It is as near as can be to `wished`, within one of the `rooms`. Where there is none, they
// hide as little as can be. `others` matter too.
engine::Point quietPlace(const engine::Node& words, engine::Size size, engine::Point wished,
                         const std::vector<engine::Rect>& rooms, const std::vector<Matter>& others = {});
