/*
 * Ends the stay of patients and staff and brings them off the map. A patient's ending is checked,
 * recorded and told first; only then is the patient sent out, because a silent ending removes the
 * person at once. Whoever is inside a room usually gets a leave task and comes out first, and the
 * second half at the door starts the walk, the dying or the removal. Staff take the same two
 * halves with fewer conditions. The calls that clear out a whole group pick unfinished patients by
 * their event and end each stay in the same way.
 */
#include "hospital/departures.h"

#include <algorithm>
#include <functional>

#include "data/care_rules.h"
#include "data/map/tiles.h"
#include "data/map/ways.h"
#include "data/purposes.h"
#include "data/rooms.h"
#include "hospital/care.h"
#include "hospital/cars.h"
#include "hospital/devices.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Whoever isn't on any land yet turns round: the way that it has come.
bool turnsRound(const Hospital& hospital, Person& person) {
    const Walker& walker = person.walker;
    if (person.doing != Doing::arriving || !walker.next ||
        hospital.ground.getLandID(walker.tile) != Land::none)
        return false;
    // The tiles before next are those already walked. With next at 3, the tiles 0, 1 and 2 are
    // walked again as 2, 1, 0.
    const auto walked = static_cast<std::ptrdiff_t>(walker.next);
    setOut(hospital, person, backwards({walker.way.begin(), walker.way.begin() + walked}));
    return true;
}

// The way off the map, or whatever leads at least to the gate.
void walkAway(Hospital& hospital, Person& person) {
    // Asked before doing changes, because only somebody who is still arriving turns round.
    const bool turns = turnsRound(hospital, person);
    person.doing = Doing::leaving;
    person.held = {};
    person.pace = 100;
    person.target = {};
    person.until = never;
    person.tasks.clear();
    // Whoever turns round has its way already. A patient tries its car next, and only without that
    // does it take the way out or, failing this, go to the gate.
    if (turns || (person.isPatient() && walkToCar(hospital, person))) return;
    if (auto way = wayOut(hospital, person.walker.tile)) return setOut(hospital, person, std::move(*way));
    addAi2Member(hospital, person, hospital.gate);
}

// Neither cured nor given up.
bool isUnfinished(const Hospital& hospital, const Person& person) {
    return person.isPatient() && !person.isGoing() && hospital.patient(person.id).p1 <= treatment_step;
}

// What its treatment has come to, and nothing of how it felt.
Patient treatmentOf(const Patient& patient) {
    // Whatever isn't named here starts from its default, so needs, car and log_data don't come
    // along.
    return {.m = patient.m,
            .event = patient.event,
            .p1 = patient.p1,
            .was_at_desk = patient.was_at_desk,
            .rate = patient.rate,
            .cost = patient.cost,
            .rooms_done = patient.rooms_done,
            .affixes = patient.affixes,
            .needs_more = patient.needs_more,
            .needs_less = patient.needs_less};
}

// Ends silently the stay of each unfinished patient whose event is_meant accepts. Those with a
// purpose of their own are kept in sent_home with their treatment so far, but only if
// getOutPatient really let them go.
void removeAll(Hospital& hospital, const std::function<bool(Event)>& is_meant) {
    for (const Person& person : hospital.people) {
        if (!isUnfinished(hospital, person) || !is_meant(hospital.patient(person.id).event)) continue;
        const Patient& patient = hospital.patient(person.id);
        const SentHome guest{person.model, treatmentOf(patient)};
        if (getOutPatient(hospital, person.id, silently) && purposeOf(patient.event).is_own)
            hospital.sent_home.push_back(guest);
    }
}

// The first machine that is free takes whoever dies, unless a contest is about just that.
bool bringBack(Hospital& hospital, const Person& person) {
    // The answer becomes is_saved, which decides whether the patient counts as lost and how long
    // its dying is shown.
    if (!hospital.conditions.own || purposeOf(hospital.patient(person.id).event).is_spared) return false;
    for (const Room& room : hospital.rooms) {
        const auto* const level = RoomLevelRow::of(room.type, room.level);
        if (room.type != rescuer_room || !room.isAvailable() || !level) continue;
        // The room is shut for as long as its level's row says, and shows the model of whoever it
        // brings back.
        shutRoom(hospital, room.id, Room::Shut::rescue, level->work_cd, person.model);
        return true;
    }
    return false;
}

