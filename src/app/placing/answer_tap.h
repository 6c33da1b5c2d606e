#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/action.h"
#include "engine/node.h"

// Something on the map feels the tap, and answers in the very next frame: by then the tap has closed what was
// open before. What stands around it keeps still.
inline void answerTap(engine::Node& thing, float grows, std::function<void()> answer) {
    constexpr double a_part = 0.025;
    std::vector<engine::Action> pulse;
    for (const float part : {0.6f, 1.f, 0.9f, 0.7f, 0.45f, 0.2f, 0.f}) {
        pulse.push_back(
            engine::call([&thing, scale = 1 + part * (grows - 1)] { thing.setDrawnScale(scale); }));
        pulse.push_back(engine::wait(a_part));
    }
    thing.run(inSequence(std::move(pulse)));
    thing.run(engine::call(std::move(answer)));
}
