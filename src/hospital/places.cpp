/*
 * Takes people into rooms and out again, and keeps a room's lists and its places in step with what
 * each person believes about itself. On the way in, dispatchToRoom admits somebody while it is
 * still before the door, arriveAtDoor gives it a place, and arriveAtTarget starts what it came
 * for. On the way out, removeFromRoom frees the place first, and only then does the person walk to
 * the door, where moveOutRoom lets it go. doCallback then takes up the last task it had in mind.
 * Each walk or wait ends the function that began it, so doing, target and until must hold what the
 * next step needs.
 */
#include "hospital/places.h"

#include <algorithm>
#include <utility>

#include "data/rooms.h"
#include "data/workplaces.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/devices.h"
#include "hospital/lines.h"
#include "hospital/planner.h"
#include "hospital/rooms.h"
#include "hospital/studies.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

using Place = RoomTemplate::Place;

std::vector<Id>& insideOf(Room& room, const Person& person) {
    return person.isPatient() ? room.patientIds : room.memberIds;
}

std::vector<Place>& placesOf(Room& room, const Person& person) {
    return person.isPatient() ? room.room_pos : room.member_pos;
}

// The first free place is its own from now on; null when there is none.
const Place* takePlace(Room& room, Person& person) {
    auto& places = placesOf(room, person);
    const auto free = std::ranges::find(places, false, &Place::num);
    // Places count from 1, so that 0 can mean none: with the first two taken, the iterator is 2
    // past the beginning and person.place becomes 3. giveUpPlace subtracts the 1 again.
    person.place = free == places.end() ? 0 : static_cast<int>(free - places.begin()) + 1;
    if (!person.place) return nullptr;
    free->num = true;
    return &*free;
}

// --- In.

// The player has put somebody before its door, who takes it over after those who are being treated.
bool isTakenOver(const Hospital& hospital, const Room& room) {
    for (const Person& person : hospital.people) {
        if (person.doing == Doing::in_hand && person.target == room.id) return true;
    }
    return false;
}

// One works alone, but rests and learns in company. A patient needs somebody who treats it, but for the
// toilet.
bool canComeIn(const Hospital& hospital, const Room& room, const Person& person) {
    // Those who were admitted but are still walking to the door count too, as admit lists them at
    // once. With three places and two ids in patientIds, one more patient may come, even if nobody
    // has sat down yet.
    if (person.isPatient())
        return room.patientIds.size() < room.room_pos.size() &&
               (!room.memberIds.empty() || room.type == toilet_room) && !isTakenOver(hospital, room);
    return isRestful(room.type) ? room.memberIds.size() < room.member_pos.size() : room.memberIds.empty();
}

// It counts as inside from now on, wherever it is.
void admit(Hospital& hospital, Person& person, Room& room) {
    // The line has to be left while spot still says so; the fields below are overwritten right
    // after.
    if (person.spot == Spot::line) leaveLine(hospital, person, room);
    insideOf(room, person).push_back(person.id);
    person.room = person.target = room.id;
    person.spot = Spot::inside;
    if (person.isStaff()) {
        Id& own = hospital.staff(person.id).helps_from;
        // Coming to the room it was lent from ends the loan, and so does going to rest or learn.
        // In any other room helps_from stays as it is.
        if (own == room.id || isRestful(room.type)) own = {};
        // Nobody leaves again before the first patients had time to come.
        room.needed_at = hospital.now;
        return hospital.tell(StaffPlaced{person.id, room.id, {}, true});
    }
    hospital.patient(person.id).z = room.land;
    hospital.tell(RowChanged{person.id, RowChanged::What::changed});
}

// The room in which it is. Null when that has gone or closed meanwhile: then it is on its way out.
Room* roomStillOpen(Hospital& hospital, Person& person) {
    Room* const room = hospital.rooms.find(person.room);
    if (room && room->isAvailable()) return room;
    // A room that is closed but still there must get its place and its list entry back, so the
    // whole way out is taken. If the room has gone, only the person needs clearing. After null a
    // caller has to return at once, because the person may already be on its way to something
    // else.
    room ? removeFromRoom(hospital, person) : letGo(person);
    return nullptr;
}

// At a desk and in a study room, staff is there at once.
bool hasDesks(const Room& room) {
    return room.type == desk_room || room.type == study_room;
}

void standAtDesk(Hospital& hospital, Person& member, Room& room) {
    const Place* const place = takePlace(room, member);
    if (!place) return removeFromRoom(hospital, member);
    // A place with a tile for the cure has the member stand there from the beginning; the idle
    // tile serves for places without one.
    putDown(member, room.id, place->cure.value_or(place->idle));
    member.facing = Facing::down_x;
    arriveAtTarget(hospital, member);
}

