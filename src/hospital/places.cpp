#include "hospital/places.h"

#include <algorithm>
#include <utility>

#include "data/map/tiles.h"
#include "data/rooms.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/devices.h"
#include "hospital/lines.h"
#include "hospital/planner.h"
#include "hospital/studies.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

using Place = RoomTemplate::Place;

// This kind of patient goes to the head of every line.
constexpr int pushes_in = 306010;

std::vector<Place>& placesOf(Room& room, const Person& person) {
    return person.isPatient() ? room.room_pos : room.member_pos;
}

// The first free place, from 1; 0 when there is none.
int getNextIdlePos(std::vector<Place>& places) {
    const auto free = std::ranges::find(places, false, &Place::num);
    if (free == places.end()) return 0;
    free->num = true;
    return static_cast<int>(free - places.begin()) + 1;
}

void removeFromRoom(Hospital& hospital, Person& person) {
    if (person.isPatient()) return removePatientFromRoom(hospital, person);
    removeMemberFromRoom(hospital, person);
}

// Out of the line, and on with what it had in mind.
void stepOutOfLine(Hospital& hospital, Person& person, Room& room) {
    leaveLine(hospital, person, room);
    stop(person);
    letGo(person);
    doCallback(hospital, person);
}

// Its place is free again, and nobody treats it or is treated by it any more.
void leavePos(Hospital& hospital, Person& person, Room& room) {
    stopCare(hospital, person, room);
    if (person.isStaff()) lightDesk(hospital, person, false);
    auto& places = placesOf(room, person);
    if (person.place >= 1 && person.place <= static_cast<int>(places.size()))
        places[static_cast<std::size_t>(person.place) - 1].num = false;
    person.place = 0;
    person.until = never;
}

// The witch doctor's room has a cabin behind its first place, where staff changes on the way in and out.
void enterCabin(Hospital& hospital, Person& member, const Room& room) {
    putDown(member, room.id, room.member_pos.front().idle + Tile{0, -3});
    member.doing = Doing::changing;
    member.since = hospital.now;
    member.until = hospital.now + milliseconds(1400);
    hospital.tell(CabinUsed{room.id, true});
}

void leaveCabin(Hospital& hospital, const Person& person, const Room& room) {
    if (room.type == witch_doctor && person.isStaff()) hospital.tell(CabinUsed{room.id, false});
}

// Inside from now on, as one of the room's staff.
void admit(Hospital& hospital, Person& member, Room& room) {
    if (member.spot == Spot::line) leaveLine(hospital, member, room);
    room.memberIds.push_back(member.id);
    member.room = room.id;
    member.spot = Spot::inside;
    member.target = room.id;
    hospital.tell(StaffPlaced{member.id, room.id, {}, true});
}

// To its place, from the last tile inside the door.
void findPathInsideRoom(Hospital& hospital, Person& person, Room& room, TilePath way) {
    auto& places = placesOf(room, person);
    person.place = getNextIdlePos(places);
    if (!person.place) {
        if (!person.isPatient()) return removeMemberFromRoom(hospital, person);
        std::erase(room.patientIds, person.id);
        putDown(person, {}, room.enter);
        return lineUp(hospital, person, room, true);
    }
    const Tile idle = places[static_cast<std::size_t>(person.place) - 1].idle;
    const Staff* const caller = person.isPatient() ? whoCallsIn(hospital, room) : nullptr;
    if (caller) hospital.tell(Effect{person.id, Shown::called_in, caller->gear_level});
    const auto rest = caller ? std::nullopt : wayInside(hospital, room, room.inside, idle);
    if (rest) way.insert(way.end(), rest->begin(), rest->end());
    if (!rest && idle != room.inside) {
        putDown(person, room.id, idle);
        way.clear();
    }
    person.doing = Doing::to_place;
    setOut(hospital, person, std::move(way));
}

// At a desk and in a study room, staff is there at once.
void standAtDesk(Hospital& hospital, Person& member, Room& room) {
    member.place = getNextIdlePos(room.member_pos);
    if (!member.place) return removeMemberFromRoom(hospital, member);
    const Place& place = room.member_pos[static_cast<std::size_t>(member.place) - 1];
    putDown(member, room.id, place.cure.value_or(place.idle));
    member.facing = Facing::down_x;
    arrideTargePos(hospital, member);
}

