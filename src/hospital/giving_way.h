// What the player puts down is in somebody's way: who stands there steps aside, ways lead round it, lines are
// laid anew, and litter lies beside it.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Whether a room or a device stands there.
bool isTaken(const Hospital& hospital, Tile tile);

// The ground has been taken somewhere: everybody and everything on it looks again.
void giveWay(Hospital& hospital);
// The same for somebody alone, who may be in no hospital's list. True when it was in the way.
bool giveWay(const Hospital& hospital, Person& person);

// The rest of a way, round what has been put into it. Where nothing leads round it, the way ends before it.
TilePath wayRound(const Hospital& hospital, Tile here, TilePath way);

}  // namespace hospital
