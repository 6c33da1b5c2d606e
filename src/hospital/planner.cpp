/*
 * Decides who goes where next. plan goes over the hospital and fills the work lists, most of them
 * only once they have run empty; serve then takes at most one entry from each list and acts on it.
 * Time may pass between the two, so an entry is only a hint, and ids are looked up again when
 * their turn comes. Choosing a room ends in sendTo, which sets the goal and starts the walk, and
 * leapsTo may then replace that walk with a short absence that endLeap finishes. Whether somebody
 * really gets in is decided at the door, in places.cpp.
 */
#include "hospital/planner.h"

#include <algorithm>
#include <climits>
#include <functional>
#include <utility>

#include "data/care_rules.h"
#include "data/map/tiles.h"
#include "hospital/care.h"
#include "hospital/devices.h"
#include "hospital/flights.h"
#include "hospital/lines.h"
#include "hospital/litter.h"
#include "hospital/places.h"
#include "hospital/rides.h"
#include "hospital/rooms.h"
#include "hospital/staffing.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// For toilets and for treatment alike, a room with a load of 5 can still be chosen and one with 6
// can't.
constexpr int longest_line = 6;

// The first who doesn't work any more leaves its room. One in each pass, so that a hospital never stands
// empty.
void sendUnwillingStaffOut(Hospital& hospital) {
    for (Person& member : hospital.people) {
        if (!member.isStaff() || member.isHeld() || member.spot != Spot::inside) continue;
        const Room* const room = hospital.rooms.find(member.room);
        if (!room || isRestful(room->type) || isWilling(hospital, member) || member.doing == Doing::to_exit)
            continue;
        return removeFromRoom(hospital, member);
    }
}

void listStaff(Hospital& hospital) {
    auto& to_patients = hospital.work[Hospital::patients_for_staff];
    // Asked once before the loop. The list stops being empty with its first entry, so a check
    // inside would let only one member in per pass.
    const bool asks_for_patients = to_patients.entries.empty();
    for (const Person& member : hospital.people) {
        if (!member.isStaff()) continue;
        // Tired staff is added in every pass, even while older entries wait; addOnce keeps it from
        // standing there twice. Somebody on its way to work may still turn round, but nobody at
        // its post is listed here.
        if ((isIdle(member) || isOnWayToWork(hospital, member)) && isTired(hospital, member))
            hospital.work[Hospital::rooms_for_staff].addOnce(member.id);
        if (!asks_for_patients || member.doing != Doing::at_post) continue;
        const Room* const room = hospital.rooms.find(member.room);
        // At a desk the cure begins by itself when the patient arrives, so its staff has nobody to
        // look for.
        if (room && room->type != desk_room && !room->patientIds.empty()) to_patients.addOnce(member.id);
    }
}

void listRooms(Hospital& hospital) {
    auto& for_staff = hospital.work[Hospital::staff_for_rooms];
    auto& for_patients = hospital.work[Hospital::patients_for_rooms];
    const bool asks_for_staff = for_staff.entries.empty(), asks_for_patients = for_patients.entries.empty();
    for (Room& room : hospital.rooms) {
        // However the last one has left it.
        tellWhenEmpty(hospital, room);
        // Patients inside or a load count as need, also in a room that is closed just now: this
        // comes before the check for that.
        if (!room.patientIds.empty() || loadOf(hospital, room)) room.needed_at = hospital.now;
        if (!room.isAvailable()) continue;
        const bool staffed = !room.memberIds.empty();
        // Only rooms that ask for a profession, and only while no member is on its way there, so
        // that two don't set out for one post.
        if (asks_for_staff && !staffed && room.profession && !getOnWayNum(hospital, room.id, false))
            for_staff.addOnce(room.id);
        // Enough places alone won't do: somebody has to be there to treat, except in a toilet.
        if (asks_for_patients && !room.patients_in_line.empty() &&
            room.patientIds.size() < room.room_pos.size() && (staffed || room.type == toilet_room))
            for_patients.addOnce(room.id);
        if (isRestful(room.type) && !room.staff_in_line.empty() &&
            room.memberIds.size() < room.member_pos.size()) {
            // Rest rooms need no turn in a work list: the first in line goes in right now, one for
            // each room and pass.
            if (Person* const first = hospital.people.find(room.staff_in_line.front()))
                dispatchToRoom(hospital, *first, room);
        }
    }
}

