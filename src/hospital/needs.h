// How people feel, and what work and waiting do to them.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// What a measured value of the surroundings changes: the first band of the row that holds it, or 0.
int changeFor(int row, int value);

// A piece of work takes energy.
void tire(Hospital& hospital, const Person& member);
// Energy and morale change within their limits.
void change(Hospital& hospital, const Person& member, int hp, int morale);

// What a second does to everybody, and every twenty seconds the surroundings.
void feel(Hospital& hospital);

}  // namespace hospital
