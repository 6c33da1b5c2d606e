// How people leave the hospital.
#pragma once

#include "hospital/hospital.h"

namespace hospital {

// A patient's stay ends: out of its room first, then off the map. False when that can't be now.
bool getOutPatient(Hospital& hospital, Id patient, Ending ending);
bool canLeave(const Hospital& hospital, Id patient, Ending ending);
// Its stay is over and counted, though it may still be on its way out.
bool hasLeft(const Person& patient);
// Death has its eye on a patient: nothing else can end its stay.
bool isLock(const Person& patient);
// A contest or an emergency is over, or another begins: those whom it brought and who aren't done yet are no
// more. Those of an emergency die of it, unless somebody protects them.
void getOutStagePatient(Hospital& hospital);
void getOutUnionPatient(Hospital& hospital);
void getOutTournamentPatient(Hospital& hospital);
void sendNormalPatient(Hospital& hospital);
void getOutUrgentPatient(Hospital& hospital);
// A stage has the hospital for itself: everybody else goes, and may come back after it.
void makeWayForStage(Hospital& hospital);
// Without a word, whatever they came for.
void getOutPatientsOf(Hospital& hospital, Event event);
// The second half, at the door.
void doPatientOut(Hospital& hospital, Person& patient, Ending ending);

// The same for staff that the player dismisses.
bool getOutMember(Hospital& hospital, Id member);
void doMemberOut(Hospital& hospital, Person& member);

// Off the map: nothing is left of it.
void gone(Hospital& hospital, Person& person);
// At once, without a word: for whoever clears the hospital.
void patientClean(Hospital& hospital, Id patient);

}  // namespace hospital
