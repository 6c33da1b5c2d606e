// What patients drop, and who comes for it.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// The server has agreed to a piece of litter, or remembers it.
Id placeLitter(Hospital& hospital, int t, Tile tile, Land land);
// It is gone: swept up, eaten by the pet, or never allowed.
void loseLitter(Hospital& hospital, Id litter);

// The member of staff who is on the way to it or sweeps it up, or null.
const Person* cleanerOf(const Hospital& hospital, const Litter& litter);
// Somebody is after it already: it is no longer there for others.
bool isClaimed(const Hospital& hospital, const Litter& litter);
// Keeps a piece for somebody who isn't of the staff.
void reserve(Hospital& hospital, Id litter);
// It goes without a broom: eaten, or carried away by `who`.
void take(Hospital& hospital, Id litter, Id who = {});

// Every twenty seconds people who wait drop something: LitterWanted asks the server for it.
void dropLitter(Hospital& hospital);

// One person drops something of its own.
void createLitter(Hospital& hospital, const Person& person, int t);

// An idle cleaner goes to the nearest piece that nobody has claimed.
bool findCloseMemberForCleaner(Hospital& hospital, Person& cleaner);
// The player wants it gone: whoever is nearest comes for it next. Null when nobody can, or it is being taken
// away in another manner.
const Person* callCleaner(Hospital& hospital, Id litter);
void cleanerStartWork(Hospital& hospital, Person& cleaner);
void cleanerFinishWork(Hospital& hospital, Person& cleaner);
// It drops what it was about to clean: somebody else may come for it.
void cleanerCancelWork(Hospital& hospital, Person& cleaner);

}  // namespace hospital
