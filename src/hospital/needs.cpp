#include "hospital/needs.h"

#include <algorithm>

#include "data/possessions.h"
#include "data/purposes.h"
#include "data/rooms.h"
#include "data/stages.h"
#include "hospital/affixes.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/diseases.h"
#include "hospital/intensive_care.h"
#include "hospital/staffing.h"

namespace hospital {

namespace {

constexpr int patience = 5, first_guest = 50000;

Surroundings surroundingsOf(const Hospital& hospital) {
    Surroundings around{.patients = hospital.patientCount(),
                        .plants = hospital.conditions.plants,
                        .heating = hospital.conditions.heaters};
    if (const auto* const stage = StageRow::get(hospital.conditions.stage)) {
        around.stage_plants = stage->plant;
        around.stage_heating = stage->heater;
        around.stage_droppings = stage->bian;
    }
    for (const Litter& litter : hospital.litter) ++(litter.t ? around.litter : around.droppings);
    return around;
}

bool hasRestRoom(const Hospital& hospital) {
    for (const Room& room : hospital.rooms) {
        if (room.type == rest_room) return true;
    }
    return false;
}

// Whoever waits, works at nothing or rests nowhere gets tired and cross. Some never do: whatever else has
// cost them, they have it back. Without a rest room, whoever has had enough gets over it where it stands, as
// far as it takes to work a little: else a hospital that can't pay for one would stand still for good. Morale
// has to last until a patient has come in.
void drift(Hospital& hospital, const Person& member) {
    const Staff& staff = hospital.staff(member.id);
    change(hospital, member, isTireless(staff) ? staff.max_hp : 0, isContent(staff) ? staff.max_morale : 0);
    if (member.doing == Doing::working || member.doing == Doing::resting || member.doing == Doing::studying)
        return;
    const auto& [mood, drink, energy, morale] = changesBy(Cause::waiting);
    const bool recovers = member.doing == Doing::free && !hasRestRoom(hospital) &&
                          (isTired(hospital, member) || staff.morale <= unhappy_morale);
    change(hospital, member,
           isTireless(staff) ? 0
           : recovers        ? 1
                             : energy,
           isContent(staff) ? 0
           : recovers       ? 2
                            : morale);
}

// Whoever has been unhappy for some seconds wants more money, and does nothing for the old.
void demandRaise(Staff& staff) {
    const bool is_unhappy = staff.morale <= unhappy_morale && !isContent(staff);
    staff.unhappy_for = is_unhappy ? staff.unhappy_for + 1 : 0;
    staff.wants_raise = staff.unhappy_for >= patience;
}

// Full gear makes a skill last, and needs no mark.
void endSkill(Hospital& hospital, const Person& member) {
    Staff& staff = hospital.staff(member.id);
    if (!staff.heal_until || (hospital.now < staff.heal_until && !staff.isInFullGear())) return;
    staff.heal_until = 0;
    hospital.tell(SkillOver{member.id});
}

void wait(Hospital& hospital) {
    const Surroundings around = surroundingsOf(hospital);
    std::vector<Id> staff;
    for (Person& person : hospital.people) {
        if (person.isStaff()) {
            if (!person.isAtLarge()) continue;
            drift(hospital, person);
            staff.push_back(person.id);
            continue;
        }
        // Even in its sleep somebody gets thirsty.
        if (person.isGoing() || isInIcu(hospital, person)) continue;
        Patient& patient = hospital.patient(person.id);
        const int irritation = getTraitValue(patient, Affix::irritable);
        if (irritation) showAffix(hospital, person, Affix::irritable);
        applySurroundings(patient.needs, patient.complaints,
                          {.disease = patient.m,
                           .kind = person.model,
                           .irritation = irritation,
                           .cheer = hospital.conditions.points(perk::cheer),
                           .comfort = hospital.conditions.points(perk::laughter),
                           .is_cared = patient.is_cared,
                           .is_treated = person.doing == Doing::in_care || person.doing == Doing::waiting},
                          around);
        if (patient.m == ill_bowels && patient.needs_toilet) {
            patient.droppings_left = 10;
            hospital.tell(Notice{Notice::dung});
        }
    }
    if (!staff.empty()) hospital.tell(StaffValues{std::move(staff)});
}

// What ten seconds in a rest room give back.
void recover(Hospital& hospital) {
    for (const Person& member : hospital.people) {
        if (member.doing != Doing::resting) continue;
        const Room* const room = hospital.rooms.find(member.room);
        const auto* const level = room ? RoomLevelRow::of(room->type, room->level) : nullptr;
        const Rate rate = hospital.conditions.rate(perk::rest);
        if (level)
            change(hospital, member, static_cast<int>(rate.down(level->energy_staff)),
                   static_cast<int>(rate.down(level->mood_staff)));
    }
}

// What the hospital doesn't have for somebody who stands about.
LeaveReason whatIsMissing(Hospital& hospital, Person& person) {
    const int type = neededRoom(hospital.patient(person.id));
    if (person.doing != Doing::free || getNextRoom(hospital, person) ||
        hospital.conditions.opening.contains(type))
        return LeaveReason::none;
    for (const Room& room : hospital.rooms) {
        if (room.type == type) return LeaveReason::no_research;
    }
    return LeaveReason::no_room;
}

// Whoever could work there is worn out, waits for a raise, has another room, or was never hired. Who rests
// comes back.
bool nobodyWillWorkIn(const Hospital& hospital, int room_type) {
    const auto* const row = RoomTypeRow::get(room_type);
    if (!row || !row->employs) return false;
    for (const Person& person : hospital.people) {
        if (person.kind != static_cast<Kind>(row->employs)) continue;
        const Room* const room = hospital.rooms.find(person.room);
        if (person.doing == Doing::resting ||
            (isWilling(hospital, person) && (!room || room->type == room_type)))
            return false;
    }
    return true;
}

LeaveReason whyUpset(Hospital& hospital, Person& person) {
    // No plant cheers up whoever can't be helped here.
    const LeaveReason missing = whatIsMissing(hospital, person);
    if (missing != LeaveReason::none) return missing;
    const Patient& patient = hospital.patient(person.id);
    const int type = neededRoom(patient);
    if (nobodyWillWorkIn(hospital, type)) return LeaveReason::no_staff;
    const LeaveReason reason = leaveReason(patient.complaints);
    const bool lacks_staff = reason == LeaveReason::waiting && anyStandsEmpty(hospital, type);
    return lacks_staff ? LeaveReason::no_staff : reason;
}

// A patient needs the toilet, has had enough, or has no time left.
void decide(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    const bool is_near_death = isNearDeath(hospital, patient);
    // For less than ten seconds in a bed nobody gives up its place in a line.
    if (is_near_death && icuTime(patient.needs, 0) >= 10) findIcuPath(hospital, person.id, true);
    // Who came for a special reason has nothing else in mind.
    const bool has_needs = purposeOf(patient.event).has_needs;
    patient.needs_toilet = hospital.now >= patient.toilet_at && has_needs && !is_near_death;
    if (patient.m == sore_joints && patient.needs.drink <= 0) patient.needs.mood = 0;
    if (patient.needs.mood <= 0) {
        patient.log_data = whyUpset(hospital, person);
        getOutPatient(hospital, person.id, untreated);
    } else if (hospital.now >= patient.dies_at && !patient.not_dead) {
        patient.log_data = LeaveReason::no_time;
        getOutPatient(hospital, person.id, dead);
    } else if (hospital.now >= patient.patience_until && !hospital.conditions.tutorial) {
        patient.log_data = whatIsMissing(hospital, person);
        if (patient.log_data != LeaveReason::none) getOutPatient(hospital, person.id, untreated);
    }
}

}  // namespace

bool isContent(const Staff& staff) {
    return staff.kind->isOfficer() || staff.kind->id >= first_guest;
}

bool isTireless(const Staff& staff) {
    return staff.kind->special() == StaffSkill::never_tired ||
           (staff.kind->special() == StaffSkill::power_pack && staff.isInFullGear());
}

bool isNearDeath(const Hospital& hospital, const Patient& patient) {
    return patient.dies_at != never && patient.dies_at > hospital.now &&
           patient.dies_at - hospital.now < seconds(90);
}

void tire(Hospital& hospital, const Person& member) {
    if (!isTireless(hospital.staff(member.id))) change(hospital, member, changesBy(Cause::work)[0], 0);
}

void improve(Needs& needs, const Needs& by) {
    needs.mood = std::min(needs.mood + by.mood, 100);
    needs.warmth = std::min(needs.warmth + by.warmth, 100);
    needs.drink = std::min(needs.drink + by.drink, 100);
}

void change(Hospital& hospital, const Person& member, int hp, int morale) {
    // One of the drinks keeps everybody as they are.
    if (hospital.conditions.buffs.contains(hour_drink)) return;
    Staff& staff = hospital.staff(member.id);
    staff.hp = std::clamp(staff.hp + hp, 0, staff.max_hp);
    staff.morale = std::clamp(staff.morale + morale, 0, staff.max_morale);
}

void feel(Hospital& hospital) {
    if (!hospital.conditions.own) return;
    for (Person& person : hospital.people) {
        if (person.isStaff()) {
            demandRaise(hospital.staff(person.id));
            endSkill(hospital, person);
        }
        if (!person.isPatient() || !person.isAtLarge() || person.doing == Doing::to_exit) continue;
        beStrange(hospital, person);
        if (person.isAtLarge()) decide(hospital, person);
    }
    if (hospital.now % seconds(10) == 0) recover(hospital);
    if (hospital.now % seconds(20) == 0 && !hospital.conditions.tutorial) wait(hospital);
}

}  // namespace hospital