// From one side of the door or the other. Some patients are called in, and there at a wink.
void findPathInsideRoom(Hospital& hospital, Person& person, Room& room) {
    const Place* const place = takePlace(room, person);
    if (!place) {
        if (person.isStaff()) return removeFromRoom(hospital, person);
        // It was admitted but got no place, so it is taken off the list again by hand and goes
        // back before the door. The last argument puts it at the head of the line, as it had its
        // turn already.
        std::erase(room.patientIds, person.id);
        putDown(person, {}, room.enter);
        return lineUp(hospital, person, room, true);
    }
    const Staff* const caller = person.isPatient() ? whoCallsIn(hospital, room) : nullptr;
    if (caller) hospital.tell(Effect{person.id, Shown::called_in, caller->gear_level});
    // Without a caller everybody walks. Somebody who is called in does so only if its place is the
    // very tile inside the door, where there is nothing to skip.
    const bool walks = !caller || place->idle == room.inside;
    auto way = walks ? wayInside(hospital, room, room.inside, place->idle) : std::nullopt;
    // Either it was called in, or no way leads to the place. Both times it is put on its place and
    // sets out with an empty way, so that it still arrives by the usual step and arriveAtTarget
    // follows.
    if (!way) {
        putDown(person, room.id, place->idle);
        way.emplace();
    } else if (person.walker.tile == room.outside) {
        // The way was searched from the tile inside the door. arriveAtDoor puts people on the
        // outside tile, so they need this step first; placeInRoom puts them inside already.
        way->insert(way->begin(), room.inside);
    }
    person.doing = Doing::to_place;
    setOut(hospital, person, std::move(*way));
}

// The witch doctor's room has a cabin behind its first place, where staff changes on the way in and out.
void enterCabin(Hospital& hospital, Person& member, const Room& room) {
    // Three tiles off the first place along y: with its idle tile at (5, 9), the cabin is at (5,
    // 6). comeOutOfCabin brings the member back to the idle tile when the 1.4 seconds are up.
    putDown(member, room.id, room.member_pos.front().idle + Tile{0, -3});
    member.doing = Doing::changing;
    member.since = hospital.now;
    member.until = hospital.now + milliseconds(1400);
    hospital.tell(CabinUsed{room.id, true});
}

// --- Out.

void clearCabin(Hospital& hospital, const Person& person, const Room& room) {
    if (room.type == witch_doctor && person.isStaff()) hospital.tell(CabinUsed{room.id, false});
}

// It belongs to the room no more: its place is free, and nobody treats it or is treated by it.
void giveUpPlace(Hospital& hospital, Person& person, Room& room) {
    // Care and desk light end while the person still has its room and place; everything below
    // wipes these out.
    stopCare(hospital, person, room);
    if (person.isStaff()) lightDesk(hospital, person, false);
    auto& places = placesOf(room, person);
    // Somebody admitted who hasn't reached the door yet has place 0 and nothing to free. The upper
    // bound keeps a number that doesn't fit this room's places from being used as an index.
    if (person.place >= 1 && person.place <= static_cast<int>(places.size()))
        places[static_cast<std::size_t>(person.place) - 1].num = false;
    person.place = 0;
    person.until = never;
    std::erase(insideOf(room, person), person.id);
    person.room = {};
    person.spot = Spot::none;
    stop(person);
}

// Out of work until the builders have gone: it stays before the door. While everybody belongs to one room, it
// has none meanwhile, and takes any other.
bool staysAtDoor(const Hospital& hospital, const Person& person, const Room& room) {
    return person.isStaff() && person.tasks.empty() && !room.in_service && !isRestful(room.type) &&
           !hospital.conditions.links;
}

void sendLineAway(Hospital& hospital, const Room& room) {
    // Goes through a copy, because removeFromRoom takes each patient out of this very line.
    for (const Id waiting : std::vector(room.patients_in_line)) {
        if (Person* const patient = hospital.people.find(waiting)) removeFromRoom(hospital, *patient);
    }
}

}  // namespace

void arrivedAtRoom(Hospital& hospital, Person& person) {
    Room* const room = hospital.rooms.find(person.target);
    if (!room || !room->isAvailable()) return letGo(person);
    dispatchToRoom(hospital, person, *room);
}

void dispatchToRoom(Hospital& hospital, Person& person, Room& room) {
    // This kind of patient goes to the head of every line.
    constexpr int pushes_in = 306010;
    // Staff that came to work is let go and can be planned anew. Others join the line, but whoever
    // is in it already keeps its position, since spot is no longer none.
    if (!canComeIn(hospital, room, person)) {
        // Somebody else was faster, and nobody waits for work.
        if (person.isStaff() && !isRestful(room.type)) return letGo(person);
        if (person.spot == Spot::none) lineUp(hospital, person, room, person.model == pushes_in);
        return;
    }
    if (person.isPatient()) finishUse(hospital, person);
    // Admitted before it walks to the door, so that nobody else can be given the same place in the
    // meantime.
    admit(hospital, person, room);
    person.doing = Doing::to_door;
    addAi2Member(hospital, person, room.enter);
}

