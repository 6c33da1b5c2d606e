/*
 * Changes energy, morale and illness at fixed intervals of the hospital's clock, and can restore
 * the whole staff at once. keepUp asks which periods end now and starts the matching helpers;
 * those for staff lead to change, the one for patients to needMoreCure. wakeStaff stands apart
 * from the clock: it first gets people out of their rest and then fills up their values.
 */
#include "hospital/upkeep.h"

#include <climits>

#include "hospital/affixes.h"
#include "hospital/care.h"
#include "hospital/needs.h"
#include "hospital/places.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

void refresh(Hospital& hospital, int energy, int morale) {
    if (!energy && !morale) return;
    for (const Person& member : hospital.people) {
        if (member.isStaff()) change(hospital, member, energy, morale);
    }
}

void drink(Hospital& hospital) {
    const auto& buffs = hospital.conditions.buffs;
    // The two buffs add up: with both, the staff gets 3 energy, and with neither refresh returns
    // at once.
    refresh(hospital, (buffs.contains(466) ? 1 : 0) + (buffs.contains(467) ? 2 : 0), 0);
}

void cheerUp(Hospital& hospital) {
    const Conditions& now = hospital.conditions;
    refresh(hospital, now.points(perk::energy), now.points(perk::morale));
}

void worsen(Hospital& hospital) {
    for (const Person& person : hospital.people) {
        if (person.isPatient() && !person.isGoing()) needMoreCure(hospital, person, Affix::worsening);
    }
}

// Compares squares of the distance between the starts of the footprints, which order rooms as the
// distances would: 3 and 4 tiles apart gives 25. Of two equally near the earlier one stays. Null
// when there is no other room.
const Room* nearestTo(const Hospital& hospital, const Room& room) {
    const Room* nearest = nullptr;
    int least = INT_MAX;
    for (const Room& other : hospital.rooms) {
        const Tile way = other.footprint.start - room.footprint.start;
        const int distance = way.x * way.x + way.y * way.y;
        if (other.id == room.id || distance >= least) continue;
        nearest = &other;
        least = distance;
    }
    return nearest;
}

// Some officers look after whoever works next door.
void careForNeighbours(Hospital& hospital) {
    for (const Person& giver : hospital.people) {
        const Room* const room = giver.isStaff() ? hospital.rooms.find(giver.room) : nullptr;
        if (!room) continue;
        const Staff& staff = hospital.staff(giver.id);
        if (staff.kind->special() != StaffSkill::never_tired || !staff.isInFullGear()) continue;
        const Room* const next = nearestTo(hospital, *room);
        // Only the first member of that room gets something, and an empty room nothing.
        const Person* const taker =
            next && !next->memberIds.empty() ? hospital.people.find(next->memberIds.front()) : nullptr;
        if (!taker) continue;
        change(hospital, *taker, 10, 10);
        hospital.tell(Effect{giver.id, Shown::gains_energy, 1});
        hospital.tell(Effect{taker->id, Shown::gains_energy, 2});
    }
}

// In the line before a rest room, or on the way there.
bool isAboutToRest(const Hospital& hospital, const Person& member) {
    const Room* const room = member.doing == Doing::in_line || member.doing == Doing::to_room
                                 ? hospital.rooms.find(member.target)
                                 : nullptr;
    return room && room->type == rest_room;
}

void goBackToWork(Hospital& hospital, Person& member) {
    if (member.room) return removeFromRoom(hospital, member);
    stop(member);
    letGo(member);
}

}  // namespace

void keepUp(Hospital& hospital) {
    // Holds only in a step that is an exact multiple of the period, so a call that misses it waits
    // a whole period more.
    const auto isDue = [&](int period) { return hospital.now % seconds(period) == 0; };
    if (isDue(300)) careForNeighbours(hospital);
    // What follows needs the own condition; the care above doesn't.
    if (!hospital.conditions.own) return;
    if (isDue(60)) worsen(hospital);
    if (isDue(10)) drink(hospital);
    if (isDue(20) && !hospital.conditions.tutorial) cheerUp(hospital);
}

void wakeStaff(Hospital& hospital) {
    // Gathered to tell of the whole staff in one message, not one each.
    std::vector<Id> staff;
    for (Person& member : hospital.people) {
        if (!member.isStaff()) continue;
        if (member.doing == Doing::resting) finishRest(hospital, member);
        if (isAboutToRest(hospital, member)) goBackToWork(hospital, member);
        Staff& values = hospital.staff(member.id);
        values.hp = values.max_hp;
        values.morale = values.max_morale;
        staff.push_back(member.id);
    }
    if (!staff.empty()) hospital.tell(StaffValues{std::move(staff)});
}

}  // namespace hospital
