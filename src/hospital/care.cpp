/*
 * Takes patients from a room's line into treatment and sets the countdowns of treatment and rest.
 * callOrderPatient lets one in, findNextCure sends a free member to somebody who waits, and
 * memberStartCure, once the member is there, has beginCure work out the time. A member goes from
 * at_post over to_patient to working, and its patient from waiting to in_care; the member's target
 * ties the two together. stopCare and cancelWork break this off.
 */
#include "hospital/care.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "hospital/affixes.h"
#include "hospital/cure_chance.h"
#include "hospital/places.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Here staff only starts a device, and is free for the next patient while it runs.
Step shortStep(int room_type) {
    return room_type == ward || room_type == ultrasound ? seconds(2)
           : room_type == care_room                     ? seconds(1)
                                                        : never;
}

// The first on the list stands for all the staff of the room. An id that belongs to nobody any
// more gives null, just as an empty room does.
Person* firstMember(Hospital& hospital, const Room& room) {
    return room.memberIds.empty() ? nullptr : hospital.people.find(room.memberIds.front());
}

// A time of zero becomes one step, so the end always lies after the step that begins the
// countdown.
void countDown(const Hospital& hospital, Person& person, Step time) {
    person.since = hospital.now;
    person.until = hospital.now + std::max<Step>(time, 1);
}

// Where one works or is treated, beside the place where one waits.
void takeCurePlace(Person& person, const Room& room, const std::vector<RoomTemplate::Place>& places) {
    // Places count from 1. A place of 0 fails the first test, and -1 turns into a huge unsigned
    // number that fails the second, so whoever has no place stays where it is.
    const auto number = static_cast<std::size_t>(person.place);
    if (number < 1 || number > places.size()) return;
    const RoomTemplate::Place& place = places[number - 1];
    putDown(person, room.id, place.cure.value_or(place.idle));
}

void backToIdlePlace(Person& person, const Room& room, const std::vector<RoomTemplate::Place>& places) {
    const auto number = static_cast<std::size_t>(person.place);
    if (number >= 1 && number <= places.size()) putDown(person, room.id, places[number - 1].idle);
}

// What one uses alone, without staff beside it.
void useFurniture(Hospital& hospital, Person& person, const Room& room,
                  const std::vector<RoomTemplate::Place>& places) {
    takeCurePlace(person, room, places);
    hospital.tell(DeviceRuns{room.id, person.place, true});
}

// Whoever has learned the room's trade may do a patient some extra good, once.
void useSkill(Hospital& hospital, const Person& member, const Person& patient, const Room& room) {
    const Staff& staff = hospital.staff(member.id);
    const auto level = staff.skills.find(room.type);
    // Rows are numbered by room type and level: type 7 at level 3 is row 703.
    const auto* const study =
        level == staff.skills.end() ? nullptr : SkillLevelRow::get(room.type * 100 + level->second);
    if (!study || !hospital.chance.happens(study->skill_chance)) return;
    Patient& record = hospital.patient(patient.id);
    const std::pair both{member.id, room.id};
    // The pair holds member and room, so the same member may help this patient again in another
    // room. A draw that failed above has used nothing up.
    if (std::ranges::count(record.helped, both)) return;
    record.helped.push_back(both);
    const int bonus = extraCure(staff, study->extra_ability);
    record.rate += bonus;
    hospital.tell(Effect{member.id, Shown::uses_skill, study->id});
    if (bonus > 0) hospital.tell(Effect{patient.id, Shown::gains_cure, bonus});
}