// Cured in a teleporter, one needs no door.
bool isTeleported(const Hospital& hospital, const Person& person, Ending ending) {
    const Room* const room = person.spot == Spot::inside ? hospital.rooms.find(person.room) : nullptr;
    return ending == cured && room && room->type == teleporter && person.doing == Doing::in_care;
}

// This way goes past doPatientOut, so cured has to be set here. There is no walk either: the
// person just stays in leaving for two more seconds.
void teleport(Hospital& hospital, Person& person) {
    removeFromRoom(hospital, person, Leaves::at_once);
    hospital.patient(person.id).cured = true;
    person.doing = Doing::leaving;
    person.since = hospital.now;
    person.until = hospital.now + seconds(2);
}

// On its way, from wherever it is: out of its room first.
void sendOut(Hospital& hospital, Person& person, Ending ending) {
    const bool comes_out = person.doing == Doing::to_exit;
    if (isTeleported(hospital, person, ending)) return teleport(hospital, person);
    // The task carries the ending along until the patient is out of the room. The dead don't walk
    // out, and whoever is still on its way to the door has nothing to come out of.
    if (person.spot == Spot::inside && person.doing != Doing::to_door && ending != dead) {
        person.tasks.push_back({Task::What::leave, {}, ending});
        return removeFromRoom(hospital, person);
    }
    person.tasks.clear();
    // It is on its way out already, so the leave task alone replaces whatever it had planned after
    // that.
    if (comes_out) return person.tasks.push_back({Task::What::leave, {}, ending});
    // Left are those outside or on the way to the door, and the dead: they give up their room at
    // once, and the second half follows directly.
    if (person.room) removeFromRoom(hospital, person, Leaves::at_once);
    doPatientOut(hospital, person, ending);
}

}  // namespace

// Asked before anything is recorded, so that a stay can't be ended twice. Held by death or
// haunted, a patient can't leave by any ending, not even silently.
bool canLeave(const Hospital& hospital, Id id, Ending ending) {
    const Person* const person = hospital.people.find(id);
    if (!person || !person->isPatient() || person->isGoing() || isLock(*person) ||
        person->held.why == Hold::haunting)
        return false;
    // Who is on its way out of a room comes out first, but what ends everything ends that too.
    return person->doing != Doing::to_exit || ((ending == silently || ending == dead) && !hasLeft(*person));
}

bool getOutPatient(Hospital& hospital, Id id, Ending ending) {
    if (!canLeave(hospital, id, ending)) return false;
    Person* const person = hospital.people.find(id);
    Patient& patient = hospital.patient(id);
    // A reason that was noted earlier is kept.
    if (ending == sent_away && patient.log_data == LeaveReason::none)
        patient.log_data = LeaveReason::sent_away;
    // Found before sendOut, while the person still has its spot and room. Whoever is teleported
    // needs no car and gets 0.
    patient.car = isTeleported(hospital, *person, ending) ? 0 : lockCar(hospital, patient.event, ending);
    if (ending == dead) patient.is_saved = bringBack(hospital, *person);
    // Someone who dies but is brought back isn't lost, so bringBack has to have answered by now.
    const bool lost = ending == untreated || ending == sent_away || (ending == dead && !patient.is_saved);
    if (lost && !patient.affixes.empty()) hospital.tell(Effect{id, Shown::lost_to_traits});
    // Told while the person and its record still exist, because sendOut may remove both. The time
    // is in whole seconds: 90.5 since arrival become 90.
    hospital.tell(Left{.who = id,
                       .model = person->model,
                       .m = patient.m,
                       .event = patient.event,
                       .ending = ending,
                       .why = patient.log_data,
                       .needed = waitsFor(hospital, *person),
                       .possessed = patient.possessed,
                       .seconds = static_cast<int>((hospital.now - patient.arrived) / seconds(1)),
                       .affixes = patient.affixes,
                       .car = patient.car,
                       .saved = patient.is_saved});
    sendOut(hospital, *person, ending);
    // Last of all: on the way out of a room, its row is written once more.
    hospital.tell(RowChanged{id, RowChanged::What::removed});
    return true;
}

