#pragma once

#include "engine/engine.h"
#include "engine/stage.h"

namespace engine {

// The stage sees to it by itself.
inline void ignoreEarlyTaps(Node&) {}
inline bool isTooEarly(const Node& node) {
    return stage().isTooEarly(node);
}

}  // namespace engine
