#include "hospital/departures.h"

#include <algorithm>

#include "hospital/devices.h"
#include "hospital/places.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// The way off the map, or whatever leads at least to the gate.
void walkAway(Hospital& hospital, Person& person) {
    person.doing = Doing::leaving;
    person.held = {};
    person.target = {};
    person.tasks.clear();
    if (auto way = wayOut(hospital, person.walker.tile)) return setOut(hospital, person, std::move(*way));
    addAi2Member(hospital, person, hospital.gate);
}

bool isGoing(const Person& person) {
    return person.doing == Doing::leaving || person.doing == Doing::dying;
}

}  // namespace

bool getOutPatient(Hospital& hospital, Id id, int reason) {
    Person* const person = hospital.people.find(id);
    if (!person || !person->isPatient() || isGoing(*person) || person->doing == Doing::to_exit) return false;
    const Patient& patient = hospital.patient(id);
    hospital.tell(Left{.who = id,
                       .model = person->model,
                       .m = patient.m,
                       .event = patient.event,
                       .reason = reason,
                       .log = patient.log_data,
                       .possessed = patient.possessed,
                       .seconds = static_cast<int>((hospital.now - patient.arrived) / seconds(1)),
                       .affixes = patient.affixes});
    hospital.tell(RowChanged{id, RowChanged::What::removed});
    if (person->spot == Spot::inside && person->doing != Doing::to_door && reason != dead) {
        person->tasks.push_back({Task::What::leave, {}, reason});
        removePatientFromRoom(hospital, *person);
        return true;
    }
    person->tasks.clear();
    if (person->room) removePatientFromRoom(hospital, *person, false);
    doPatientOut(hospital, *person, reason);
    return true;
}

void doPatientOut(Hospital& hospital, Person& person, int reason) {
    leaveDevice(hospital, person);
    if (reason == silently) return gone(hospital, person);
    if (reason == dead) {
        stop(person);
        person.doing = Doing::dying;
        person.since = hospital.now;
        person.until = hospital.now + milliseconds(4700);
        return;
    }
    hospital.patient(person.id).cured = reason == cured;
    walkAway(hospital, person);
}

bool getOutMember(Hospital& hospital, Id id, int reason) {
    Person* const person = hospital.people.find(id);
    if (!person || !person->isStaff() || isGoing(*person)) return false;
    hospital.tell(StaffLeft{id, reason});
    if (person->isOnItsWayOut() || (person->spot == Spot::inside && person->doing != Doing::to_door)) {
        person->tasks.push_back({Task::What::leave, {}, reason});
        if (person->room) removeMemberFromRoom(hospital, *person);
        return true;
    }
    if (person->room) removeMemberFromRoom(hospital, *person);
    doMemberOut(hospital, *person, reason);
    return true;
}

void doMemberOut(Hospital& hospital, Person& person, int) {
    walkAway(hospital, person);
}

void gone(Hospital& hospital, Person& person) {
    const Id id = person.id;
    hospital.tell(Gone{id});
    hospital.people.remove(id);
}

void patientClean(Hospital& hospital, Id id) {
    Person* const person = hospital.people.find(id);
    if (!person) return;
    if (person->room) removePatientFromRoom(hospital, *person, false);
    hospital.tell(RowChanged{id, RowChanged::What::removed});
    gone(hospital, *person);
}

}  // namespace hospital