// A waiting leave task counts too, since Left has been told by the time it is queued.
bool hasLeft(const Person& patient) {
    return patient.isGoing() || std::ranges::count(patient.tasks, Task::What::leave, &Task::what);
}

bool isLock(const Person& patient) {
    return patient.held.why == Hold::death;
}

// Every event is accepted, so all unfinished patients go, the ordinary ones included.
void getOutStagePatient(Hospital& hospital) {
    removeAll(hospital, [](Event) { return true; });
}

void makeWayForStage(Hospital& hospital) {
    removeAll(hospital, [](Event one) { return one != Event::stage; });
}

void getOutPatientsOf(Hospital& hospital, Event event) {
    removeAll(hospital, [event](Event one) { return one == event; });
}

void getOutUnionPatient(Hospital& hospital) {
    getOutPatientsOf(hospital, Event::union_quest);
}

void getOutTournamentPatient(Hospital& hospital) {
    getOutPatientsOf(hospital, Event::tournament);
}

void sendNormalPatient(Hospital& hospital) {
    getOutPatientsOf(hospital, Event::normal);
}

void getOutUrgentPatient(Hospital& hospital) {
    for (const Person& person : hospital.people) {
        if (!isUnfinished(hospital, person) || hospital.patient(person.id).event != Event::emergency)
            continue;
        Patient& patient = hospital.patient(person.id);
        // Set before getOutPatient, which passes it on in Left. Protected patients go silently and
        // without this reason.
        if (!patient.not_dead) patient.log_data = LeaveReason::emergency;
        getOutPatient(hospital, person.id, patient.not_dead ? silently : dead);
    }
}

void doPatientOut(Hospital& hospital, Person& person, Ending ending) {
    // Has to come before doing changes: leaveDevice goes by doing and target, and would otherwise
    // leave the device with its user.
    leaveDevice(hospital, person);
    // The person is removed here and must not be used afterwards.
    if (ending == silently) return gone(hospital, person);
    if (ending == dead) {
        stop(person);
        person.doing = Doing::dying;
        person.since = hospital.now;
        // One second for those who are saved, 4.7 seconds for the others.
        person.until =
            hospital.now + (hospital.patient(person.id).is_saved ? seconds(1) : milliseconds(4700));
        return;
    }
    Patient& patient = hospital.patient(person.id);
    patient.cured = ending == cured;
    // Left was told before with the old event; only the way out is made as transferred.
    if (ending == handed_over) patient.event = Event::transferred;
    walkAway(hospital, person);
}

// False for patients, for unknown ids and for staff already going. Unlike with patients, the leave
// task is added behind those that are there, and nothing is cleared until walkAway.
bool getOutMember(Hospital& hospital, Id id) {
    Person* const person = hospital.people.find(id);
    if (!person || !person->isStaff() || person->isGoing()) return false;
    hospital.tell(StaffLeft{id});
    if (person->isOnItsWayOut() || (person->spot == Spot::inside && person->doing != Doing::to_door)) {
        person->tasks.push_back({Task::What::leave});
        if (person->room) removeFromRoom(hospital, *person);
        return true;
    }
    if (person->room) removeFromRoom(hospital, *person);
    doMemberOut(hospital, *person);
    return true;
}

void doMemberOut(Hospital& hospital, Person& person) {
    walkAway(hospital, person);
}

void gone(Hospital& hospital, Person& person) {
    // Copied first, because the removal ends the person that it belongs to. Gone is told while it
    // can still be looked up.
    const Id id = person.id;
    hospital.tell(Gone{id});
    hospital.people.remove(id);
}

// Goes past canLeave and tells no Left, so this stay ends without an ending or a reason, and works
// even for somebody whom death holds.
void patientClean(Hospital& hospital, Id id) {
    Person* const person = hospital.people.find(id);
    if (!person) return;
    if (person->room) removeFromRoom(hospital, *person, Leaves::at_once);
    hospital.tell(RowChanged{id, RowChanged::What::removed});
    gone(hospital, *person);
}

}  // namespace hospital
