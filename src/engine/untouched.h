/*
 * Asks the stage whether it is at rest.
 */
#pragma once

#include "engine/engine.h"
#include "engine/stage.h"

namespace engine {

inline bool isAtRest() {
    return stage().isAtRest();
}

}  // namespace engine
