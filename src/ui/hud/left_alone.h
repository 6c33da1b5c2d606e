#pragma once

#include "engine/node.h"
#include "engine/registration.h"

// Says why nobody comes any more, for as long as the player touches nothing.
class LeftAlone {
 public:
    LeftAlone();

 private:
    void look();

    engine::Handle<> plate_;
    engine::Registration looking_;
};
