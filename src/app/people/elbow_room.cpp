#include "app/people/elbow_room.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <utility>

#include "app/map/map_view.h"
#include "app/people/poses.h"
#include "hospital/devices.h"
#include "hospital/lines.h"

using engine::Point;
using hospital::Doing;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;

namespace {

// Nobody stands farther from its place, but in a line.
constexpr int far = 160;

// In tiles. Along the road, on both sides of the way from the zebra crossing to the gate, nobody hides a
// board; the last ones wait across the road.
constexpr std::array<Point, 11> forecourt = {{{12, 50.9f},
                                              {12.2f, 43},
                                              {11.9f, 53.1f},
                                              {12.2f, 40.8f},
                                              {11.9f, 55.3f},
                                              {11.9f, 57.5f},
                                              {11.9f, 59.7f},
                                              {2.8f, 47.5f},
                                              {2.8f, 45.1f},
                                              {2.8f, 42.7f},
                                              {2.8f, 49.9f}}};
constexpr std::ptrdiff_t on_this_side = 7;
constexpr float fence = 16;
constexpr Point before_gate{12.4f, 46}, behind_gate{17.5f, 46};

Point placeAt(Point tile, float width) {
    return {width / 2 + 16 * (tile.x - tile.y), 8 * (tile.x + tile.y)};
}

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

bool isNear(const hospital::Walker& walker, hospital::Step now, Point place, float width, float near = 140) {
    return !walker.moving || distance(placeOf(walker, now, width), place) < near;
}

Point centreOf(const TileRect& area, float width) {
    return (middleOf(area.start, width) + middleOf(area.start + area.size - Tile{1, 1}, width)) * 0.5f;
}

// Where somebody sits, or serves at a desk.
std::vector<Point> busyPlaces(const Hospital& hospital, float width) {
    std::vector<Point> places;
    for (const hospital::Device& device : hospital.devices) {
        if (device.kind == DeviceKind::seat) places.push_back(centreOf(device.footprint, width));
    }
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type != desk_room) continue;
        for (const auto& place : room.member_pos)
            places.push_back(middleOf(room.footprint.start + place.cure.value_or(place.idle), width));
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
        // A face that is hidden is worse than a place beside a line.
        const float room = around.roomAt(place);
        const float good =
            room * room * (0.4f + 0.6f * lined.roomAt(place, beside)) * (around.isOpen(place) ? 1 : 0.8f);
        if (good <= most) continue;
        best = place;
        most = good;
        if (good >= 1) break;
    }
    return best;
}

}  // namespace

Point seatedAt(const Hospital& hospital, const TileRect& seat, float width) {
    constexpr float leans = 8;
    const TileRect around{seat.start - Tile{1, 1}, seat.size + Tile{2, 2}};
    const Point middle = centreOf(seat, width);
    Point aside;
    for (const hospital::Device& other : hospital.devices) {
        const Person* const sitter = other.kind == DeviceKind::seat && around.contains(other.footprint.start)
                                         ? hospital.people.find(other.user)
                                         : nullptr;
        const Point way = middle - centreOf(other.footprint, width);
        if (sitter && way != Point{} && seatOf(hospital, *sitter) == &other.footprint)
            aside = aside + way * (leans / std::hypot(way.x, way.y));
    }
    return middle + aside;
}

Point strayOf(const Person& person) {
    if (person.doing == Doing::in_care || person.doing == Doing::in_hand || waits(person)) return {};
    const std::uint32_t mixed = person.id.slot * 2654435761u;
    return {static_cast<float>((mixed >> 8) % 15) - 7, static_cast<float>((mixed >> 16) % 8) - 3.5f};
}

