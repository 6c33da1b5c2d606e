// What everybody does next. Whatever somebody is doing takes a walk or some time; here stands what follows.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Its way has ended.
void arrive(Hospital& hospital, Person& person);
// Its countdown has ended.
void timeIsUp(Hospital& hospital, Person& person);
// Whatever held it is over.
void letAct(Hospital& hospital, Person& person);

}  // namespace hospital
