#pragma once

#include <functional>

#include "engine/node.h"

// Tells a tap on a node from a long press. The node goes on hearing its own touches.
struct LongPressControl {
    enum class Press { begin, ended };

    // A press counts as long after `hold` seconds, unless the finger has moved away before. A node has one
    // such handler: a second one is refused with false.
    static bool registerLongPressHandler(engine::Node& node, std::function<void(Press)> pressed,
                                         std::function<void()> tapped, double hold = 0.5);
};