void arriveAtDoor(Hospital& hospital, Person& person) {
    Room* const room = roomStillOpen(hospital, person);
    if (!room) return;
    if (person.isStaff() && hasDesks(*room)) return standAtDesk(hospital, person, *room);
    if (room->type == desk_room) {
        // Patients at a desk are treated from where they stand: the place is only marked as taken,
        // without a walk to it.
        takePlace(*room, person);
        return arriveAtTarget(hospital, person);
    }
    if (person.isPatient()) {
        // It is cool inside.
        int& fever = hospital.patient(person.id).fever;
        // Never below zero: a fever of 50 becomes 30, one of 12 becomes 0.
        fever = std::max(0, fever - 20);
    }
    hospital.tell(DoorOpened{room->id});
    putDown(person, room->id, room->outside);
    findPathInsideRoom(hospital, person, *room);
}

void arriveAtTarget(Hospital& hospital, Person& person) {
    Room* const room = roomStillOpen(hospital, person);
    if (!room) return;
    if (person.isPatient()) {
        person.doing = Doing::waiting;
        // Nobody would come for the patient in these two: a toilet has no staff, and listStaff in
        // planner.cpp passes over desks. In other rooms it stays waiting until a member at its
        // post is served.
        if (room->type == desk_room || room->type == toilet_room) beginCure(hospital, person, *room);
    } else if (room->type == rest_room) {
        beginRest(hospital, person, *room);
    } else if (room->type == witch_doctor) {
        // Not at its post yet: that follows in comeOutOfCabin, once it has changed.
        enterCabin(hospital, person, *room);
    } else {
        person.doing = room->type == study_room ? Doing::studying : Doing::at_post;
    }
}

bool placeInRoom(Hospital& hospital, Id id, Id room_id) {
    Person* const member = hospital.people.find(id);
    Room* const room = hospital.rooms.find(room_id);
    if (!member || !room || !room->isAvailable() || member->doing == Doing::flying) return false;
    // Somebody else's hospital may name any room, also one without an inside.
    if (!hasPlaceFor(room->type, static_cast<int>(member->kind))) return false;
    // Whoever learns isn't disturbed.
    if (room->type == study_room && !canComeIn(hospital, *room, *member)) return false;
    // From here on things change; every check that can refuse comes before, so that false leaves
    // the member where it was.
    if (member->room) removeFromRoom(hospital, *member, Leaves::at_once);
    hospital.staff(id).in_costume = false;
    hospital.staff(id).helps_from = {};
    // In a room for work this is the one member there, as two never work together. In a rest room
    // it is the one with the highest hp.
    if (!canComeIn(hospital, *room, *member)) {
        // Of those who rest, the most rested.
        const Id leaver = *std::ranges::max_element(room->memberIds, {},
                                                    [&](Id other) { return hospital.staff(other).hp; });
        removeFromRoom(hospital, *hospital.people.find(leaver));
    }
    admit(hospital, *member, *room);
    if (hasDesks(*room)) {
        standAtDesk(hospital, *member, *room);
    } else {
        putDown(*member, room->id, room->inside);
        findPathInsideRoom(hospital, *member, *room);
    }
    return true;
}

void removeFromRoom(Hospital& hospital, Person& person, Leaves how) {
    Room* const room = hospital.rooms.find(person.room);
    if (!room) return;
    if (person.isPatient()) {
        hospital.tell(RowChanged{person.id, RowChanged::What::changed});
        leaveDevice(hospital, person);
    } else {
        hospital.tell(StaffPlaced{person.id, room->id, {}, false});
    }
    // In a line it has no place to free and no way out to walk, so it goes straight on to its next
    // task.
    if (person.spot == Spot::line) {
        leaveLine(hospital, person, *room);
        stop(person);
        return doCallback(hospital, person);
    }
    const bool was_at_work = person.isStaff() && !isRestful(room->type);
    // Admitted, but still on its way to the door. It never went in, so it needs no way out either.
    const bool is_outside = person.doing == Doing::to_door;
    giveUpPlace(hospital, person, *room);
    if (person.isPatient() && room->type == toilet_room) {
        int& mood = hospital.patient(person.id).needs.mood;
        // A visit is worth 5, up to 100: a mood of 98 ends at 100.
        mood = std::min(mood + 5, 100);
    }
    if (is_outside) {
        doCallback(hospital, person);
    } else if (how != Leaves::at_once) {
        findPathOutRoom(hospital, person, *room);
    } else if (person.isStaff()) {
        hospital.staff(person.id).in_costume = false;
        clearCabin(hospital, person, *room);
    }
    // Being taken away at once counts as leaving for good: the line is sent away and the work
    // cancelled, as on foot. The room is asked last whether it is empty, after all who had to go
    // were told.
    if (was_at_work && how != Leaves::relieved) {
        sendLineAway(hospital, *room);
        if (how != Leaves::alone) cancelWork(hospital, *room);
    }
    tellWhenEmpty(hospital, *room);
}

