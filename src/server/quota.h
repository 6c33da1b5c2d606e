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

// Somebody was cured, and that taught so much.
void countLesson(const Player& player, std::int64_t experience);
// What a cure has taught on average, on the last day with one.
std::int64_t lastLesson(const Player& player);

// How many may still come today.
int patientsLeft(const Player& player);
// So many have gone home.
void lowerQuota(const Player& player, int patients);
// So many more may come today.
void raiseQuota(const Player& player, int patients);

}  // namespace server