Step careTime(Hospital& hospital, const Person& patient, const Room& room, const Person& member) {
    const CareStep care = careOf(hospital, patient, room);
    const Conditions& now = hospital.conditions;
    const Staff& staff = hospital.staff(member.id);
    // At a desk the trait counts as 0, so it neither enters the working time nor is shown.
    const int hidden_illness =
        room.type == desk_room ? 0 : getTraitValue(hospital.patient(patient.id), Affix::hidden_illness);
    // Where the disease is well known, nobody wonders.
    if (hidden_illness && (care.step < treatment_step || !now.researchOf(room.type)))
        showAffix(hospital, patient, Affix::hidden_illness);
    const int work = calculateCd(care, staff.member(),
                                 {.from_equipment = staff.speed_from_equipment,
                                  .research = now.researchOf(room.type),
                                  .hidden_illness = hidden_illness,
                                  .has_heal_mark = staff.heal_until > 0,
                                  .buffs = now.rate(perk::working_time)});
    return seconds(careCountdown(care, work, now.tutorial));
}

}  // namespace

void findNextCure(Hospital& hospital, Person& member) {
    // Tasks come first: a member that still has one takes no patient.
    if (member.doing != Doing::at_post || member.isHeld() || !member.tasks.empty()) return;
    Room* const room = hospital.rooms.find(member.room);
    if (!room) return;
    std::vector<Person*> waiting;
    for (const Id id : room->patientIds) {
        Person* const patient = hospital.people.find(id);
        if (patient && patient->doing == Doing::waiting) waiting.push_back(patient);
    }
    if (waiting.empty()) return;
    // Drawn by chance from all who wait, not by who came first; the list must have somebody in it.
    const Person& patient = *hospital.chance.oneOf(waiting);

    if (member.place >= 1 && member.place <= static_cast<int>(room->member_pos.size()))
        room->member_pos[static_cast<std::size_t>(member.place) - 1].num = false;
    member.place = patient.place;
    member.doing = Doing::to_patient;
    member.target = patient.id;
    // For a patient with place 0 this wraps round to the largest number there is, so has_place is
    // false and the member is sent to the tile on which it already stands.
    const auto number = static_cast<std::size_t>(patient.place) - 1;
    const bool has_place = number < room->member_pos.size();
    addAi2MemberInSide(hospital, member, has_place ? room->member_pos[number].idle : member.walker.tile);
}

// Whoever sleeps at the head of a line keeps the others waiting. But an emergency is its patients' own
// affair: the first who came from the street passes by them.
Person* nextInLine(Hospital& hospital, const Room& room) {
    // The line must not be empty, which callOrderPatient makes sure of. Take a held emergency A at
    // the head, then an emergency B and an ordinary patient C: A is passed over, B too because it
    // isn't the head, and C comes in. If C is held as well, or if the head is an ordinary patient
    // who is held, nobody comes.
    const Id first = room.patients_in_line.front();
    for (const Id id : room.patients_in_line) {
        Person* const person = hospital.people.find(id);
        if (!person) return nullptr;
        const bool is_urgent = hospital.patient(id).event == Event::emergency;
        if (!person->isHeld() && (id == first || !is_urgent)) return person;
        if (!is_urgent) return nullptr;
    }
    return nullptr;
}

void callOrderPatient(Hospital& hospital, Room& room) {
    if (room.patients_in_line.empty() || !room.isAvailable()) return;
    const Person* const member = firstMember(hospital, room);
    // The toilet works without staff. Elsewhere a patient let in now would find nobody to treat
    // it.
    if (room.type != toilet_room && (!member || member->isHeld())) return;
    if (!hospital.people.find(room.patients_in_line.front())) {
        // A head that no longer exists is only struck off; the one behind it has to wait for the
        // next call.
        room.patients_in_line.erase(room.patients_in_line.begin());
    } else if (Person* const next = nextInLine(hospital, room)) {
        dispatchToRoom(hospital, *next, room);
    }
}

