// The trip to a dormitory: staff walks there, sleeps, and walks back. How many beds there are, its owner
// knows.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Whether somebody lies in the bed, or is on the way to it.
bool isTaken(const Hospital& hospital, Bed bed);

// Sends somebody to bed who belongs to no room. False when nobody can disturb it now, or no way leads there.
bool goToBed(Hospital& hospital, Id member, Bed bed);
// It lies there at once, as when the player drops it on the building, or when the hospital is loaded.
void layDown(Hospital& hospital, Id member, Bed bed);
// Whoever is on the way there.
void layDown(Hospital& hospital);
// It has slept enough, and walks home.
void getUp(Hospital& hospital, Id member);

// At the door, there or at home.
void arrivedAtBed(Hospital& hospital, Person& member);

}  // namespace hospital
