#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// Tells the player of each new achievement.
class AchievementNews : public SessionModule<AchievementNews> {
 public:
    AchievementNews();

 private:
    engine::Registration showing_;
};