void memberStartCure(Hospital& hospital, Person& member) {
    Room* const room = hospital.rooms.find(member.room);
    Person* const patient = hospital.people.find(member.target);
    // Back at its post before anything is checked: if the patient has left or no longer waits,
    // findNextCure can choose another one for this member.
    member.doing = Doing::at_post;
    if (!room || !patient || patient->room != member.room || patient->doing != Doing::waiting) return;
    beginCure(hospital, *patient, *room);
    // beginCure may have sent the patient out instead of starting a countdown. Then nobody moves
    // to a cure place and no device runs.
    if (patient->doing != Doing::in_care) return;
    takeCurePlace(member, *room, room->member_pos);
    takeCurePlace(*patient, *room, room->room_pos);
    member.doing = Doing::working;
    member.target = patient->id;
    member.since = hospital.now;
    // In a ward the member is busy for 2 seconds while the patient's own countdown goes on. With
    // never, it works until something else releases it, as stopCare does.
    const Step part = shortStep(room->type);
    member.until = part == never ? never : hospital.now + part;
    hospital.tell(DeviceRuns{room->id, patient->place, true});
}

void beginCure(Hospital& hospital, Person& patient, Room& room) {
    const Person* const member = firstMember(hospital, room);
    Step time = 0;
    if (room.type == toilet_room) {
        const auto* const level = RoomLevelRow::of(room.type, room.level);
        time = seconds(level ? level->work_cd : 10);
    } else if (!member) {
        // Without staff no countdown begins. At a desk only this patient leaves, while elsewhere
        // cancelWork sends out all the room's patients, so a caller has to look at doing
        // afterwards.
        return room.type == desk_room ? removeFromRoom(hospital, patient, Leaves::at_once)
                                      : cancelWork(hospital, room);
    } else if (room.type == care_room) {
        time = seconds(icuTime(hospital.patient(patient.id).needs, room.level));
    } else {
        time = careTime(hospital, patient, room, *member);
        // The toilet and intensive care have branches of their own above, so a skill is of no use
        // there, nor at a desk.
        if (room.type != desk_room) useSkill(hospital, *member, patient, room);
    }
    patient.doing = Doing::in_care;
    countDown(hospital, patient, time);
    // No member does this for the patient in memberStartCure, so it goes to its place and starts
    // the device by itself.
    if (room.type == toilet_room) useFurniture(hospital, patient, room, room.room_pos);
}

CareStep careOf(const Hospital& hospital, const Person& patient, const Room& room) {
    const Patient& record = hospital.patient(patient.id);
    return {.room_type = room.type,
            .room_level = room.level,
            .disease = record.m,
            .step = record.p1,
            .patient_kind = patient.model,
            .event = record.event,
            .has_affixes = !record.affixes.empty()};
}

bool anyStandsEmpty(const Hospital& hospital, int room_type) {
    for (const Room& room : hospital.rooms) {
        // A room whose profession is 0 doesn't count, however empty it is.
        if (room.type == room_type && room.isAvailable() && room.profession && room.memberIds.empty())
            return true;
    }
    return false;
}

int neededCure(const Hospital& hospital, Id id) {
    // The level and the contests are those of this moment, not those of the patient's arrival.
    const Conditions& now = hospital.conditions;
    const Patient& patient = hospital.patient(id);
    return neededCureValue(patient.m, patient.event, now.level,
                           {now.stage, now.union_quest, now.tournament_door}, patient.needs_more,
                           patient.needs_less);
}

void endCare(Hospital& hospital, Id id) {
    Person* const patient = hospital.people.find(id);
    // Nothing is finished here: the countdown runs out with the next step, as it would have done
    // later. One that is set to never stays as it is.
    if (patient && patient->doing == Doing::in_care && patient->until != never)
        patient->until = hospital.now + 1;
}

