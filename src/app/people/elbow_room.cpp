#include "app/people/elbow_room.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "app/map/map_view.h"
#include "app/people/poses.h"
#include "hospital/lines.h"

using engine::Point;
using hospital::Doing;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;

namespace {

// Nobody stands farther from its place, but in a line.
constexpr int far = 160;

// The nearest first.
const std::vector<Point>& steps() {
    static const std::vector<Point> all = [] {
        constexpr int step = 10;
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

bool waits(const Person& person) {
    return person.doing == Doing::in_line;
}

// Who stands on the map, or takes the last steps to its place in a line. Who only strolls about stays until
// that leads it away.
bool needsRoom(const Hospital& hospital, const Person& person) {
    if (person.walker.floor || person.doing == Doing::flying || person.doing == Doing::in_care ||
        person.doing == Doing::in_hand || seatOf(hospital, person))
        return false;
    return !person.walker.moving || ((waits(person) || person.strolling) && !person.isHeld());
}

bool isNear(const hospital::Walker& walker, hospital::Step now, Point place, float width) {
    constexpr float near = 140;
    return !walker.moving || distance(placeOf(walker, now, width), place) < near;
}

// Where somebody is served at a desk, and where somebody serves; and right behind them, as over their heads
// stand the bar and the number of those who wait.
std::vector<Point> keptFree(const Hospital& hospital, float width) {
    std::vector<Point> places;
    const auto keepFree = [&](Point place) {
        constexpr float high = 44;
        places.push_back(place - Point{0, high / 3});
        places.push_back(place + Point{0, high});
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
    return places;
}

// With the face to be seen.
hospital::Facing along(Point way) {
    return way.x > 0 ? hospital::Facing::down_y : hospital::Facing::down_x;
}

// Beside the lines, so that nobody seems to belong to one.
constexpr float beside = 1.7f;

Point search(const StandingGround& around, const StandingGround& lined, Point wanted) {
    // Before the gates there are no walls.
    const bool on_floor = around.carries(wanted);
    Point best = wanted;
    float most = -1;
    for (const Point aside : steps()) {
        const Point place = wanted + aside;
        if (on_floor && !around.isClear(wanted, place)) continue;
        const float good =
            std::min(around.roomAt(place), lined.roomAt(place, beside)) * (around.isOpen(place) ? 1 : 0.8f);
        if (good <= most) continue;
        best = place;
        most = good;
        if (good >= 1) break;
    }
    return best;
}

}  // namespace

Point strayOf(const Person& person) {
    if (person.doing == Doing::in_care || person.doing == Doing::in_hand || waits(person)) return {};
    const std::uint32_t mixed = person.id.slot * 2654435761u;
    return {static_cast<float>((mixed >> 8) % 15) - 7, static_cast<float>((mixed >> 16) % 8) - 3.5f};
}

void ElbowRoom::follow(const Hospital& hospital, float width) {
    findLines(hospital, width);
    // Something may have been built where somebody stands.
    const int taken = hospital.ground.timesTaken();
    const bool is_built = std::exchange(times_taken_, taken) != taken;
    StandingGround lined{hospital.ground, width, keptFree(hospital, width)};
    for (Taken& spot : spots_) {
        const Person* const person = hospital.people.find(spot.who);
        const bool stands = person && (spot.ahead || needsRoom(hospital, *person));
        if (!stands || (is_built && !lined.carries(spot.place))) spot = {};
        spot.ahead = {};
    }
    for (auto& lines : lines_) {
        for (Line& line : lines) {
            line.places.resize(is_built ? 0 : std::min(line.places.size(), line.length()));
            lined.taken.insert(lined.taken.end(), line.places.begin(), line.places.end());
        }
    }
    // The nearer to the gate, the sooner a line gets there: so they don't cross.
    std::vector<std::pair<float, const hospital::Room*>> rooms;
    for (const hospital::Room& room : hospital.rooms)
        rooms.emplace_back(distance(middleOf(room.enter, width), middleOf(hospital.gate, width)), &room);
    std::ranges::sort(rooms, [](const auto& one, const auto& other) {
        const bool is_desk = one.second->type == desk_room;
        return is_desk == (other.second->type == desk_room) ? one.first < other.first : is_desk;
    });
    has_grown_ = false;
    for (const auto& [way, room] : rooms) {
        for (Line& line : lines_[room->id.slot]) lineUp(hospital, middleOf(room->enter, width), line, lined);
    }
    for (const Person& person : hospital.people) {
        if (needsRoom(hospital, person) && !spotOf(person).ahead) settle(hospital, person, lined);
    }
}

const ElbowRoom::Spot* ElbowRoom::find(Id person) const {
    const Taken* const spot = person.slot < spots_.size() ? &spots_[person.slot] : nullptr;
    return spot && spot->who == person && spot->is_near ? spot : nullptr;
}

ElbowRoom::Taken& ElbowRoom::spotOf(const Person& person) {
    if (spots_.size() <= person.id.slot) spots_.resize(person.id.slot + 1);
    Taken& spot = spots_[person.id.slot];
    if (spot.who != person.id) spot = {};
    return spot;
}

// Who drinks or sits meanwhile leaves no gap.
void ElbowRoom::findLines(const Hospital& hospital, float width) {
    for (auto& lines : lines_) {
        for (Line& line : lines) {
            line.people.clear();
            line.kept = 0;
        }
    }
    for (const hospital::Room& room : hospital.rooms) {
        if (lines_.size() <= room.id.slot) lines_.resize(room.id.slot + 1);
        auto& lines = lines_[room.id.slot];
        lines[0].people = room.patients_in_line;
        lines[1].people = room.staff_in_line;
        if (room.type == desk_room) lines[0].kept = 5;
        for (Line& line : lines) {
            std::erase_if(line.people, [&](Id id) {
                const Person* const person = hospital.people.find(id);
                return !person || !waits(*person) || !needsRoom(hospital, *person) ||
                       !standsInLine(room, *person);
            });
        }
    }
    // Who comes by the end of a line stays there, and doesn't go up to the door first.
    for (const bool has_joined : {true, false}) {
        for (const Person& person : hospital.people) {
            if (person.doing != Doing::to_room || !person.isPatient() || person.walker.floor ||
                !hospital.rooms.find(person.target))
                continue;
            constexpr float near = 100;
            Line& line = lines_[person.target.slot][0];
            if (line.people.empty() || line.places.empty() || spotOf(person).ahead.has_value() != has_joined)
                continue;
            if (has_joined ||
                distance(placeOf(person.walker, hospital.now, width), line.places.back()) < near)
                line.people.push_back(person.id);
        }
    }
}

void ElbowRoom::lineUp(const Hospital& hospital, Point door, Line& line, StandingGround& lined) {
    const std::size_t before = line.places.size();
    if (before < line.length()) prolong(line.places, door, line.length(), lined);
    has_grown_ = has_grown_ || before < line.places.size();
    lined.taken.insert(lined.taken.end(), line.places.begin() + static_cast<std::ptrdiff_t>(before),
                       line.places.end());
    Point next = door;
    for (std::size_t number = 0; number < std::min(line.people.size(), line.places.size()); ++number) {
        const Person& person = *hospital.people.find(line.people[number]);
        Taken& spot = spotOf(person);
        spot.who = person.id;
        spot.place = line.places[number];
        spot.ahead = along(next - spot.place);
        spot.is_near = spot.is_near || person.doing == Doing::to_room ||
                       isNear(person.walker, hospital.now, spot.place, lined.width);
        next = spot.place;
    }
}

void ElbowRoom::settle(const Hospital& hospital, const Person& person, const StandingGround& lined) {
    const hospital::Walker& walker = person.walker;
    const Tile tile = walker.hasWay() ? walker.way.back() : walker.tile;
    Taken& spot = spotOf(person);
    const bool is_new = !spot.who, in_the_way = has_grown_ && lined.roomAt(spot.place, beside) < 0.6f;
    if (is_new || spot.tile != tile || in_the_way) {
        constexpr float enough = 0.8f, not_far = 110;
        const Point wanted = middleOf(tile, lined.width) + strayOf(person);
        spot.who = {};
        StandingGround around = lined;
        around.outside = false;
        for (const Taken& other : spots_) {
            if (other.who && !other.ahead) around.taken.push_back(other.place);
        }
        std::erase_if(around.taken, [&](Point other) { return distance(other, wanted) > 2 * far; });
        if (around.isOpen(wanted) && around.roomAt(wanted) >= enough &&
            lined.roomAt(wanted, beside) >= enough)
            spot.place = wanted;
        else if (is_new || in_the_way || distance(spot.place, wanted) > not_far)
            spot.place = search(around, lined, wanted);
        spot.who = person.id;
        spot.tile = tile;
    }
    spot.is_near = spot.is_near || isNear(walker, hospital.now, spot.place, lined.width);
}
