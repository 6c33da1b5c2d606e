/*
 * Builds rooms from plans and empties, shuts, moves and removes them. Emptying takes time:
 * removeRoom marks the room and sends people off, and tellWhenEmpty reports it once nobody is left
 * inside or walking out. The room then stays out of service until reopenRoom sets it up again or
 * loseRoom deletes it. Shutting is separate from this and has its own reason and end time.
 */
#include "hospital/rooms.h"

#include <algorithm>
#include <utility>

#include "data/rooms.h"
#include "data/workplaces.h"
#include "hospital/lines.h"
#include "hospital/places.h"
#include "hospital/rides.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Shared by building and moving, so it touches nothing but the position: staff, lists, level and
// state stay as they are.
void standAsPlanned(Room& room, const RoomPlan& plan) {
    room.footprint = plan.footprint;
    room.door = plan.door;
    room.land = plan.land;
    const Doorway doorway = doorwayOf(plan.type, plan.footprint, plan.door);
    room.enter = doorway.enter;
    room.inside = doorway.inside;
    room.outside = doorway.outside;
}

void setUp(Room& room, const RoomPlan& plan) {
    // The stored type can differ from the planned one, so the row and the doorway are looked up by
    // the plan's type.
    room.type = servesAs(plan.type);
    room.level = plan.level;
    if (const auto* const row = RoomTypeRow::get(plan.type)) room.profession = row->employs;
    standAsPlanned(room, plan);
    // Without a template the room keeps the tiles and places it had.
    if (plan.inside) {
        room.tile = plan.inside->tile;
        room.member_pos = plan.inside->member_pos;
        room.room_pos = plan.inside->room_pos;
    }
    // A desk's one patient stands before it, on the map.
    if (room.type == desk_room) room.room_pos = {{.idle = room.enter}};
    // Whether the room is shut is left alone here, so an infected room that is reopened stays shut
    // until its time is up.
    room.in_service = true;
    room.remove = false;
    room.upgraded_at = never;
}

// Also those who are on the way there.
void sendEverybodyOut(Hospital& hospital, const Room& room) {
    // The braces copy the four lists, so removeFromRoom may change the room's own while these are
    // walked.
    for (const auto& list : {room.memberIds, room.staff_in_line, room.patientIds, room.patients_in_line}) {
        for (const Id id : list) {
            if (Person* const person = hospital.people.find(id)) removeFromRoom(hospital, *person);
        }
    }
    // People on their way may stand in none of the lists and are found by their target. Walkers
    // are let go; riders count as riding, not as walking to a room, so leaveCar deals with them.
    for (Person& person : hospital.people) {
        if (person.target != room.id) continue;
        if (person.doing == Doing::to_room) letGo(person);
        leaveCar(hospital, person);
    }
}

}  // namespace

Id placeRoom(Hospital& hospital, const RoomPlan& plan) {
    Room& room = hospital.rooms.add({});
    setUp(room, plan);
    return room.id;
}

void buildAnother(Hospital& hospital, int type) {
    const auto* const row = RoomTypeRow::get(type);
    const Room* model = nullptr;
    for (const Room& room : hospital.rooms) {
        // A room of the same type is best. Until one turns up, the first with the same staff and a
        // single patient place will do, desks excepted; a later room of the right type replaces
        // it, and after that the choice stands.
        const bool is_alike = room.type == type || (!model && row && room.profession == row->employs &&
                                                    room.type != desk_room && room.room_pos.size() == 1);
        if (is_alike && (!model || model->type != type)) model = &room;
    }
    if (!model) return;
    // Fields are copied one by one, so the model's people, link and closure do not come along.
    Room another{.type = type, .level = 1, .profession = model->profession, .land = model->land};
    another.footprint = model->footprint;
    another.door = model->door;
    another.enter = model->enter;
    another.inside = model->inside;
    another.outside = model->outside;
    another.tile = model->tile;
    another.member_pos = model->member_pos;
    another.room_pos = model->room_pos;
    for (auto* const places : {&another.member_pos, &another.room_pos}) {
        for (RoomTemplate::Place& place : *places) place.num = false;
    }
    hospital.rooms.add(std::move(another));
}

