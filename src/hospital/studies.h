// Staff in the study room.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// What somebody learns, by the room type, and how long it still takes: whoever owns the hospital says so now
// and then. With 0 it learns nothing any more, and may go.
void learn(Hospital& hospital, Id member, int room_type, Step left);
// At its desk, and not done yet.
bool isLearning(const Hospital& hospital, const Person& member);
// The lamp over its desk is on while it does, and goes out when it leaves.
void lightDesk(Hospital& hospital, const Person& member, bool on);

}  // namespace hospital
