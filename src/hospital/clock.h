// What comes with time: countdowns that end, and what everybody needs.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Whose countdown ends with this step.
void endWhatIsDue(Hospital& hospital);
// Once a second: needs, moods, and a stroll for those who have nothing to do.
void passSecond(Hospital& hospital);
// Nobody looked for so long: treatments and rests have gone on meanwhile, and nothing else has.
void passAway(Hospital& hospital, int seconds);

}  // namespace hospital
