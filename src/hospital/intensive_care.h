// A bed for whoever has little time left: there it runs backwards.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Whether a patient can be sent there now: outside, or waiting in a line.
bool canSendToIcu(const Hospital& hospital, const Person& patient);
// Sends it to the nearest bed that will be free. When there is none, the player is told, unless nobody asked.
bool findIcuPath(Hospital& hospital, Id patient, bool silently = false);
// Its time there is over, or the player has paid for the rest: it lacks nothing.
void patientOverFromIcu(Hospital& hospital, Person& patient);
// The player ends a stay.
void icuStop(Hospital& hospital, Id patient);

bool isInIcu(const Hospital& hospital, const Person& patient);
// Once a second: every tenth does whoever lies there good.
void icuRecover(Hospital& hospital);

}  // namespace hospital
