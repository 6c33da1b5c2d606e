#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// Tells the player of each new achievement, one after the other.
class AchievementNews : public SessionModule<AchievementNews> {
 public:
    void begin();

 private:
    void showComplete();

    engine::Registration ticking_;
};