void reopenRoom(Hospital& hospital, Id id, const RoomPlan& plan) {
    Room* const room = hospital.rooms.find(id);
    if (!room) return;
    const int level_before = room->level;
    setUp(*room, plan);
    if (plan.level > level_before) hospital.happenings.push_back(RoomImproved{id, level_before});
}

void moveRoom(Hospital& hospital, Id id, const RoomPlan& plan) {
    Room* const room = hospital.rooms.find(id);
    if (!room) return;
    standAsPlanned(*room, plan);
    reOrderPatient(hospital, *room);
    reOrderMember(hospital, *room);
    // Riders need no new way here: arriveOnCar looks up the entrance whenever they stop. People
    // inside keep their places, which count from the room's own corner.
    for (Person& person : hospital.people) {
        if (person.target == id && (person.doing == Doing::to_room || person.doing == Doing::to_door))
            addAi2Member(hospital, person, room->enter);
    }
}

void removeRoom(Hospital& hospital, Id id) {
    Room* const room = hospital.rooms.find(id);
    if (!room) return;
    room->in_service = false;
    room->remove = true;
    // Nobody is sent out of this type; it is reported when those inside have left by themselves.
    if (room->type == rescuer_room) return tellWhenEmpty(hospital, *room);
    sendEverybodyOut(hospital, *room);
    tellWhenEmpty(hospital, *room);
}

void emptyRoom(Hospital& hospital, Id id) {
    const Room* const room = hospital.rooms.find(id);
    if (!room) return;
    // This only marks the room, so the pointer stays good for finding the door below.
    removeRoom(hospital, id);
    for (Person& person : hospital.people) {
        if (person.walker.floor != id) continue;
        // Comes first, so that the next test sees the state after the cabin.
        if (person.doing == Doing::changing) comeOutOfCabin(hospital, person);
        if (person.isOnItsWayOut()) {
            moveOutRoom(hospital, person);
        } else {
            // If no tile by the entrance can be walked on, people are put at the gate.
            putDown(person, {}, getWalkableTile(hospital, room->enter).value_or(hospital.gate));
        }
    }
}

void loseRoom(Hospital& hospital, Id id) {
    // Must come before the removal: people are found by the floor they stand on, and would
    // otherwise be left on one that is gone.
    emptyRoom(hospital, id);
    hospital.rooms.remove(id);
}

void shutRoom(Hospital& hospital, Id id, Room::Shut why, int time, int patient_model) {
    Room* const room = hospital.rooms.find(id);
    if (!room) return;
    room->shut = why;
    room->shut_until = hospital.now + seconds(time);
    // Only an earthquake drives people out. The room is not marked for removal, so no RoomEmpty
    // follows.
    if (why == Room::Shut::earthquake) sendEverybodyOut(hospital, *room);
    hospital.tell(RoomShut{id, why, time, patient_model});
}

void openRoom(Hospital& hospital, Id id) {
    Room* const room = hospital.rooms.find(id);
    if (!room || room->shut == Room::Shut::no) return;
    room->shut = Room::Shut::no;
    room->shut_until = never;
    hospital.tell(RoomShut{id, Room::Shut::no, 0});
}

void tellWhenEmpty(Hospital& hospital, Room& room) {
    if (!room.remove || !room.memberIds.empty() || !room.patientIds.empty()) return;
    // Those walking to the door may have left the lists already, but the room is not empty before
    // they are through.
    for (const Person& person : hospital.people) {
        if (person.isOnItsWayOut() && person.target == room.id) return;
    }
    // Cleared before telling, so that one emptying is reported once.
    room.remove = false;
    hospital.tell(RoomEmpty{room.id});
}

}  // namespace hospital