void enterFromDoor(Hospital& hospital, Person& person, Room& room) {
    if (room.type == desk_room || room.type == study_room) return standAtDesk(hospital, person, room);
    putDown(person, room.id, room.inside);
    findPathInsideRoom(hospital, person, room, {});
}

void dispatchMemberToRoom(Hospital& hospital, Person& member, Room& room) {
    if (!room.memberIds.empty()) return letGo(member);
    admit(hospital, member, room);
    member.doing = Doing::to_door;
    addAi2Member(hospital, member, room.enter);
}

}  // namespace

const Staff* whoCallsIn(const Hospital& hospital, const Room& room) {
    if (room.memberIds.empty() || room.type == toilet_room) return nullptr;
    const Staff& first = hospital.staff(room.memberIds.front());
    return first.kind->special() == StaffSkill::next_please ? &first : nullptr;
}

Destination decideDrop(const Hospital& hospital, Id id, Tile tile) {
    const Person* const member = hospital.people.find(id);
    if (!member) return {};
    for (const Room& room : hospital.rooms) {
        if (!room.footprint.contains(tile)) continue;
        const int kind = static_cast<int>(member->kind);
        if (!room.isAvailable() || std::ranges::count(room.memberIds, id)) return {};
        if (room.type == rest_room) return {Destination::What::room, room.id};
        if (member->kind == Kind::cleaner) return {};
        if (room.type == study_room) {
            constexpr int is_full = 609148;
            if (room.memberIds.size() >= room.member_pos.size())
                return {Destination::What::refused, {}, is_full};
            return {Destination::What::study, room.id};
        }
        if (room.worktype == kind) {
            const bool treats = !room.memberIds.empty() && !room.patientIds.empty();
            return treats ? Destination{} : Destination{Destination::What::room, room.id};
        }
        const auto* const row = vexa_table_build::get_data(room.type);
        return {Destination::What::refused, {}, row ? row->skill : 0};
    }
    const bool usable = isWalkable(hospital.ground.getTileType(tile)) && !hospital.ground.isLandLocked(tile);
    return {usable ? Destination::What::floor : Destination::What::refused};
}

bool startDrag(Hospital& hospital, Id id, std::optional<Tile> there) {
    Person* const member = hospital.people.find(id);
    if (!member || !member->isStaff() || member->held.why == Hold::coffin ||
        member->held.why == Hold::flying || std::ranges::count(member->tasks, Task::What::leave, &Task::what))
        return false;
    switch (member->doing) {
        case Doing::changing:
            if (!member->room) return false;
            break;
        case Doing::studying:
            if (hospital.staff(id).studies) return false;
            break;
        case Doing::to_bed:
        case Doing::in_bed:
        case Doing::from_bed:
        case Doing::leaving:
            return false;
        default:
            break;
    }
    const Tile tile = there.value_or(mapTile(hospital, *member));
    if (member->room) removeMemberFromRoom(hospital, *member, false);
    Room* const leaves = member->isOnItsWayOut() ? hospital.rooms.find(member->target) : nullptr;
    putDown(*member, {}, tile);
    letGo(*member);
    // Where it was going, the player decides now.
    member->tasks.clear();
    member->doing = Doing::in_hand;
    if (leaves) tellWhenEmpty(hospital, *leaves);
    holdOn(hospital, id);
    return true;
}

void holdOn(Hospital& hospital, Id id) {
    Person* const member = hospital.people.find(id);
    if (!member || member->doing != Doing::in_hand) return;
    member->until = hospital.now + seconds(hospital.conditions.guided ? 10 : 20);
}

Destination ArrangeMember(Hospital& hospital, Id id, Tile tile) {
    const Destination drop = decideDrop(hospital, id, tile);
    Person* const member = hospital.people.find(id);
    if (drop.what == Destination::What::floor) {
        putDown(*member, {}, tile);
        letGo(*member);
        hospital.tell(StaffPlaced{id, {}, tile, true});
    } else if (drop.what == Destination::What::room) {
        placeInRoom(hospital, id, drop.room);
    }
    return drop;
}

