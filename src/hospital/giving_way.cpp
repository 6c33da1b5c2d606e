/*
 * Clears the way once rooms or devices cover ground that was free. The giveWay() for the whole
 * hospital handles litter first, then hazards, then people, and lays the lines anew after that.
 * For one person, the other giveWay() takes the part of the way not yet walked and lets wayRound()
 * replace what is blocked.
 */
#include "hospital/giving_way.h"

#include <algorithm>
#include <iterator>

#include "data/map/tiles.h"
#include "hospital/hazards.h"
#include "hospital/lines.h"
#include "hospital/litter.h"
#include "hospital/rides.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

Tile freeTileNear(const Hospital& hospital, Tile tile) {
    if (const auto near = getWalkableTile(hospital, tile)) return *near;
    return getTileForLitter(hospital, tile).value_or(hospital.gate);
}

// Neither in a room, nor in the air, nor in the player's hand.
bool isOnGround(const Person& person) {
    return !person.walker.floor && person.doing != Doing::flying && person.doing != Doing::in_hand &&
           person.doing != Doing::in_bed;
}

void moveLitter(Hospital& hospital) {
    for (Litter& litter : hospital.litter) {
        if (!isTaken(hospital, litter.tile)) continue;
        const Person* const cleaner = cleanerOf(hospital, litter);
        // A cleaner in the air keeps its job; any other is called off before the piece moves or
        // goes.
        if (cleaner && cleaner->doing != Doing::flying)
            cleanerCancelWork(hospital, *hospital.people.find(cleaner->id));
        if (const auto tile = getTileForLitter(hospital, litter.tile)) {
            litter.tile = *tile;
            hospital.tell(LitterMoved{litter.id});
        } else {
            // No free tile was found for it, so it goes, with nobody named as the taker.
            take(hospital, litter.id, {});
        }
    }
}

// Nothing burns under a new floor.
void smother(Hospital& hospital) {
    for (const Hazard& hazard : hospital.hazards) {
        if (isTaken(hospital, hazard.tile)) clearHazard(hospital, hazard.id);
    }
}

}  // namespace

bool isTaken(const Hospital& hospital, Tile tile) {
    const TileType type = hospital.ground.getTileType(tile);
    return type == TileType::room || type == TileType::device;
}

void giveWay(Hospital& hospital) {
    // Noted first: step() compares this count with the ground's and would otherwise come here
    // again in each step.
    hospital.ground_taken = hospital.ground.timesTaken();
    moveLitter(hospital);
    smother(hospital);
    std::vector<Id> lines;
    for (Person& person : hospital.people) {
        // giveWay() has to come first in the test, since it does the moving: those who aren't in a
        // line must step aside too.
        if (giveWay(hospital, person) && person.doing == Doing::in_line &&
            !std::ranges::count(lines, person.room))
            lines.push_back(person.room);
    }
    for (const Id id : lines) {
        Room& room = *hospital.rooms.find(id);
        reOrderPatient(hospital, room);
        reOrderMember(hospital, room);
    }
    driveRound(hospital);
}

bool giveWay(const Hospital& hospital, Person& person) {
    if (!isOnGround(person)) return false;
    Walker& walker = person.walker;
    const bool goes = walker.moving || walker.hasWay(), stands_in_it = isTaken(hospital, walker.tile);
    TilePath way(walker.way.begin() + static_cast<std::ptrdiff_t>(walker.next), walker.way.end());
    if (!stands_in_it && std::ranges::none_of(way, [&](Tile tile) { return isTaken(hospital, tile); }))
        return false;
    const bool strolls = person.strolling;
    if (stands_in_it) {
        // The covered tile goes back in front, so that wayRound() finds something taken and looks
        // for a new start from where the person is put down.
        if (goes) way.insert(way.begin(), walker.tile);
        putDown(person, {},
                isTaken(hospital, walker.from) ? freeTileNear(hospital, walker.tile) : walker.from);
    }
    if (goes) setOut(hospital, person, wayRound(hospital, walker.tile, std::move(way)));
    person.strolling = strolls;
    return true;
}

// Replaces one blocked stretch per turn until no tile is taken. With a way h1 h2 p1 p2 p3 over two
// lands and p2 taken, first is p1 and last the end; the search runs from h2 to p3, and its result
// stands in for p1 to p3. A taken aim is swapped for a free tile near it.
TilePath wayRound(const Hospital& hospital, Tile here, TilePath way) {
    const Tiles& ground = hospital.ground;
    for (;;) {
        const auto taken = std::ranges::find_if(way, [&](Tile tile) { return isTaken(hospital, tile); });
        if (taken == way.end()) return way;
        // All of it that lies in this land, so that it is as short as if it had just been found.
        const Land land = ground.getLandID(*taken);
        const auto isElsewhere = [&](Tile tile) { return ground.getLandID(tile) != land; };
        const auto first = std::find_if(std::make_reverse_iterator(taken), way.rend(), isElsewhere).base();
        const auto last = std::find_if(taken, way.end(), isElsewhere);
        const Tile from = first == way.begin() ? here : *std::prev(first);
        const Tile aim = *std::prev(last), to = isTaken(hospital, aim) ? freeTileNear(hospital, aim) : aim;
        const auto round = ground.findPath(from, to);
        if (!round) {
            // What comes after would no longer join on, so it goes too, and the walk ends before
            // this stretch.
            way.erase(first, way.end());
            return way;
        }
        way.insert(way.erase(first, last), round->begin(), round->end());
    }
}

}  // namespace hospital
