// What a player's hospital competes in at the moment, and the patients who come for it. Each contest is a
// feature of its own, which says what it `.brings`.
#pragma once

#include "data/care_rules.h"
#include "server/feature.h"
#include "server/player.h"

namespace server {

Contest contestOf(const Player& player);

// One who says to have come for this has gone home. False for an ordinary patient, whatever the game says.
bool countForContest(const Player& player, PatientEvent event, const WentHome& patient);

// How many such patients the hospital can have seen today.
int contestPatients(const Player& player);

}  // namespace server