void listDevices(Hospital& hospital) {
    auto& list = hospital.work[Hospital::people_for_devices];
    if (!list.entries.empty()) return;
    for (const Device& device : hospital.devices) {
        if (device.placed && !isInUse(hospital, device)) list.addOnce(device.id);
    }
}

void listCleaners(Hospital& hospital) {
    auto& list = hospital.work[Hospital::litter_for_cleaners];
    if (!list.entries.empty()) return;
    for (const Person& cleaner : hospital.people) {
        const bool has_work = !hospital.litter.empty() || flies(hospital, cleaner);
        if (cleaner.kind == Kind::cleaner && has_work && isIdle(cleaner) && isWilling(hospital, cleaner))
            list.addOnce(cleaner.id);
    }
}

// Whoever needs the toilet gives up nothing for it: it leaves a line for good only when it sets out.
void listToilets(Hospital& hospital) {
    auto& list = hospital.work[Hospital::toilets];
    if (!list.entries.empty()) return;
    for (const Person& patient : hospital.people) {
        // Those walking to a room, inside one or being treated are passed over; they are listed
        // once they are free or in line.
        if (patient.isPatient() && !patient.isHeld() && hospital.patient(patient.id).needs_toilet &&
            (patient.doing == Doing::free || patient.doing == Doing::in_line))
            list.addOnce(patient.id);
    }
}

void listPatients(Hospital& hospital) {
    auto& list = hospital.work[Hospital::rooms_for_patients];
    if (!list.entries.empty()) return;
    for (const Person& patient : hospital.people) {
        if (patient.isPatient() && isIdle(patient)) list.addOnce(patient.id);
    }
}

// Of these rooms the one with the shortest way to it, and this way.
struct Choice {
    Room* room = nullptr;
    int length = INT_MAX;
};
// Every id has to belong to a room that still exists, as the result is used unchecked. An empty
// list gives no room. Of equal lengths the earlier room wins, and a room without a way counts as
// 0: of 12, none and 7, the second is chosen.
Choice nearest(Hospital& hospital, const Person& person, const std::vector<Id>& rooms) {
    Choice best;
    for (const Id id : rooms) {
        Room* const room = hospital.rooms.find(id);
        // Where no way leads, somebody stands at once.
        const int length = lengthTo(hospital, person.walker.tile, room->enter).value_or(0);
        if (length < best.length) best = {room, length};
    }
    return best;
}

// It isn't on the room's list yet and holds no place there. Others may come first, and
// dispatchToRoom sorts that out on arrival.
void sendTo(Hospital& hospital, Person& person, const Room& room) {
    leaveDevice(hospital, person);
    person.doing = Doing::to_room;
    person.target = room.id;
    noteOnWay(hospital, person);
    addAi2Member(hospital, person, room.enter);
}

// Somebody is treated there, or whoever comes is treated at once.
bool isAtWork(const Room& room) {
    // With staff there, only one case fails: people in line, but nobody inside. Then the next
    // place is already meant for somebody else.
    return !room.memberIds.empty() && (!room.patientIds.empty() || room.patients_in_line.empty());
}

// How somebody gets to a room without walking: for how long it is nowhere, and what one sees of it here and
// there.
struct Leap {
    // Zero means that there is no leap, and that the person walks.
    Step takes = 0;
    Shown leaves = Shown::nothing, appears = Shown::nothing;
    int gear_level = 0;
};

