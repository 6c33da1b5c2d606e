// What only some members of staff can do for their patients.
#pragma once

#include "hospital/outcome.h"

namespace hospital {

// At the desk.
void receive(Hospital& hospital, const Work& work);
// Before the step is reckoned, and once it is known what it comes to.
void prepare(Hospital& hospital, Work& work);
void assist(Hospital& hospital, Work& work);
// Treats everybody who waits, where they stand.
void treatLine(Hospital& hospital, const Work& work);

// Great feats have to be recovered from.
inline constexpr Step full_cure_pause = seconds(180);

}  // namespace hospital
