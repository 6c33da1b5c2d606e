// What patients drop, and who comes for it.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// The server has agreed to a piece of litter, or remembers it.
Id placeLitter(Hospital& hospital, int t, Tile tile, Land land);
// It is gone: swept up, eaten by the pet, or never allowed.
void loseLitter(Hospital& hospital, Id litter);

// Every twenty seconds people who wait drop something: LitterWanted asks the server for it.
void dropLitter(Hospital& hospital);

// One person drops something of its own.
void createRublissh(Hospital& hospital, const Person& person, int t);

// An idle cleaner goes to the nearest piece that nobody has claimed.
bool findCloseMemberForCleaner(Hospital& hospital, Person& cleaner);
void cleanerStartWork(Hospital& hospital, Person& cleaner);
void cleanerFinishWork(Hospital& hospital, Person& cleaner);
// It drops what it was about to clean: somebody else may come for it.
void cleanerCancleWork(Hospital& hospital, Person& cleaner);

}  // namespace hospital