void findPathOutRoom(Hospital& hospital, Person& person, Room& room) {
    if (person.isStaff() && hospital.staff(person.id).in_costume) {
        // First it changes back. Its room field is empty already, which tells comeOutOfCabin to
        // call this function again; by then in_costume must be false, or it would return to the
        // cabin.
        person.target = room.id;
        return enterCabin(hospital, person, room);
    }
    clearCabin(hospital, person, room);
    if (room.type == desk_room) {
        if (person.walker.floor) putDown(person, {}, room.enter);
        // Asked before doCallback, which takes a task off the list and so could change the answer.
        // The target is set after it, because letGo in there clears it.
        const bool stays = staysAtDoor(hospital, person, room);
        doCallback(hospital, person);
        if (stays) person.target = room.id;
        return;
    }
    person.doing = Doing::to_exit;
    person.target = room.id;
    if (person.walker.tile == room.outside) return setOut(hospital, person, {});
    // Without a way inside, it goes in a single step to the outside tile. Somebody standing on
    // that tile already has set out with an empty way above.
    auto way = wayInside(hospital, room, person.walker.tile, room.inside).value_or(TilePath());
    way.push_back(room.outside);
    setOut(hospital, person, std::move(way));
}

void comeOutOfCabin(Hospital& hospital, Person& member) {
    Room* const room = hospital.rooms.find(member.walker.floor);
    hospital.staff(member.id).in_costume = !member.isOnItsWayOut();
    member.doing = Doing::at_post;
    if (!room) return letGo(member);
    putDown(member, room->id, room->member_pos.front().idle);
    if (!member.room) findPathOutRoom(hospital, member, *room);
}

void moveOutRoom(Hospital& hospital, Person& person) {
    // Looked up first, because letGo clears the target.
    Room* const room = hospital.rooms.find(person.target);
    letGo(person);
    if (room) {
        hospital.tell(DoorOpened{room->id});
        putDown(person, {}, getWalkableTile(hospital, room->enter).value_or(room->enter));
        if (staysAtDoor(hospital, person, *room)) {
            // Free, but with a target: awaitsItsRoom recognizes those who stay before the door by
            // this pair.
            person.target = room->id;
            return tellWhenEmpty(hospital, *room);
        }
        tellWhenEmpty(hospital, *room);
    } else {
        putDown(person, {}, hospital.gate);
    }
    if (person.tasks.empty()) return addAi2Member(hospital, person, hospital.gate);
    doCallback(hospital, person);
}

void doCallback(Hospital& hospital, Person& person) {
    letGo(person);
    if (person.tasks.empty()) return;
    const Task task = person.tasks.back();
    // The last task pushed is the first done. It is taken off before it is carried out, so that a
    // step which comes back here finds the next one and doesn't repeat this one.
    person.tasks.pop_back();
    switch (task.what) {
        case Task::What::next_room:
            findBestPath(hospital, person);
            return;
        case Task::What::work:
            // If the room has gone meanwhile, the member simply stays free.
            if (const Room* const room = hospital.rooms.find(task.room)) goToWork(hospital, person, *room);
            return;
        case Task::What::gate:
            return addAi2Member(hospital, person, hospital.gate);
        case Task::What::line_up:
            if (Room* const room = hospital.rooms.find(task.room)) reOrderPatient(hospital, *room);
            return;
        case Task::What::leave:
            return person.isPatient() ? doPatientOut(hospital, person, task.ending)
                                      : doMemberOut(hospital, person);
    }
}

// Clears only what it is about. Room, spot and place are left alone, so somebody inside has to go
// through giveUpPlace as well.
void letGo(Person& person) {
    person.doing = Doing::free;
    person.target = {};
    person.until = never;
}

bool awaitsItsRoom(const Hospital& hospital, const Person& person) {
    const Room* const room =
        person.isStaff() && person.doing == Doing::free ? hospital.rooms.find(person.target) : nullptr;
    return room && !room->in_service;
}

const Staff* whoCallsIn(const Hospital& hospital, const Room& room) {
    if (room.memberIds.empty() || room.type == toilet_room) return nullptr;
    // Only the member who came first is asked; others in the room have no say.
    const Staff& first = hospital.staff(room.memberIds.front());
    return first.kind->special() == StaffSkill::next_please ? &first : nullptr;
}

}  // namespace hospital
