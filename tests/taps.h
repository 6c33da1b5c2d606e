#pragma once

#include "engine/node.h"
#include "engine/stage.h"

// A finger taps the screen there, or the middle of something on it.
inline void tap(engine::Point place) {
    for (const auto phase : {engine::Touch::Phase::began, engine::Touch::Phase::ended})
        engine::stage().touch(0, phase, place);
}
inline void tap(const engine::Node& node) {
    tap(node.toScreen({node.size().width / 2, node.size().height / 2}));
}