Leap leapOf(const Hospital& hospital, const Person& person) {
    if (person.isPatient()) {
        const auto portal = hospital.patient(person.id).portal;
        if (portal == Patient::Portal::none) return {};
        return portal == Patient::Portal::blue
                   ? Leap{milliseconds(800), Shown::vanishes, Shown::appears}
                   : Leap{milliseconds(800), Shown::vanishes_pink, Shown::appears_pink};
    }
    const Staff& staff = hospital.staff(person.id);
    if (staff.kind->special() == StaffSkill::teleport)
        return {milliseconds(500), Shown::leaps, Shown::leaps, staff.gear_level};
    if (staff.kind->special() == StaffSkill::ribbon_blink)
        return {milliseconds(500), Shown::leaps_pink, Shown::leaps_pink, staff.gear_level};
    return {};
}

// Some who work there call whoever comes first.
bool isCalledTo(const Hospital& hospital, const Person& person, const Room& room) {
    const Staff* const caller = person.isPatient() ? whoCallsIn(hospital, room) : nullptr;
    // All of it is needed: a caller in full gear, nobody inside and nobody in line. Otherwise the
    // patient walks like the others.
    return caller && caller->isInFullGear() && room.patientIds.empty() && room.patients_in_line.empty();
}

// Whether somebody is on its way without a step. It is there when it is let go again.
bool leapsTo(Hospital& hospital, Person& person, const Room& room) {
    // Has to follow sendTo, because endLeap reads the goal from doing and target. A portal or a
    // skill of its own comes first; somebody who is merely called is away for 100 milliseconds,
    // without any effect shown.
    Leap leap = leapOf(hospital, person);
    if (!leap.takes && isCalledTo(hospital, person, room)) leap.takes = milliseconds(100);
    if (!leap.takes) return false;
    if (leap.leaves != Shown::nothing) hospital.tell(Effect{person.id, leap.leaves, leap.gear_level});
    // Put down on its own tile, it waits there while it is held, and doesn't go on along the way
    // that sendTo gave it.
    putDown(person, {}, person.walker.tile);
    person.held = {Hold::portal, hospital.now + leap.takes};
    return true;
}

// Rest rooms with a free place; without one, those where fewest wait.
std::vector<Id> getRestRooms(const Hospital& hospital) {
    std::vector<Id> rooms;
    int fewest = INT_MAX;
    for (const Room& room : hospital.rooms) {
        if (room.type != rest_room || !room.isAvailable()) continue;
        const int coming = getOnWayNum(hospital, room.id, false);
        const bool has_place =
            room.memberIds.size() + static_cast<std::size_t>(coming) <= room.member_pos.size();
        // With has_place the wait is -1, which beats every real one, as those start at 0. Of waits
        // 2, -1, 3 and -1, the second and fourth room remain: a lower value empties the list, an
        // equal one joins it.
        const int wait = has_place ? -1 : static_cast<int>(room.staff_in_line.size()) + coming;
        if (wait < fewest) rooms.clear();
        fewest = std::min(fewest, wait);
        if (wait == fewest) rooms.push_back(room.id);
    }
    return rooms;
}

template <class Serve>
void serveOne(WorkList& list, Serve serve) {
    if (list.cursor >= list.entries.size()) {
        list.cursor = 0;
        return;
    }
    // The cursor moves on while the erased entry lets the others move up, so every second one is
    // taken. From A, B, C, D it takes A, then C; then it stands at 2 with two left, and that call
    // only sets it back to 0. B and D follow in later rounds.
    const auto entry = list.entries.begin() + static_cast<std::ptrdiff_t>(list.cursor++);
    const Id id = *entry;
    // Taken off before it is served, so that serving may put the same id on the list again. The id
    // is copied above, since erasing makes the iterator useless.
    list.entries.erase(entry);
    serve(id);
}

// To the nearest toilet with a short line.
void findToilet(Hospital& hospital, Person& patient) {
    std::vector<Id> toilets;
    for (const Room& room : hospital.rooms) {
        if (room.type == toilet_room && room.isAvailable() && loadOf(hospital, room) < longest_line)
            toilets.push_back(room.id);
    }
    // Checked anew, because since it was listed the patient may have been called in or picked up.
    const Room* const here = hospital.rooms.find(patient.room);
    if (toilets.empty() || (here && here->type == toilet_room) || patient.isHeld()) return;
    if (patient.doing != Doing::free && patient.doing != Doing::in_line) return;
    // Only now, with a toilet to go to, does it give up its position in the line.
    if (patient.room) removeFromRoom(hospital, patient);
    sendToNearest(hospital, patient, toilets);
}

}  // namespace