void ElbowRoom::follow(const Hospital& hospital, float width) {
    // Something may have been built where somebody stands.
    const int taken = hospital.ground.timesTaken();
    const bool is_built = std::exchange(times_taken_, taken) != taken;
    bool all_have_lines = !is_built;
    for (const hospital::Room& room : hospital.rooms)
        all_have_lines =
            all_have_lines && room.id.slot < lines_.size() && lines_[room.id.slot].room == room.id;
    if (!all_have_lines) layLines(hospital, width);
    StandingGround lined{hospital.ground, width, desks_};
    for (Taken& spot : spots_) {
        const Person* const person = hospital.people.find(spot.who);
        const bool stands = person && (spot.ahead || needsRoom(hospital, *person));
        if (!stands || (is_built && !lined.carries(spot.place))) spot = {};
    }
    findLines(hospital, width);
    shareDesks(hospital);
    for (Taken& spot : spots_) spot.ahead = {}, spot.outside = false;
    has_grown_ = false;
    for (Line& line : lines_) {
        lineUp(hospital, line, width);
        lined.taken.push_back(line.door);
        // Somebody may join it at any moment.
        const std::size_t in_use = std::min(std::max<std::size_t>(line.standing + 1, 2), line.places.size());
        lined.taken.insert(lined.taken.end(), line.places.begin(),
                           line.places.begin() + static_cast<std::ptrdiff_t>(in_use));
    }
    sendOut(hospital, width);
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

void ElbowRoom::layLines(const Hospital& hospital, float width) {
    lines_.clear();
    desks_.clear();
    // The nearer to the gate, the sooner a line gets there: so they don't cross.
    std::vector<std::pair<float, const hospital::Room*>> rooms;
    constexpr float court = 180;
    for (const hospital::Room& room : hospital.rooms) {
        const Point door = middleOf(room.enter, width);
        rooms.emplace_back(distance(door, placeAt(behind_gate, width)), &room);
        if (lines_.size() <= room.id.slot) lines_.resize(room.id.slot + 1);
        lines_[room.id.slot] = {.room = room.id, .door = door, .by_gate = rooms.back().first < court};
        if (room.type == desk_room) desks_.push_back(room.footprint);
    }
    std::ranges::sort(rooms, [](const auto& one, const auto& other) {
        const bool is_desk = one.second->type == desk_room;
        return is_desk == (other.second->type == desk_room) ? one.first < other.first : is_desk;
    });
    const std::vector<Point> busy = busyPlaces(hospital, width);
    // In turns, so that none takes all the ground. Only where doors are too close for that, their lines are,
    // too.
    struct Round {
        std::size_t longest;
        float from_others, from_busy;
    };
    for (const Round& round : {Round{8, 2, 1.3f}, Round{3, 0.95f, 0.8f}}) {
        for (std::size_t length = 1; length <= round.longest; ++length) {
            for (const auto& [way, room] : rooms) {
                Line& line = lines_[room->id.slot];
                // One behind whoever is served, and one at a door: so one sees the floor between them.
                const std::size_t most = line.by_gate ? 1 : round.longest;
                if (line.places.size() >= std::min(length, most)) continue;
                LineGround around{{hospital.ground, width, desks_},
                                  line.door,
                                  room->type == desk_room ? centreOf(room->footprint, width) : line.door,
                                  busy,
                                  round.from_others,
                                  round.from_busy};
                for (const Line& other : lines_) {
                    if (&other == &line) continue;
                    around.busy.push_back(other.door);
                    around.taken.insert(around.taken.end(), other.places.begin(), other.places.end());
                }
                prolong(line.places, length, around);
            }
        }
    }
}

// Who drinks or sits meanwhile leaves no gap.
void ElbowRoom::findLines(const Hospital& hospital, float width) {
    for (Line& line : lines_) {
        if (!hospital.rooms.find(line.room)) line = {};
    }
    for (const hospital::Room& room : hospital.rooms) {
        Line& line = lines_[room.id.slot];
        line.people = room.staff_in_line;
        line.people.insert(line.people.end(), room.patients_in_line.begin(), room.patients_in_line.end());
        std::erase_if(line.people, [&](Id id) {
            const Person* const person = hospital.people.find(id);
            return !person || !waits(*person) || !needsRoom(hospital, *person) ||
                   !standsInLine(room, *person);
        });
    }
    // Who comes by the end of a line stays there, and doesn't go up to the door first.
    for (const bool has_joined : {true, false}) {
        for (const Person& person : hospital.people) {
            if (person.doing != Doing::to_room || !person.isPatient() || person.walker.floor ||
                !hospital.rooms.find(person.target))
                continue;
            constexpr float near = 100;
            Line& line = lines_[person.target.slot];
            const bool is_full = line.people.size() >= line.places.size();
            if (line.people.empty() || (is_full && !line.by_gate) ||
                spotOf(person).ahead.has_value() != has_joined)
                continue;
            if (has_joined || is_full ||
                distance(placeOf(person.walker, hospital.now, width), line.places[line.people.size() - 1]) <
                    near)
                line.people.push_back(person.id);
        }
    }
}

// Who finds no place before a desk stands behind those who wait for the one beside it.
void ElbowRoom::shareDesks(const Hospital& hospital) {
    constexpr float beside_it = 150;
    const auto isDesk = [&](const Line& line) {
        const hospital::Room* const room = hospital.rooms.find(line.room);
        return room && room->type == desk_room;
    };
    for (Line& line : lines_) {
        if (line.people.size() <= line.places.size() || !isDesk(line)) continue;
        for (Line& other : lines_) {
            if (!isDesk(other) || distance(line.door, other.door) > beside_it) continue;
            while (line.people.size() > line.places.size() && other.people.size() < other.places.size()) {
                other.people.push_back(line.people[line.places.size()]);
                line.people.erase(line.people.begin() + static_cast<std::ptrdiff_t>(line.places.size()));
            }
        }
    }
}

// Each keeps its place there, but for those across the road, who come over as soon as there is room; and
// nobody comes from far away to wait outside.
void ElbowRoom::sendOut(const Hospital& hospital, float width) {
    std::vector<Id> late;
    for (const Line& line : lines_) {
        if (line.by_gate)
            late.insert(late.end(), line.people.begin() + static_cast<std::ptrdiff_t>(line.standing),
                        line.people.end());
    }
    forecourt_.resize(forecourt.size());
    for (Id& who : forecourt_) {
        if (!std::ranges::count(late, who)) who = {};
    }
    const auto across = forecourt_.begin() + on_this_side;
    for (auto last = across; last != forecourt_.end(); ++last) {
        const auto nearer = std::find(forecourt_.begin(), across, Id());
        if (*last && nearer != across) std::swap(*last, *nearer);
    }
    const Point gate = placeAt(before_gate, width);
    for (const Id id : late) {
        auto place = std::ranges::find(forecourt_, id);
        const Person& person = *hospital.people.find(id);
        constexpr float near = 300;
        if (place == forecourt_.end() && isNear(person.walker, hospital.now, gate, width, near))
            place = std::ranges::find(forecourt_, Id());
        if (place == forecourt_.end()) continue;
        *place = id;
        Taken& spot = spotOf(person);
        spot.who = id;
        spot.place = placeAt(forecourt[static_cast<std::size_t>(place - forecourt_.begin())], width);
        spot.ahead = along(gate - spot.place);
        spot.outside = spot.is_near = true;
    }
}

// Straight through the gate, and not along the fence, where things stand.
Point ElbowRoom::wayTo(Point place, Point from, float width) {
    const auto tileOf = [&](Point on_map) {
        const float x = (on_map.x - width / 2) / 16, y = on_map.y / 8;
        return Point{(y + x) / 2, (y - x) / 2};
    };
    const Point here = tileOf(from);
    constexpr float there = 0.3f;
    const bool is_outside = here.x < fence, goes_out = tileOf(place).x < fence;
    const bool in_gate = std::abs(here.y - before_gate.y) < there && here.x > before_gate.x - there &&
                         here.x < behind_gate.x + there;
    const Point end = goes_out ? before_gate : behind_gate;
    if (in_gate && std::abs(here.x - end.x) > there) return placeAt(end, width);
    if (in_gate || is_outside == goes_out) return place;
    return placeAt(goes_out ? behind_gate : before_gate, width);
}

void ElbowRoom::lineUp(const Hospital& hospital, Line& line, float width) {
    const std::size_t standing = std::min(line.people.size(), line.places.size());
    if (standing > std::exchange(line.standing, standing)) has_grown_ = true;
    Point next = line.door;
    for (std::size_t number = 0; number < standing; ++number) {
        const Person& person = *hospital.people.find(line.people[number]);
        Taken& spot = spotOf(person);
        spot.who = person.id;
        spot.place = line.places[number];
        spot.ahead = along(next - spot.place);
        spot.outside = false;
        spot.is_near = spot.is_near || person.doing == Doing::to_room ||
                       isNear(person.walker, hospital.now, spot.place, width);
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
        for (const Taken& other : spots_) {
            if (other.who && !other.ahead) around.taken.push_back(other.place);
        }
        for (const hospital::Device& seat : hospital.devices) {
            if (seat.kind == DeviceKind::seat) around.taken.push_back(centreOf(seat.footprint, lined.width));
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
