// Seats, drinks and whatever else stands about for patients.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// --- Devices, as their owner knows them.

Id placeDevice(Hospital& hospital, int type, TileRect footprint, int energy = 0);
// Lifted, stored or gone: whoever used it stands up.
void loseDevice(Hospital& hospital, Id device);

// --- Who uses them.

// What one does for whoever uses it; a seat does so every ten seconds.
Needs goodOf(DeviceKind kind);
// A device that nobody uses finds somebody nearby who needs it.
void findUser(Hospital& hospital, Device& device);
void patientStartWorkOnDevice(Hospital& hospital, Person& patient);
// It has done its good; the patient goes back to where it stood in line.
void patientStopWorkOnDevice(Hospital& hospital, Person& patient);
// Whether somebody is on the way to it or uses it.
bool isInUse(const Hospital& hospital, const Device& device);
// Done, or called to its room: what it has begun has done it good.
void finishUse(Hospital& hospital, Person& patient);
// Somebody has to leave it.
void leaveDevice(Hospital& hospital, Person& patient);
// Once a second: every tenth does whoever sits good.
void seatRound(Hospital& hospital);

}  // namespace hospital
