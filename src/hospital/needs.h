// How people feel, and what work and waiting do to them.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// Officers and guests know their worth: they never ask for a raise.
bool isContent(const Staff& staff);
// Whom no work wears out.
bool isTireless(const Staff& staff);
// The last minute and a half, in which a patient thinks of nothing else. Whoever has survived it is itself
// again.
bool isNearDeath(const Hospital& hospital, const Patient& patient);
// A piece of work takes energy.
void tire(Hospital& hospital, const Person& member);
// A patient is better off by so much. Nobody can be more than well.
void improve(Needs& needs, const Needs& by);
// Energy and morale change within their limits.
void change(Hospital& hospital, const Person& member, int hp, int morale);

// Once a second: who has had enough leaves, and whose time is over dies. Every twenty seconds the
// surroundings change how everybody feels.
void feel(Hospital& hospital);

}  // namespace hospital