void WorkList::addOnce(Id id) {
    // An id that is listed already keeps its earlier turn.
    if (std::ranges::find(entries, id) == entries.end()) entries.push_back(id);
}

void plan(Hospital& hospital) {
    // How another player's staff feels, nobody knows.
    if (hospital.conditions.own) sendUnwillingStaffOut(hospital);
    listStaff(hospital);
    listRooms(hospital);
    shareLines(hospital);
    if (hospital.conditions.own) shareWork(hospital);
    listToilets(hospital);
    listDevices(hospital);
    listCleaners(hospital);
    listPatients(hospital);
}

// Each list gets one turn in a call, so a long list can't hold up the others. Ids of people, rooms
// or devices that have gone are dropped without a word.
void serve(Hospital& hospital) {
    const auto forPerson = [&](Hospital::Work work, auto serve) {
        serveOne(hospital.work[work], [&](Id id) {
            if (Person* const person = hospital.people.find(id)) serve(hospital, *person);
        });
    };
    const auto forRoom = [&](Hospital::Work work, auto serve) {
        serveOne(hospital.work[work], [&](Id id) {
            if (Room* const room = hospital.rooms.find(id)) serve(hospital, *room);
        });
    };
    forPerson(Hospital::rooms_for_patients, [](Hospital& hospital, Person& patient) {
        // It may have found something to do since it was listed, and would be torn out of it.
        if (isIdle(patient)) findBestPath(hospital, patient);
    });
    forPerson(Hospital::rooms_for_staff, [](Hospital& hospital, Person& member) {
        if (isIdle(member) || isOnWayToWork(hospital, member)) findBestPath(hospital, member);
    });
    serveOne(hospital.work[Hospital::people_for_devices], [&](Id id) {
        if (Device* const device = hospital.devices.find(id)) findUser(hospital, *device);
    });
    forPerson(Hospital::toilets, findToilet);
    forPerson(Hospital::litter_for_cleaners, [](Hospital& hospital, Person& cleaner) {
        // The special work comes first; ordinary litter is looked for only if there was none.
        if (!autoCleanSpecial(hospital, cleaner)) findCloseMemberForCleaner(hospital, cleaner);
    });
    forPerson(Hospital::patients_for_staff, findNextCure);
    forRoom(Hospital::patients_for_rooms, callOrderPatient);
    forRoom(Hospital::staff_for_rooms, findCloseMemberForSupport);
}

// True means that it set out or joined a line. False leaves it free, though a patient without a
// suitable room has been handed to getNextRoom.
bool findBestPath(Hospital& hospital, Person& person) {
    if (person.isHeld() || (person.isStaff() && hospital.now < hospital.staff(person.id).no_work_until))
        return false;
    const auto rooms = person.isPatient() ? getRoomsForPatient(hospital, person.id) : getRestRooms(hospital);
    const Choice best = nearest(hospital, person, rooms);
    if (!best.room) {
        if (person.isPatient()) getNextRoom(hospital, person);
        return false;
    }
    // It joins the line from where it is, but not in the middle of a street.
    if (person.isStaff() && hasEnoughAtDoor(*best.room) &&
        hospital.ground.getLandID(person.walker.tile) != Land::none) {
        lineUp(hospital, person, *best.room);
        return true;
    }
    sendTo(hospital, person, *best.room);
    if (!leapsTo(hospital, person, *best.room)) checkBalanceCar(hospital, person);
    return true;
}

