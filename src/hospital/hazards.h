// Fires, clouds, and what lies in somebody's way.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// What patients leave that others get into.
inline constexpr int puddle = 7, wool = 8, vomit = 9;

Id placeHazard(Hospital& hospital, Hazard::Kind kind, Tile tile);
// A fire is put out, or a cloud taken in: by the player, or by somebody who goes about for it.
bool clearHazard(Hospital& hospital, Id hazard, Id by = {});
// Those that have burnt out or blown away.
void endHazards(Hospital& hospital);

// What somebody who has come to a tile gets into there. True when that ends its walk, for now or for ever.
bool meetHazards(Hospital& hospital, Person& person);

// Mood or morale that somebody loses, for everybody to see.
void upset(Hospital& hospital, const Person& person, int amount);

}  // namespace hospital
