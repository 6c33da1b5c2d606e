#pragma once

#include "engine/action.h"
#include "engine/node.h"

// From far up the road into its bay beside it.
inline engine::Action intoItsBay(engine::Node& van, engine::Point bay, double seconds) {
    constexpr engine::Point far_up{-679, 380}, before_the_bay{-39, 60};
    constexpr double turns_in = 0.2;
    van.setPosition(bay + far_up);
    return engine::sequence(engine::moveTo(seconds * (1 - turns_in), bay + before_the_bay),
                            engine::moveTo(seconds * turns_in, bay).eased(engine::Ease::sineOut));
}
