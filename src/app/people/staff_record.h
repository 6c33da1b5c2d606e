#pragma once

#include "hospital/hospital.h"

struct RosterMember;

// What a member of staff can do comes from the staff's own records; how it feels, the hospital knows best.
void copyRecord(hospital::Hospital& hospital, hospital::Id id, RosterMember& member);
