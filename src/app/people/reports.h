#pragma once

#include "hospital/hospital.h"

enum class AchievementGoal : int;

// Tells the server what it must know of the hospital: who was treated, who left, where the staff is. It works
// out what that is worth by itself.
void reportToServer(const std::vector<hospital::Happening>& happenings);

// Somebody was woken, a fire put out, a cloud waved away. In a challenge or an emergency there is no end of
// these, so there they are no achievement.
void countHelp(AchievementGoal goal);
