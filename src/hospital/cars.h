// Cars that take patients home.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Whom the car on this parking place waits for, or null.
const Person* passengerOf(const Hospital& hospital, int car);

// The car that takes somebody whose stay ends like this, by its parking place, or 0. Whoever keeps the
// number in its record has the car for itself.
int lockCar(const Hospital& hospital, Event event, Ending ending);
// Sets out to the car that waits for it. False when there is none, or no way to it.
bool walkToCar(Hospital& hospital, Person& patient);
// It is there, and gets in.
void getIntoCar(Hospital& hospital, Person& patient);

}  // namespace hospital