void endLeap(Hospital& hospital, Person& person) {
    // Only somebody still bound for a room is moved. If its goal changed or the room has gone, it
    // reappears where it vanished.
    const Room* const room = person.doing == Doing::to_room ? hospital.rooms.find(person.target) : nullptr;
    // Read before the portal is cleared below, or the effect for appearing would be lost. A portal
    // is good for one leap, even if the room has gone.
    const Leap leap = leapOf(hospital, person);
    if (leap.appears != Shown::nothing) hospital.tell(Effect{person.id, leap.appears, leap.gear_level});
    if (person.isPatient()) hospital.patient(person.id).portal = Patient::Portal::none;
    if (!room) return;
    putDown(person, {}, getWalkableTile(hospital, room->enter).value_or(room->enter));
    // Standing before the door with an empty way, it arrives there like somebody who walked.
    setOut(hospital, person, {});
}

bool sendToNearest(Hospital& hospital, Person& person, const std::vector<Id>& rooms) {
    const Choice best = nearest(hospital, person, rooms);
    if (best.room) sendTo(hospital, person, *best.room);
    return best.room;
}

Rest sendToRest(Hospital& hospital, Id id) {
    Person* const member = hospital.people.find(id);
    if (!member || !member->isStaff() || member->isHeld() || member->isOnItsWayOut()) return Rest::not_now;
    switch (member->doing) {
        case Doing::to_bed:
        case Doing::in_bed:
        case Doing::from_bed:
        case Doing::leaving:
            return Rest::not_now;
        default:
            break;
    }
    // Asked before anything is given up, so that without a rest room the member goes on with what
    // it is doing.
    if (getRestRooms(hospital).empty()) return Rest::has_no_room;
    if (!member->room) {
        if (member->doing == Doing::to_litter || member->doing == Doing::cleaning)
            cleanerCancelWork(hospital, *member);
        stop(*member);
        letGo(*member);
        return findBestPath(hospital, *member) ? Rest::goes : Rest::not_now;
    }
    const Room* const room = hospital.rooms.find(member->room);
    if (room && isRestful(room->type)) return Rest::not_now;
    // Pushed before it leaves, because doCallback looks for it once the member is out. As the last
    // task it is the first done, and there it leads to findBestPath and so to a rest room.
    member->tasks.push_back({Task::What::next_room});
    removeFromRoom(hospital, *member);
    return Rest::goes;
}

void goToWork(Hospital& hospital, Person& member, const Room& room) {
    sendTo(hospital, member, room);
    leapsTo(hospital, member, room);
}

void findCloseMemberForSupport(Hospital& hospital, Room& room) {
    Person* best = nullptr;
    int shortest = INT_MAX;
    for (Person& member : hospital.people) {
        if (!mayWorkIn(hospital, member, room) || !isIdle(member)) continue;
        if (!isWilling(hospital, member) || hospital.now < hospital.staff(member.id).no_work_until) continue;
        // Somebody waiting for its own room to open again is lent elsewhere only if patients are
        // already in line there.
        if (awaitsItsRoom(hospital, member) && room.patients_in_line.empty()) continue;
        // As in nearest, a member without a way counts as 0 and so comes before all who would have
        // to walk. Of equal lengths, the first found goes.
        const int length = lengthTo(hospital, member.walker.tile, room.enter).value_or(0);
        if (length < shortest) best = &member;
        shortest = std::min(shortest, length);
    }
    if (best) goToWork(hospital, *best, room);
}

std::vector<Id> getRoomsForPatient(const Hospital& hospital, Id id) {
    const Patient& patient = hospital.patient(id);
    const int type = neededRoom(patient);
    std::vector<Id> rooms;
    if (isDiseaseLocked(type, patient.m, hospital.conditions.researchOf(type))) return rooms;
    // First where somebody treats at once, then wherever there is a line.
    for (const bool ready : {true, false}) {
        // Of two with equal lines, the one where nobody is being treated.
        std::pair shortest(longest_line - 1, true);
        for (const Room& room : hospital.rooms) {
            if (room.type != type || !room.isAvailable()) continue;
            if (ready && !isAtWork(room)) continue;
            const std::pair wait(loadOf(hospital, room), !room.patientIds.empty());
            if (wait < shortest) rooms.clear();
            shortest = std::min(shortest, wait);
            if (wait == shortest) rooms.push_back(room.id);
        }
        if (!rooms.empty()) break;
    }
    return rooms;
}

}  // namespace hospital
