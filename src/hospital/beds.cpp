/*
 * Takes staff to a dormitory bed and home again by moving doing from to_bed to in_bed to from_bed.
 * goToBed starts the walk, arrivedAtBed ends it in either direction, and layDown puts somebody to
 * bed without a walk. A bed keeps no record of its own: isTaken goes by doing and the bed in the
 * staff record, so the two have to change together.
 */
#include "hospital/beds.h"

#include <utility>

#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"
#include "hospital/litter.h"
#include "hospital/places.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Each call draws a lane anew, so the way back need not be the way there.
const TilePath& laneTo(Hospital& hospital, Land from, int dormitory) {
    const auto lane = static_cast<std::size_t>(hospital.chance.between(0, 3));
    return hospital.walkways.toDormitory(from, dormitory)[lane];
}

void lieIn(Hospital& hospital, Person& member) {
    stop(member);
    member.doing = Doing::in_bed;
    member.tasks.clear();
    hospital.tell(InBed{member.id, hospital.staff(member.id).bed, true});
}

}  // namespace

bool isTaken(const Hospital& hospital, Bed bed) {
    for (const Person& person : hospital.people) {
        if ((person.doing == Doing::to_bed || person.doing == Doing::in_bed) &&
            hospital.staff(person.id).bed == bed)
            return true;
    }
    return false;
}

bool goToBed(Hospital& hospital, Id id, Bed bed) {
    Person* const member = hospital.people.find(id);
    if (!member || !member->isStaff() || member->room || member->isOnItsWayOut()) return false;
    // The player may hold it over a room.
    if (member->doing == Doing::in_hand) {
        stepAside(hospital, *member);
    } else if (!member->isAtLarge()) {
        return false;
    }
    // Read after stepAside, so that the lane is joined from where the member stands now.
    const Tile here = member->walker.tile;
    const TilePath& lane = laneTo(hospital, hospital.ground.getLandID(here), bed.dormitory);
    auto way = lane.empty() ? std::nullopt : joinLane(hospital.ground, here, lane);
    // Checked before any work is cancelled: a member at large that finds no way keeps its task and
    // its pace.
    if (!way || way->empty()) return false;
    if (member->doing == Doing::to_litter || member->doing == Doing::cleaning)
        cleanerCancelWork(hospital, *member);
    letGo(*member);
    member->tasks.clear();
    member->doing = Doing::to_bed;
    // Whoever walks there hurries, and back as well.
    member->pace = 50;
    member->pace_until = never;
    hospital.staff(id).bed = bed;
    setOut(hospital, *member, std::move(*way));
    return true;
}

void layDown(Hospital& hospital, Id id, Bed bed) {
    Person* const member = hospital.people.find(id);
    if (!member || !member->isStaff()) return;
    if (member->room) removeFromRoom(hospital, *member, Leaves::at_once);
    letGo(*member);
    // Even who is in the air by now.
    member->held = {};
    // Nobody walks here, so the last tile of a lane from home serves as the place to lie; without
    // a lane it is the gate.
    const TilePath& lane = laneTo(hospital, Land::home, bed.dormitory);
    putDown(*member, {}, lane.empty() ? hospital.gate : lane.back());
    hospital.staff(id).bed = bed;
    lieIn(hospital, *member);
}

void layDown(Hospital& hospital) {
    for (const Person& person : hospital.people) {
        if (person.doing == Doing::to_bed) layDown(hospital, person.id, Bed(hospital.staff(person.id).bed));
    }
}

void getUp(Hospital& hospital, Id id) {
    Person* const member = hospital.people.find(id);
    if (!member || member->doing != Doing::in_bed) return;
    // The record is emptied, but the message and the way back still need the old bed.
    const Bed bed = std::exchange(hospital.staff(id).bed, {});
    hospital.tell(InBed{id, bed, false});
    member->doing = Doing::from_bed;
    setOut(hospital, *member, backwards(laneTo(hospital, Land::home, bed.dormitory)));
}

void arrivedAtBed(Hospital& hospital, Person& member) {
    if (member.doing == Doing::to_bed) return lieIn(hospital, member);
    // Home again, so the hurry from goToBed ends. Whoever stands on no land by now is put at the
    // gate.
    letGo(member);
    member.pace = 100;
    if (hospital.ground.getLandID(member.walker.tile) == Land::none) putDown(member, {}, hospital.gate);
}

}  // namespace hospital
