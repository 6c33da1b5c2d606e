// Which patients a hospital receives, and how many in a day.
#pragma once

#include "data/patients.h"
#include "server/player.h"

namespace server {

// Somebody with this disease comes to a hospital of this level.
bool comes(const Player& player, int disease);

// One more patient, or several, had this step of their care: 0 at the desk, then as data/care_rules.h counts
// them. False when no more can have come in a day.
bool countPatients(const Player& player, int step, int patients = 1);

// Somebody was cured: what that has taught, and what it would have with as many patients as usual.
void countLesson(const Player& player, std::int64_t experience, double at_usual_pace);
// What a cure teaches on average, with as many patients as usual.
std::int64_t usualLesson(const Player& player);

// How many may still come today.
int patientsLeft(const Player& player);
// So many have gone home.
void lowerQuota(const Player& player, int patients);
// So many more may come today.
void raiseQuota(const Player& player, int patients);

}  // namespace server