// Only a partner gets a new doing here. The person's own doing, until and target are not assigned,
// and when a member stops, its patient is not looked for.
void stopCare(Hospital& hospital, Person& person, Room& room) {
    if (person.isPatient()) {
        if (person.doing != Doing::in_care && person.doing != Doing::waiting) return;
        if (room.type != desk_room) backToIdlePlace(person, room, room.room_pos);
        if (person.doing == Doing::in_care) hospital.tell(DeviceRuns{room.id, person.place, false});
        for (const Id id : room.memberIds) {
            Person* const member = hospital.people.find(id);
            // The member may be at work or still on its way. Both are let go, but only the one at
            // work has a cure place to come back from.
            if (!member || member->target != person.id) continue;
            if (member->doing == Doing::working) backToIdlePlace(*member, room, room.member_pos);
            if (member->doing == Doing::working || member->doing == Doing::to_patient) {
                stop(*member);
                member->doing = Doing::at_post;
                // Otherwise the end of a short step, set in memberStartCure, would still fall due
                // for a member that has stopped working.
                member->until = never;
            }
        }
    } else if (person.doing == Doing::working || person.doing == Doing::resting) {
        backToIdlePlace(person, room, room.member_pos);
        if (person.doing == Doing::resting) hospital.tell(DeviceRuns{room.id, person.place, false});
    }
}

void cancelWork(Hospital& hospital, Room& room) {
    // Goes through a copy, because patients are taken off the room's list meanwhile.
    for (const Id id : std::vector(room.patientIds)) {
        Person* const patient = hospital.people.find(id);
        if (!patient) {
            std::erase(room.patientIds, id);
            continue;
        }
        // Given first, so that the patient already has its next aim, this room's line, while it
        // leaves.
        patient->tasks.push_back({Task::What::line_up, room.id});
        removeFromRoom(hospital, *patient);
    }
}

void beginRest(Hospital& hospital, Person& member, Room& room) {
    const Staff& staff = hospital.staff(member.id);
    const int usual = restTime({staff.hp, staff.morale}, {staff.max_hp, staff.max_morale}, room.level);
    // Whoever recovers faster is back at work sooner.
    const auto speed = std::max(1LL, hospital.conditions.rate(perk::rest).down(100));
    member.doing = Doing::resting;
    // The speed is in percent, and at least 1 because it divides. A rest of 60 seconds at 150
    // takes 60 * 100 / 150 = 40 seconds; multiplying first loses less to rounding.
    countDown(hospital, member, seconds(usual) * 100 / speed);
    useFurniture(hospital, member, room, room.member_pos);
}

void finishRest(Hospital& hospital, Person& member) {
    Staff& staff = hospital.staff(member.id);
    // Both are filled up whatever they were: beginRest has already counted what was missing into
    // the time.
    staff.hp = staff.max_hp;
    staff.morale = staff.max_morale;
    hospital.tell(StaffValues{{member.id}});
    removeFromRoom(hospital, member);
}

int neededRoom(const Patient& patient) {
    // Only the first step can ask for a desk. Once was_at_desk is set, the same step leads on to
    // the room for the disease.
    if (patient.p1 == 1 && !patient.was_at_desk) return desk_room;
    return getTargetRoom(patient.m, patient.p1);
}

int waitsFor(const Hospital& hospital, const Person& patient) {
    // When the room of that line is gone, the patient's record decides instead.
    const Room* const room = patient.spot == Spot::line ? hospital.rooms.find(patient.room) : nullptr;
    return room ? room->type : neededRoom(hospital.patient(patient.id));
}

// Nobody waits for ever for a room that isn't there.
bool getNextRoom(Hospital& hospital, Person& patient) {
    Patient& record = hospital.patient(patient.id);
    const int type = neededRoom(record);
    bool exists = false;
    // A room counts even while it is shut or has no staff.
    for (const Room& room : hospital.rooms) exists = exists || room.type == type;
    const bool locked = isDiseaseLocked(type, record.m, hospital.conditions.researchOf(type));
    if (exists && !locked) {
        record.patience_until = never;
        return true;
    }
    // Set only once, so asking again doesn't prolong it: 60 seconds after the first call, 120 of
    // the 180 are left. It is cleared only when a room exists and isn't locked.
    if (record.patience_until == never) record.patience_until = hospital.now + seconds(180);
    return false;
}

}  // namespace hospital
