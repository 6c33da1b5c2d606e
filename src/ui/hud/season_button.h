#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"

// The short way to the event of the season, while there is something to do in it. A mark says that it is
// over, and that something is left to spend.
class SeasonButton {
 public:
    explicit SeasonButton(engine::Panel& hud);

 private:
    void show();

    engine::Handle<engine::Panel> hud_;
    std::vector<engine::Registration> listening_;
};
