#pragma once

#include "engine/node.h"

namespace engine {

// What many things stand on, such as a map. A touch is for one of them: the first that claims it. If that one
// doesn't swallow it, the ground hears of it too, and can be dragged from there.
class Ground : public Node {};

}  // namespace engine
