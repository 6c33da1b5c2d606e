#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// Tells the player of each new achievement with a plate at the lower edge of the screen, one after the other.
class AchievementNews : public SessionModule<AchievementNews> {
 public:
    void init();

 private:
    void showComplete();
    void open();

    engine::Handle<engine::Panel> plate_;
    engine::Registration ticking_;
};
