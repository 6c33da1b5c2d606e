#include "app/people/elbow_room.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "app/map/map_view.h"
#include "app/people/poses.h"
#include "data/map/tiles.h"

using engine::Point;
using hospital::Doing;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;

namespace {

// One sees both faces of two who are this far apart.
constexpr float wide = 40, high = 44;
// Nobody stands farther from its place.
constexpr int far = 96;

float squaredDistance(Point one, Point other) {
    const float x = (one.x - other.x) / wide, y = (one.y - other.y) / high;
    return x * x + y * y;
}

// The nearest first.
const std::vector<Point>& steps() {
    static const std::vector<Point> all = [] {
        constexpr int step = 8;
        std::vector<Point> found;
        for (int x = -far; x <= far; x += step) {
            for (int y = -far; y <= far; y += step) {
                const Point aside{static_cast<float>(x), static_cast<float>(y)};
                if (std::hypot(aside.x, aside.y) <= far) found.push_back(aside);
            }
        }
        std::ranges::stable_sort(found, {}, [](Point aside) { return std::hypot(aside.x, aside.y); });
        return found;
    }();
    return all;
}

Tile tileBeside(Tile tile, Point aside) {
    const float x = aside.x / 32, y = aside.y / 16;
    return tile +
           Tile{static_cast<int>(std::floor(y + x + 0.5f)), static_cast<int>(std::floor(y - x + 0.5f))};
}

// Whether one gets there without going through a wall or a thing.
bool isClear(const Tiles& ground, Tile tile, Point aside) {
    constexpr float step = 12;
    const float way = std::hypot(aside.x, aside.y);
    for (float gone = step; gone < way; gone += step) {
        if (!isWalkable(ground.getTileType(tileBeside(tile, aside * (gone / way))))) return false;
    }
    return isWalkable(ground.getTileType(tileBeside(tile, aside)));
}

// Behind a room one sees nobody well.
bool isOpen(const Tiles& ground, Tile tile) {
    return isWalkable(ground.getTileType(tile)) && ground.getTileType(tile - Tile{1, 1}) != TileType::room &&
           ground.getTileType(tile - Tile{2, 2}) != TileType::room;
}

// Who stands on the map, or takes the last steps to its place in a line.
bool needsRoom(const Hospital& hospital, const Person& person) {
    if (person.walker.floor || person.doing == Doing::flying || person.doing == Doing::in_care ||
        person.doing == Doing::in_hand || seatOf(hospital, person))
        return false;
    return !person.walker.moving || (person.doing == Doing::in_line && !person.isHeld());
}

}  // namespace

Point strayOf(const Person& person) {
    if (person.doing == Doing::in_care || person.doing == Doing::in_hand || person.doing == Doing::in_line)
        return {};
    const std::uint32_t mixed = person.id.slot * 2654435761u;
    return {static_cast<float>((mixed >> 8) % 15) - 7, static_cast<float>((mixed >> 16) % 8) - 3.5f};
}

void ElbowRoom::follow(const Hospital& hospital, float width) {
    // Something may have been built where somebody stands.
    const int taken = hospital.ground.timesTaken();
    const bool is_built = std::exchange(times_taken_, taken) != taken;
    for (Spot& spot : spots_) {
        const Person* const person = hospital.people.find(spot.who);
        const auto isTaken = [&] {
            const Tile there = tileBeside(spot.tile, spot.place - middleOf(spot.tile, width));
            return !isWalkable(hospital.ground.getTileType(there));
        };
        if (!person || !needsRoom(hospital, *person) || (is_built && isTaken())) spot = {};
    }
    kept_free_.clear();
    const auto keepFree = [&](Point place) {
        kept_free_.push_back(place - Point{0, high / 3});
        kept_free_.push_back(place + Point{0, high});
    };
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type != desk_room) continue;
        keepFree(middleOf(room.enter, width));
        for (const Id id : room.memberIds) {
            const Person* const member = hospital.people.find(id);
            if (member && member->walker.floor == room.id)
                keepFree(middleOf(room.footprint.start + member->walker.tile, width));
        }
    }
    // Those in front choose first: then the others move up.
    for (const hospital::Room& room : hospital.rooms) {
        for (const auto* const line : {&room.patients_in_line, &room.staff_in_line}) {
            for (const Id id : *line) {
                if (const Person* const person = hospital.people.find(id)) settle(hospital, *person, width);
            }
        }
    }
    for (const Person& person : hospital.people) settle(hospital, person, width);
}

const Point* ElbowRoom::find(Id person) const {
    const Spot* const spot = person.slot < spots_.size() ? &spots_[person.slot] : nullptr;
    return spot && spot->who == person && spot->is_near ? &spot->place : nullptr;
}

void ElbowRoom::settle(const Hospital& hospital, const Person& person, float width) {
    if (!needsRoom(hospital, person)) return;
    if (spots_.size() <= person.id.slot) spots_.resize(person.id.slot + 1);
    Spot& spot = spots_[person.id.slot];
    const hospital::Walker& walker = person.walker;
    const Tile tile = walker.hasWay() ? walker.way.back() : walker.tile;
    const bool is_new = spot.who != person.id;
    if (is_new || spot.tile != tile) {
        constexpr float enough = 0.7f, not_far = 56;
        const Point wanted = middleOf(tile, width) + strayOf(person);
        spot.who = person.id;
        spot.tile = tile;
        lookRound(wanted, person.id);
        if (isOpen(hospital.ground, tile) && roomAt(wanted) >= enough)
            spot.place = wanted;
        else if (is_new || distance(spot.place, wanted) > not_far)
            spot.place = search(hospital, person, tile, wanted);
    }
    constexpr float near = 140;
    spot.is_near =
        spot.is_near || !walker.moving || distance(placeOf(walker, hospital.now, width), spot.place) < near;
}

void ElbowRoom::lookRound(Point wanted, Id who) {
    others_.clear();
    const auto note = [&](Point place) {
        if (std::abs(place.x - wanted.x) < far + wide && std::abs(place.y - wanted.y) < far + high)
            others_.push_back(place);
    };
    for (const Spot& spot : spots_) {
        if (spot.who && spot.who != who) note(spot.place);
    }
    std::ranges::for_each(kept_free_, note);
}

// 1 where nobody is too near.
float ElbowRoom::roomAt(Point place) const {
    float room = 1;
    for (const Point other : others_) room = std::min(room, squaredDistance(place, other));
    return room;
}

Point ElbowRoom::search(const Hospital& hospital, const Person& person, Tile tile, Point wanted) const {
    const Tiles& ground = hospital.ground;
    const bool on_floor = isWalkable(ground.getTileType(tile));
    // Whoever waits for a room may also stand where one sees its door.
    const hospital::Room* const room = hospital.rooms.find(person.room);
    const Tile door = room ? room->enter : tile, to_door = door - tile;
    const Point door_aside{16 * static_cast<float>(to_door.x - to_door.y),
                           8 * static_cast<float>(to_door.x + to_door.y)};
    Point best = wanted;
    float most = -1;
    for (const Point aside : steps()) {
        if (on_floor && !isClear(ground, tile, aside) && !isClear(ground, door, aside - door_aside)) continue;
        const float good = roomAt(wanted + aside) * (isOpen(ground, tileBeside(tile, aside)) ? 1 : 0.5f);
        if (good <= most) continue;
        best = wanted + aside;
        most = good;
        if (good >= 1) break;
    }
    return best;
}