bool placeInRoom(Hospital& hospital, Id id, Id room_id) {
    Person* const member = hospital.people.find(id);
    Room* const room = hospital.rooms.find(room_id);
    if (!member || !room || !room->isAvailable() || member->doing == Doing::flying) return false;
    if (room->type == study_room && room->memberIds.size() >= room->member_pos.size()) return false;
    if (member->room) removeMemberFromRoom(hospital, *member, false);
    hospital.staff(id).in_costume = false;
    // One of those who are here has to go: of those who rest, the most rested.
    if (isRestful(room->type) ? room->memberIds.size() >= room->member_pos.size()
                              : !room->memberIds.empty()) {
        const Id leaver = *std::ranges::max_element(room->memberIds, {},
                                                    [&](Id other) { return hospital.staff(other).hp; });
        removeMemberFromRoom(hospital, *hospital.people.find(leaver));
    }
    admit(hospital, *member, *room);
    enterFromDoor(hospital, *member, *room);
    return true;
}

void letGo(Person& person) {
    person.doing = Doing::free;
    person.target = {};
    person.until = never;
}

void arrivedAtRoom(Hospital& hospital, Person& person) {
    Room* const room = hospital.rooms.find(person.target);
    if (!room || !room->isAvailable()) return letGo(person);
    if (person.isPatient()) return dispatchPatientToRoom(hospital, person, *room);
    if (isRestful(room->type)) return dispatchMemberToRoomRest(hospital, person, *room);
    dispatchMemberToRoom(hospital, person, *room);
}

void dispatchPatientToRoom(Hospital& hospital, Person& patient, Room& room) {
    if (!room.isAvailable()) return;
    const bool full = room.patientIds.size() >= room.room_pos.size();
    if (full || (room.memberIds.empty() && room.type != toilet_room)) {
        if (patient.spot == Spot::none) lineUp(hospital, patient, room, patient.model == pushes_in);
        return;
    }
    finishUse(hospital, patient);
    if (patient.spot == Spot::line) leaveLine(hospital, patient, room);
    room.patientIds.push_back(patient.id);
    patient.room = patient.target = room.id;
    patient.spot = Spot::inside;
    patient.doing = Doing::to_door;
    hospital.patient(patient.id).z = room.land;
    addAi2Member(hospital, patient, room.enter);
    hospital.tell(RowChanged{patient.id, RowChanged::What::changed});
}

void dispatchMemberToRoomRest(Hospital& hospital, Person& member, Room& room) {
    if (room.memberIds.size() >= room.member_pos.size()) {
        if (member.spot == Spot::none) lineUp(hospital, member, room);
        return;
    }
    admit(hospital, member, room);
    member.doing = Doing::to_door;
    addAi2Member(hospital, member, room.enter);
}

void arrideToEnterPos(Hospital& hospital, Person& person) {
    Room* const room = hospital.rooms.find(person.room);
    if (!room) return letGo(person);
    if (!room->isAvailable()) return removeFromRoom(hospital, person);
    if (room->type == desk_room && person.isPatient()) {
        person.place = getNextIdlePos(room->room_pos);
        return arrideTargePos(hospital, person);
    }
    if (room->type == desk_room || room->type == study_room) return standAtDesk(hospital, person, *room);
    // It is cool inside.
    if (person.isPatient()) {
        int& fever = hospital.patient(person.id).fever;
        fever = std::max(0, fever - 20);
    }
    hospital.tell(DoorOpened{room->id});
    putDown(person, room->id, room->outside);
    findPathInsideRoom(hospital, person, *room, {room->inside});
}

void arrideTargePos(Hospital& hospital, Person& person) {
    Room* const room = hospital.rooms.find(person.room);
    if (!room) return letGo(person);
    if (!room->isAvailable()) return removeFromRoom(hospital, person);
    if (person.isPatient()) {
        person.doing = Doing::waiting;
        if (room->type == desk_room || room->type == toilet_room) beginCure(hospital, person, *room);
    } else if (room->type == rest_room) {
        beginRest(hospital, person, *room);
    } else if (room->type == witch_doctor) {
        enterCabin(hospital, person, *room);
    } else {
        person.doing = room->type == study_room ? Doing::studying : Doing::at_post;
    }
}

