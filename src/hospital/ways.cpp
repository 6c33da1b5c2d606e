/*
 * Finds ways over the map and inside rooms, and moves people along them step by step. setOut gives
 * a person its way; walk then begins a step, waits until its time is over, and calls arrive after
 * the last one. During a step walker.tile is already the tile ahead, so a new way has to begin
 * from there. The tiles of a walker are counted from the corner of its room while walker.floor
 * names one, else on the map, and mapTile turns both into the latter. Where addAi2Member finds no
 * way, it puts people down at their aim, so that they arrive nevertheless.
 */
#include "hospital/ways.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"
#include "data/stages.h"
#include "hospital/hazards.h"
#include "hospital/what_next.h"

namespace hospital {

namespace {

Tile operator*(int times, Tile tile) {
    return {times * tile.x, times * tile.y};
}

bool canStandOn(const Hospital& hospital, Tile tile) {
    return isWalkable(hospital.ground.getTileType(tile)) && !hospital.ground.isLandLocked(tile);
}

bool isNear(const Hospital& hospital, Tile tile, TileType what, int near) {
    for (int x = -near; x <= near; ++x) {
        for (int y = -near; y <= near; ++y) {
            if (hospital.ground.getTileType(tile + Tile{x, y}) == what) return true;
        }
    }
    return false;
}

// Whether people come into a land so near to it.
bool isByGate(const Hospital& hospital, Tile tile, int near) {
    return isNear(hospital, tile, TileType::walkway, near);
}

// The tile itself, or the first that serves on ever wider rings around it.
std::optional<Tile> nearestTile(const Hospital& hospital, Tile tile, int farthest, bool (*serves)(TileType),
                                int from_gates = 0) {
    // Even with from_gates 0 isNear looks at the tile itself, so a walkway is never the result,
    // though it may be walkable.
    const auto is_found = [&](Tile there) {
        return serves(hospital.ground.getTileType(there)) && !hospital.ground.isLandLocked(there) &&
               !isByGate(hospital, there, from_gates);
    };
    if (is_found(tile)) return tile;
    for (int distance = 1; distance <= farthest; ++distance) {
        // Only straight multiples of these directions are tried, not the whole ring, so a tile
        // between them is passed over.
        for (const Tile way : around) {
            if (is_found(tile + distance * way)) return tile + distance * way;
        }
    }
    return std::nullopt;
}

// Whoever gets another aim between two lands crosses over to the nearer one first.
std::optional<TilePath> wayOffStreet(Hospital& hospital, Tile here, Tile aim) {
    constexpr int widest = 8;
    const auto edge = nearestTile(hospital, here, widest, isWalkable);
    auto way = edge ? wayTo(hospital, *edge, aim) : std::nullopt;
    // A way leaves out its start, but here that start is a tile yet to be reached, so it goes in
    // front as the first step.
    if (way) way->insert(way->begin(), *edge);
    return way;
}

// What a tile takes.
Step timeOf(const Hospital& hospital, const Person& person) {
    const Conditions& now = hospital.conditions;
    const auto* const stage = StageRow::get(now.stage);
    Pace pace{.hospital = Rate(now.tutorial ? 50 : 100) * now.rate(perk::walking_time) *
                          Rate(stage ? stage->speed : 100),
              .own = person.pace};
    if (person.isPatient()) {
        const Patient& patient = hospital.patient(person.id);
        pace.disease = patient.m;
        if (patient.event != Event::stage) pace.saved = now.points(perk::short_steps);
    }
    return stepTime(pace);
}

// Across the road, a step leads straight over many tiles.
Step nextStepTime(const Hospital& hospital, const Person& person) {
    constexpr Step running = milliseconds(250);
    const Tile way = person.walker.way[person.walker.next] - person.walker.tile;
    // A diagonal counts once: 12 tiles along and 5 across are 12, which takes 3 seconds. A step
    // onto the same tile has 0 and still gets a time of 1.
    const int tiles = std::max(std::abs(way.x), std::abs(way.y));
    return tiles == 1 ? timeOf(hospital, person) : std::max<Step>(tiles * running, 1);
}

// It begins to open a step before somebody is there, and so nobody walks through a closed one.
void openDoorBefore(Hospital& hospital, const Person& person) {
    // The step just begun is already counted in next. With a way of five tiles the door opens at
    // the start of the fifth on the way in, and from the fourth on the way out.
    const bool goes_in = person.doing == Doing::to_door, goes_out = person.doing == Doing::to_exit;
    const std::size_t steps_left = person.walker.way.size() - person.walker.next;
    if ((goes_in && steps_left == 0) || (goes_out && steps_left <= 1))
        hospital.tell(DoorOpened{person.target});
}

void walk(Hospital& hospital, Person& person) {
    Walker& walker = person.walker;
    if (!walker.moving && !walker.hasWay()) return;
    if (walker.moving) {
        // Who is held stays at the end of its step without arriving; the arrival comes after the
        // release.
        if (hospital.now < walker.arrives || person.isHeld() || meetHazards(hospital, person)) return;
        walker.moving = false;
        if (!walker.hasWay()) {
            // Kept apart because arrive may remove the person, and then the reference must not be
            // used any more.
            const Id id = person.id;
            person.strolling = false;
            arrive(hospital, person);
            if (!hospital.people.find(id)) return;
        }
    }
    // Asked anew, since arrive may have given another way or changed what the person does. If a
    // way is left, the next step begins in the same call, without a pause.
    if (!walker.hasWay() || walker.moving || person.isHeld() || person.doing == Doing::in_hand) return;
    takeStep(person, hospital.now, nextStepTime(hospital, person));
    openDoorBefore(hospital, person);
}

// Somewhere in the room, but not along its far walls.
std::optional<TilePath> strollInside(Hospital& hospital, const Room& room, Tile here) {
    // A room of 10 by 8 tiles leaves 6 by 4, starting one tile from its corner.
    const TileRect middle{{1, 1}, room.footprint.size - Tile{4, 4}};
    const auto aim = somewhere(hospital, here, [&](Tile tile) { return middle.contains(tile); });
    return aim ? wayInside(hospital, room, here, *aim) : std::nullopt;
}

// At a door, in a gate and beside a seat, others need the ground.
bool isInTheWay(const Hospital& hospital, Tile tile) {
    constexpr int from_doors = 3, from_gates = 3;
    return isNear(hospital, tile, TileType::door_front, from_doors) || isByGate(hospital, tile, from_gates) ||
           isNear(hospital, tile, TileType::device, 1);
}

// On the way to any other room of this land, until the last place where it stands in nobody's way.
// There, staff rests for a while.
std::optional<TilePath> strollOutside(Hospital& hospital, const Person& person) {
    constexpr std::size_t longest = 16;
    constexpr Step a_while = seconds(20);
    const Tiles& ground = hospital.ground;
    const Tile here = person.walker.tile;
    // arrives still holds the end of the last step, so the rest is counted from there.
    if (person.isStaff() && person.doing == Doing::free && hospital.now - person.walker.arrives < a_while &&
        !isInTheWay(hospital, here))
        return std::nullopt;
    std::vector<Tile> doors;
    for (const Room& room : hospital.rooms) {
        if (room.enter != here && canStandOn(hospital, room.enter) &&
            ground.getLandID(room.enter) == ground.getLandID(here))
            doors.push_back(room.enter);
    }
    auto path = doors.empty() ? std::nullopt : ground.findPath(here, hospital.chance.oneOf(doors));
    // Without another door, or a way to the one drawn, some tile of the same land has to do.
    if (!path) {
        const auto aim = somewhere(hospital, here, [&](Tile tile) {
            return canStandOn(hospital, tile) && ground.getLandID(tile) == ground.getLandID(here);
        });
        if (aim) path = ground.findPath(here, *aim);
    }
    if (!path) return std::nullopt;
    if (path->size() > longest) path->resize(longest);
    // Searched from the end. base() points behind the tile found, so that one stays as the last:
    // found as the twelfth of 16, it leaves 12.
    const auto last = std::find_if(path->rbegin(), path->rend(),
                                   [&](Tile tile) { return tile != here && !isInTheWay(hospital, tile); });
    // Where there is no such place, it doesn't stay either.
    if (last != path->rend()) path->erase(last.base(), path->end());
    return path;
}

}  // namespace

std::optional<TilePath> wayTo(Hospital& hospital, Tile from, Tile to) {
    const bool crosses = hospital.ground.getLandID(from) != hospital.ground.getLandID(to);
    // Chance is drawn only for a way between lands, where four lanes spread the walkers; within a
    // land the lane is 0.
    const int lane = crosses ? hospital.chance.between(0, 3) : 0;
    return findWay(hospital.ground, hospital.walkways, from, to, lane);
}

// Takes lane 0 and draws nothing from chance, so asking changes nothing in the hospital. The way
// taken later may use another lane and differ in length.
std::optional<int> lengthTo(const Hospital& hospital, Tile from, Tile to) {
    const auto way = findWay(hospital.ground, hospital.walkways, from, to, 0);
    return way ? std::optional<int>(way->size()) : std::nullopt;
}

std::optional<TilePath> wayOut(Hospital& hospital, Tile from) {
    const auto exit = static_cast<Spawn>(hospital.chance.between(0, 2));
    const auto lane = static_cast<std::size_t>(hospital.chance.between(0, 3));
    const Land land = hospital.ground.getLandID(from);
    // The lanes lead from the spawn into the land, so the way out is one of them backwards.
    return joinLane(hospital.ground, from, backwards(hospital.walkways.fromSpawn(exit, land)[lane]));
}

std::optional<TilePath> wayInside(Hospital& hospital, const Room& room, Tile from, Tile to) {
    // Being there already is an empty way, not a missing one; addAi2MemberInSide puts people down
    // only for the latter.
    if (from == to) return TilePath();
    auto way = hospital.room_search.findPath(from, to, room.tile);
    if (!way || way->empty()) return std::nullopt;
    way->erase(way->begin());
    return way;
}

std::optional<Tile> getWalkableTile(const Hospital& hospital, Tile tile) {
    return nearestTile(hospital, tile, 3, isWalkable);
}

std::optional<Tile> getTileForLitter(const Hospital& hospital, Tile tile, int from_gates) {
    const auto is_floor = [](TileType type) { return type == TileType::floor; };
    return nearestTile(hospital, tile, 7, is_floor, from_gates);
}

double distanceBetween(Tile one, Tile other) {
    const Tile way = other - one;
    // Measures as an isometric view shows it: one tile along x is about 17.9, a diagonal 16 or 32.
    return std::hypot(16 * (way.x - way.y), 8 * (way.x + way.y));
}

void setOut(const Hospital& hospital, Person& person, TilePath way) {
    Walker& walker = person.walker;
    walker.way = std::move(way);
    walker.next = 0;
    person.strolling = false;
    // A step under way goes on to its end, and the new way follows from there.
    if (walker.moving || walker.hasWay()) return;
    // A step that ends where it began: the arrival comes with everybody else's.
    walker.from = walker.tile;
    walker.set_off = walker.arrives = hospital.now;
    walker.moving = true;
}

void addAi2Member(Hospital& hospital, Person& person, Tile target, std::optional<Tile> fallback) {
    const Tile aim = getWalkableTile(hospital, target).value_or(fallback.value_or(target));
    const Tile start = person.walker.tile;
    if (start == aim) return setOut(hospital, person, {});
    auto way = hospital.ground.getLandID(start) == Land::none
                   ? wayOffStreet(hospital, start, aim)
                   : wayTo(hospital, getWalkableTile(hospital, start).value_or(start), aim);
    // Nobody stays behind for want of a way: the person stands at the aim at once, and the empty
    // way brings the usual arrival.
    if (!way || way->empty()) {
        putDown(person, {}, aim);
        way.emplace();
    }
    setOut(hospital, person, std::move(*way));
}

void addAi2MemberInSide(Hospital& hospital, Person& person, Tile target) {
    const Room* const room = hospital.rooms.find(person.walker.floor);
    auto way = room ? wayInside(hospital, *room, person.walker.tile, target) : std::nullopt;
    if (!way && person.walker.tile != target) putDown(person, person.walker.floor, target);
    setOut(hospital, person, std::move(way).value_or(TilePath()));
}

void putDown(Person& person, Id floor, Tile tile) {
    Walker& walker = person.walker;
    // Replaces the whole walker, and with it the way, the step under way and its times.
    walker = {.floor = floor, .from = tile, .tile = tile};
    person.strolling = false;
}

void stop(Person& person) {
    // Leaves moving as it is: a step under way still ends, and arrive is called then.
    person.walker.way.clear();
    person.walker.next = 0;
    person.strolling = false;
}

void takeStep(Person& person, Step now, Step takes) {
    Walker& walker = person.walker;
    walker.from = walker.tile;
    walker.tile = walker.way[walker.next++];
    walker.set_off = now;
    walker.arrives = now + takes;
    walker.moving = true;
    person.facing = getMemberFaceTo(person.facing, walker.from, walker.tile, walker.way.back());
}

Tile mapTile(const Hospital& hospital, const Person& person) {
    const Room* const room = hospital.rooms.find(person.walker.floor);
    return room ? room->footprint.start + person.walker.tile : person.walker.tile;
}

std::optional<Tile> somewhere(Hospital& hospital, Tile from, const std::function<bool(Tile)>& serves) {
    constexpr int farthest = 8;
    std::array<Tile, 8> ways;
    // Drawn independently, so a direction can come twice and another not at all; nothing found
    // doesn't mean that nothing serves.
    for (Tile& way : ways) way = around[static_cast<std::size_t>(hospital.chance.between(0, 7))];
    for (int distance = farthest; distance > 0; --distance) {
        for (const Tile way : ways) {
            if (serves(from + distance * way)) return from + distance * way;
        }
    }
    return std::nullopt;
}

bool stepAside(Hospital& hospital, Person& person) {
    const Tile here = person.walker.tile;
    if (person.walker.floor || canStandOn(hospital, here)) return false;
    putDown(person, {}, getTileForLitter(hospital, here).value_or(hospital.gate));
    return true;
}

void roleWalkAround(Hospital& hospital, Person& person) {
    if (stepAside(hospital, person)) return;
    const Tile here = person.walker.tile;
    const Room* const room = hospital.rooms.find(person.walker.floor);
    auto path = room ? strollInside(hospital, *room, here) : strollOutside(hospital, person);
    if (!path || path->empty()) return;
    setOut(hospital, person, std::move(*path));
    // Set after setOut, which clears it.
    person.strolling = true;
}

void walk(Hospital& hospital) {
    for (Person& person : hospital.people) walk(hospital, person);
}

Facing getMemberFaceTo(Facing now, Tile from, Tile to, Tile last) {
    const Tile step = to - from, whole = last - from;
    if (step == Tile{}) return now;
    const int x = step.x * step.x, y = step.y * step.y;
    const Facing along_x = step.x > 0 ? Facing::up_x : Facing::down_x;
    const Facing along_y = step.y > 0 ? Facing::up_y : Facing::down_y;
    if (x != y) return x > y ? along_x : along_y;
    // A diagonal looks where the way leads in the end.
    const int more_x = step.x * whole.x, more_y = step.y * whole.y;
    // A step of (1, -1) on a way of (5, -2) gives 5 and 2, so it faces along x; equal values face
    // along y.
    return more_x > more_y ? along_x : along_y;
}

}  // namespace hospital
