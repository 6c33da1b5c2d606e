/*
 * Carries staff from place to place for the player. startDrag() takes a member out of room and
 * work and marks it in_hand; from then on, until says when the waiting ends and target whether it
 * waits for a room. arrangeMember() acts on the verdict of decideDrop(), and leaveHand() settles
 * whoever is still waiting. placeInSight() only picks a tile, weighing distance against what would
 * cover the member there.
 */
#include "hospital/hand.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "data/map/tiles.h"
#include "data/rooms.h"
#include "hospital/giving_way.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/staffing.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// What a place costs that isn't clear, in points of the map: so much farther away somebody would rather
// stand. Before another who waits, one of the two couldn't be picked up.
constexpr double before_furniture = 120, before_somebody = 120, behind_wall = 360, before_another = 1000;

// Whether somebody on one tile and what stands on the other cover each other on the screen.
bool overlap(Tile one, Tile other, double above) {
    // Two tiles whose x - y differs by 2 are 32 apart sideways and can still overlap; at 3 they
    // are 48 apart and can't.
    constexpr int half_as_wide = 34;
    const Tile way = other - one;
    const int aside = 16 * (way.x - way.y), higher = 8 * (way.x + way.y);
    return std::abs(aside) < half_as_wide && std::abs(higher) < above;
}

double costOfStandingAt(const Hospital& hospital, Id member, Tile tile) {
    // Enough for everything that can overlap: x - y reaches at most 2 and x + y at most 8 (64 of
    // 70), so neither x nor y gets beyond 5.
    constexpr int looks = 5;
    constexpr double tall = 70, wall = 60;
    double things = 0, people = 0;
    for (int x = -looks; x <= looks; ++x) {
        for (int y = -looks; y <= looks; ++y) {
            const Tile there = tile + Tile{x, y};
            if (!isTaken(hospital, there) || !overlap(tile, there, tall)) continue;
            const bool is_hidden = x + y < 0 && overlap(tile, there, wall) &&
                                   hospital.ground.getTileType(there) == TileType::room;
            // Things count once, at the worst of them, while people add up below: a wall and a
            // piece of furniture make 360, two others in the hand 2000.
            things = std::max(things, is_hidden ? behind_wall : before_furniture);
        }
    }
    for (const Person& person : hospital.people) {
        if (person.id != member && !person.walker.floor && overlap(tile, person.walker.tile, tall))
            people += person.doing == Doing::in_hand ? before_another : before_somebody;
    }
    return things + people;
}

}  // namespace

// The first room whose footprint holds the tile decides, and the order of the tests matters: a
// cleaner may enter a rest room but is refused in all others, and the profession counts only after
// rest and study rooms are dealt with. An unknown id is refused without a text.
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
    // Looked up while target still names the room, for holdOn() empties it below.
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

// Does nothing unless the member is in the hand. Emptying target also gives up a wait before a
// door, and the countdown starts afresh.
void holdOn(Hospital& hospital, Id id) {
    Person* const member = hospital.people.find(id);
    if (!member || member->doing != Doing::in_hand) return;
    member->target = {};
    member->until = hospital.now + seconds(hospital.conditions.guided ? 10 : 20);
}

// With an unknown id decideDrop() refuses and soon is false, so the empty pointer is never used. A
// study room and a plain refusal change nothing: the member stays as it is.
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
        // With a target set, leaveHand() tries this room again instead of sending the member where
        // it belongs.
        member->target = drop.room;
        member->until = hospital.now + seconds(1);
    }
    return drop;
}

// Tries 25 by 25 tiles around the wanted one and keeps the cheapest, the earlier of two equals. A
// clear tile 100 away beats one at distance 20 with furniture in view, which costs 140.
Tile placeInSight(const Hospital& hospital, Id member, Tile near) {
    constexpr int farthest = 12;
    Tile best = near;
    double least = std::numeric_limits<double>::max();
    for (int x = -farthest; x <= farthest; ++x) {
        for (int y = -farthest; y <= farthest; ++y) {
            const Tile tile = near + Tile{x, y};
            if (hospital.ground.getTileType(tile) != TileType::floor || hospital.ground.isLandLocked(tile))
                continue;
            double cost = distanceBetween(near, tile);
            // The long look around is left out where distance alone is already too much, since the
            // cost can only grow.
            if (cost < least) cost += costOfStandingAt(hospital, member, tile);
            if (cost >= least) continue;
            least = cost;
            best = tile;
        }
    }
    return best;
}

// A room set by arrangeMember() takes precedence over the linked one. While somebody is treated
// inside, the wait goes on second by second; without an available room, or when placeInRoom()
// fails, the member is let go where it is and steps aside.
void leaveHand(Hospital& hospital, Person& member) {
    // Whom the player has forgotten goes where they belong.
    if (!member.target && isWilling(hospital, member) &&
        hospital.now >= hospital.staff(member.id).no_work_until)
        member.target = hospital.staff(member.id).linked;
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
