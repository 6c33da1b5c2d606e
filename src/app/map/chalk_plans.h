#pragma once

#include <array>
#include <iterator>

#include "data/map/plots.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Where a hall is still empty, the builders have drawn the rooms to come on its floor, hung flags around one
// of them, and left some of their things there. A plan goes as soon as anything stands on it, and takes no
// tap.
class ChalkPlans : public SessionModule<ChalkPlans> {
 public:
    void begin();

 private:
    void look();

    struct OnFloor {
        engine::Handle<> plan, things, flags;
    };
    std::array<OnFloor, std::size(home_plots) + std::size(later_plots)> plots_;
    engine::Registration looking_;
};
