// Treatment: who treats whom, for how long, and what comes of it.
#pragma once

#include "data/care_rules.h"
#include "hospital/hospital.h"

namespace hospital {

// --- Who is next.

// A member of staff with nobody to treat goes to one of those who wait in its room.
void findNextCure(Hospital& hospital, Person& member);
// The head of a room's line comes in.
void callOrderPatient(Hospital& hospital, Room& room);

// --- A step of a treatment.

// The member has come to its patient.
void memberStartCure(Hospital& hospital, Person& member);
// The patient's countdown begins: at a desk, in the toilet, under treatment or in intensive care.
void beginCure(Hospital& hospital, Person& patient, Room& room);
// The player has paid for the rest of it.
void endCare(Hospital& hospital, Id patient);
// Neither treats anybody nor is treated any more.
void stopCare(Hospital& hospital, Person& person, Room& room);
// The room has nobody to treat its patients: their steps count for nothing.
void cancelWork(Hospital& hospital, Room& room);

// --- Staff that rests.

void beginRest(Hospital& hospital, Person& member, Room& room);
void finishRest(Hospital& hospital, Person& member);

// --- Questions.

// The type of room that the patient needs now: desk_room until it has been at a desk.
int neededRoom(const Patient& patient);
// The type of the room before which it stands, be it the toilet; else of the one that it needs.
int waitsFor(const Hospital& hospital, const Person& patient);
// Whether a room of this type is open and nobody works in it: then another one would be no help.
bool anyStandsEmpty(const Hospital& hospital, int room_type);
// How much cure value it needs for a full recovery, and what the rules of care ask about a step.
int neededCure(const Hospital& hospital, Id patient);
CareStep careOf(const Hospital& hospital, const Person& patient, const Room& room);
// Whether there is a room for the patient's next step. If not, it waits for one, but not for ever.
bool getNextRoom(Hospital& hospital, Person& patient);

}  // namespace hospital
