// What somebody who doesn't work here yet would do in a room.
#pragma once

#include "data/staff_rules.h"
#include "hospital/experience.h"

namespace hospital {

// So many patients they would help in an hour, if these came one after the other: by how fast they work, and
// by how many would get well (`cure_chance.cpp`).
int helpedInAnHour(const Hospital& hospital, const Regulars& regulars, Id room, const StaffMember& newcomer);

}  // namespace hospital
