#pragma once

#include "engine/node.h"

namespace engine {

// What many things stand on, such as a map. A touch is for one of them: the first that claims it. If that one
// doesn't swallow it, the ground hears of it too, and can be dragged from there.
class Ground final : public Node {};

// What lies over it without standing there, such as the buttons around one of those things.
class OverGround : public Node {};

}  // namespace engine
