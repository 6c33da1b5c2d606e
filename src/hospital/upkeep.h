// What comes round for everybody in longer intervals: drinks, good spirits, and illnesses that get worse.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Once a second.
void keepUp(Hospital& hospital);

// A drink for everybody: full energy, full morale, and nobody needs the rest room any more.
void wakeStaff(Hospital& hospital);

}  // namespace hospital