void removePatientFromRoom(Hospital& hospital, Person& patient, bool walks_out) {
    Room* const room = hospital.rooms.find(patient.room);
    if (!room) return;
    hospital.tell(RowChanged{patient.id, RowChanged::What::changed});
    leaveDevice(hospital, patient);
    if (patient.spot == Spot::line) return stepOutOfLine(hospital, patient, *room);
    const bool before_door = patient.doing == Doing::to_door;
    leavePos(hospital, patient, *room);
    std::erase(room->patientIds, patient.id);
    patient.room = {};
    patient.spot = Spot::none;
    stop(patient);
    if (room->type == toilet_room) {
        int& mood = hospital.patient(patient.id).needs.mood;
        mood = std::min(mood + 5, 100);
    }
    if (before_door) {
        letGo(patient);
        doCallback(hospital, patient);
    } else if (walks_out) {
        findPathOutRoom(hospital, patient, *room);
    }
    tellWhenEmpty(hospital, *room);
}

void removeMemberFromRoom(Hospital& hospital, Person& member, bool walks_out, bool cancels_work) {
    Room* const room = hospital.rooms.find(member.room);
    if (!room) return;
    hospital.tell(StaffPlaced{member.id, room->id, {}, false});
    if (member.spot == Spot::line) return stepOutOfLine(hospital, member, *room);
    const bool before_door = member.doing == Doing::to_door;
    leavePos(hospital, member, *room);
    std::erase(room->memberIds, member.id);
    member.room = {};
    member.spot = Spot::none;
    stop(member);
    if (before_door) {
        letGo(member);
        doCallback(hospital, member);
    } else if (walks_out) {
        findPathOutRoom(hospital, member, *room);
    } else {
        hospital.staff(member.id).in_costume = false;
        leaveCabin(hospital, member, *room);
    }
    if (!isRestful(room->type)) {
        for (const Id waiting : std::vector(room->pwlst)) {
            if (Person* const patient = hospital.people.find(waiting))
                removePatientFromRoom(hospital, *patient);
        }
        if (cancels_work) cancleWork(hospital, *room);
    }
    tellWhenEmpty(hospital, *room);
}

void comeOutOfCabin(Hospital& hospital, Person& member) {
    Staff& staff = hospital.staff(member.id);
    Room* const room = hospital.rooms.find(member.walker.floor);
    staff.in_costume = !member.isOnItsWayOut();
    member.doing = Doing::at_post;
    if (!room) return letGo(member);
    putDown(member, room->id, room->member_pos.front().idle);
    if (!member.room) findPathOutRoom(hospital, member, *room);
}

void findPathOutRoom(Hospital& hospital, Person& person, Room& room) {
    if (person.isStaff() && hospital.staff(person.id).in_costume) {
        person.target = room.id;
        return enterCabin(hospital, person, room);
    }
    leaveCabin(hospital, person, room);
    if (room.type == desk_room) {
        if (person.walker.floor) putDown(person, {}, room.enter);
        letGo(person);
        return doCallback(hospital, person);
    }
    person.doing = Doing::to_exit;
    person.target = room.id;
    if (person.walker.tile == room.outside) return setOut(hospital, person, {});
    auto way = wayInside(hospital, room, person.walker.tile, room.inside).value_or(TilePath());
    way.push_back(room.outside);
    setOut(hospital, person, std::move(way));
}

void moveOutRoom(Hospital& hospital, Person& person) {
    Room* const room = hospital.rooms.find(person.target);
    letGo(person);
    if (room) {
        hospital.tell(DoorOpened{room->id});
        putDown(person, {}, getActiveTitle(hospital, room->enter).value_or(room->enter));
        tellWhenEmpty(hospital, *room);
    } else {
        putDown(person, {}, hospital.gate);
    }
    if (person.tasks.empty()) return addAi2Member(hospital, person, hospital.gate);
    doCallback(hospital, person);
}

void doCallback(Hospital& hospital, Person& person) {
    if (person.tasks.empty()) return;
    const Task task = person.tasks.back();
    person.tasks.pop_back();
    switch (task.what) {
        case Task::What::next_room:
            findBestPath(hospital, person);
            return;
        case Task::What::gate:
            return addAi2Member(hospital, person, hospital.gate);
        case Task::What::line_up:
            if (Room* const room = hospital.rooms.find(task.room)) reOrderPatient(hospital, *room);
            return;
        case Task::What::leave:
            return person.isPatient() ? doPatientOut(hospital, person, task.number)
                                      : doMemberOut(hospital, person);
    }
}

}  // namespace hospital
