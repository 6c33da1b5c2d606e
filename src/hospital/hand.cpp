#include "hospital/hand.h"

#include <algorithm>

#include "data/map/tiles.h"
#include "data/rooms.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/ways.h"

namespace hospital {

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
        if (room.profession == kind) {
            constexpr int one_moment = 699911;
            const bool treats = !room.memberIds.empty() && !room.patientIds.empty();
            return treats ? Destination{Destination::What::refused, room.id, one_moment, true}
                          : Destination{Destination::What::room, room.id};
        }
        const auto* const row = RoomTypeRow::get(room.type);
        return {Destination::What::refused, {}, row ? row->skill : 0};
    }
    const bool usable = isWalkable(hospital.ground.getTileType(tile)) && !hospital.ground.isLandLocked(tile);
    return {usable ? Destination::What::floor : Destination::What::refused};
}

bool canPickUp(const Hospital& hospital, Id id) {
    const Person* const member = hospital.people.find(id);
    if (!member || !member->isStaff() || member->held.why == Hold::coffin ||
        member->held.why == Hold::flying || std::ranges::count(member->tasks, Task::What::leave, &Task::what))
        return false;
    switch (member->doing) {
        case Doing::changing:
            return static_cast<bool>(member->room);
        case Doing::studying:
            return !hospital.staff(id).studies;
        case Doing::to_bed:
        case Doing::in_bed:
        case Doing::from_bed:
        case Doing::leaving:
            return false;
        default:
            return true;
    }
}

bool startDrag(Hospital& hospital, Id id, std::optional<Tile> there) {
    if (!canPickUp(hospital, id)) return false;
    Person* const member = hospital.people.find(id);
    const Tile tile = there.value_or(mapTile(hospital, *member));
    if (member->room) removeFromRoom(hospital, *member, Leaves::at_once);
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
    member->target = {};
    member->until = hospital.now + seconds(hospital.conditions.guided ? 10 : 20);
}

Destination arrangeMember(Hospital& hospital, Id id, Tile tile) {
    const Destination drop = decideDrop(hospital, id, tile);
    Person* const member = hospital.people.find(id);
    if (drop.what == Destination::What::floor) {
        putDown(*member, {}, tile);
        letGo(*member);
        hospital.tell(StaffPlaced{id, {}, tile, true});
    } else if (drop.what == Destination::What::room) {
        placeInRoom(hospital, id, drop.room);
    } else if (drop.soon) {
        const Tile door = hospital.rooms.find(drop.room)->enter;
        putDown(*member, {}, getWalkableTile(hospital, door).value_or(door));
        member->target = drop.room;
        member->until = hospital.now + seconds(1);
    }
    return drop;
}

void leaveHand(Hospital& hospital, Person& member) {
    if (const Room* const room = hospital.rooms.find(member.target); room && room->isAvailable()) {
        if (!room->memberIds.empty() && !room->patientIds.empty()) {
            member.until = hospital.now + seconds(1);
            return;
        }
        if (placeInRoom(hospital, member.id, room->id)) return;
    }
    letGo(member);
    stepAside(hospital, member);
    hospital.tell(StaffPlaced{member.id, {}, member.walker.tile, true});
}

}  // namespace hospital
