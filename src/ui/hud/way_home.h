#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"

// The button that leads back to the hospital. It is there while nothing of it is on the screen.
class WayHome {
 public:
    explicit WayHome(engine::Panel& hud);

 private:
    void look();

    engine::Handle<engine::Panel> hud_;
    engine::Registration looking_;
};
