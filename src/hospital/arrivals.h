// Who comes, when, and by which way.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// A source of patients begins or stops to send them.
void openArrivals(Hospital& hospital, Hospital::Arrivals source, int most = 0);
void closeArrivals(Hospital& hospital, Hospital::Arrivals source);
// The sources whose turn it is send somebody.
void letIn(Hospital& hospital);

// A patient as it comes.
struct Newcomer {
    int model = 0;  // its kind
    Event event = Event::normal;
    std::optional<int> m = {};  // its disease, if not that of its kind
    std::map<int, int> affixes = {};
};
// It comes in from the street. Nobody when the kind doesn't exist.
Id addPatient(Hospital& hospital, const Newcomer& newcomer);

// The times that a patient's stay is measured by begin.
void startClock(Hospital& hospital, Patient& patient);

// One who was here before a visit or a reload: it stands at the gate and goes on from there.
Id restorePatient(Hospital& hospital, int model, const Patient& record);

// A member of staff, standing on a tile of the map.
Id addMember(Hospital& hospital, const Staff& staff, Tile tile);

}  // namespace hospital
