// How people come into the hospital.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// A patient as it comes.
struct Newcomer {
    int model = 0;  // its kind
    Event event = Event::normal;
    std::optional<int> m = {};  // its disease, if not that of its kind
    std::map<int, int> affixes = {};
    std::optional<int> face = {};  // if somebody has seen it already
    TilePath way = {};             // from where it stands already, into the house
};
// It comes in from the street. Nobody when the kind doesn't exist.
Id addPatient(Hospital& hospital, const Newcomer& newcomer);

// How long a disease leaves whoever comes with it; a challenge stage may be in more of a hurry.
Step lifeWith(const Hospital& hospital, int disease);
// How much of its time somebody has spent here. Intensive care gives some of it back.
Step timeSpent(const Hospital& hospital, const Patient& patient);
// The times that a patient's stay is measured by begin, or go on after so much of it.
void startClock(Hospital& hospital, Patient& patient, Step spent = 0);

// One who was here before a visit or a reload: it stands at the gate and goes on from there.
Id restorePatient(Hospital& hospital, int model, const Patient& record, Step spent = 0);

// One who made way for a contest comes in from the street again, and its treatment goes on.
Id comeAgain(Hospital& hospital, const SentHome& patient);

// And back in that room, or before it. Whoever was outside comes to one of the gates.
void comeBack(Hospital& hospital, Id patient, Id room);

// A member of staff, standing on a tile of the map.
Id addMember(Hospital& hospital, const Staff& staff, Tile tile);

}  // namespace hospital
