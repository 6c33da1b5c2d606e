// Who comes, when, and by which way.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// --- Where they come from.

// A source of patients begins or stops to send them.
void openArrivals(Hospital& hospital, Hospital::Arrivals source, int most = 0);
void closeArrivals(Hospital& hospital, Hospital::Arrivals source);
// An emergency and a quest of the union send patients of one kind, each so many of them.
struct Batch {
    int kind = 0;
    int m = 0;  // their disease, if not that of their kind
    int most = 0, sent = 0;
    int frequency = 0;  // seconds between two
    std::map<int, int> affixes = {};
};
void openArrivals(Hospital& hospital, Hospital::Arrivals source, const Batch& batch);
// The sources whose turn it is send somebody.
void letIn(Hospital& hospital);
// The first of a new day's patients.
void letInFirstOfDay(Hospital& hospital);
// Those who came in the last minutes before the player did: they are where they would be by now, at a desk, a
// diagnosis or their treatment, or before its door.
void letInEarlier(Hospital& hospital);

// --- How they come.

// A patient as it comes.
struct Newcomer {
    int model = 0;  // its kind
    Event event = Event::normal;
    std::optional<int> m = {};  // its disease, if not that of its kind
    std::map<int, int> affixes = {};
};
// It comes in from the street. Nobody when the kind doesn't exist.
Id addPatient(Hospital& hospital, const Newcomer& newcomer);

// How long a disease leaves whoever comes with it; a challenge stage may be in more of a hurry.
Step lifeWith(const Hospital& hospital, int disease);
// The times that a patient's stay is measured by begin.
void startClock(Hospital& hospital, Patient& patient);

// One who was here before a visit or a reload: it stands at the gate and goes on from there.
Id restorePatient(Hospital& hospital, int model, const Patient& record);

// And back in that room, or before it. Whoever was outside comes to one of the gates.
void comeBack(Hospital& hospital, Id patient, Id room);

// A member of staff, standing on a tile of the map.
Id addMember(Hospital& hospital, const Staff& staff, Tile tile);

}  // namespace hospital
