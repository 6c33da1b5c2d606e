#include "app/people/elbow_room.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <utility>

#include "app/map/map_view.h"
#include "app/people/poses.h"
#include "data/map/tiles.h"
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
// So far from a line nobody seems to belong to it.
constexpr float beside = 1.6f;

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

// Everybody has to pass the desks. Only two of the staff wait for a room.
std::size_t longestLine(const hospital::Room* room) {
    if (hospital::isRestful(room->type)) return 2;
    return room->type == toilet_room ? 3 : room->type == desk_room ? 6 : 5;
}

// With the face to be seen.
hospital::Facing along(Point way) {
    return way.x > 0 ? hospital::Facing::down_y : hospital::Facing::down_x;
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
    width_ = width;
    // Something may have been built where somebody stands.
    const int taken = hospital.ground.timesTaken();
    const bool is_built = std::exchange(times_taken_, taken) != taken;
    bool all_have_lines = !is_built;
    for (const hospital::Room& room : hospital.rooms)
        all_have_lines =
            all_have_lines && room.id.slot < lines_.size() && lines_[room.id.slot].room == room.id;
    if (!all_have_lines) layLines(hospital);
    for (Taken& spot : spots_) {
        const Person* const person = hospital.people.find(spot.who);
        const bool stands = person && (spot.ahead || needsRoom(hospital, *person));
        if (!stands || (is_built && !ground_->carries(spot.place))) spot = {};
    }
    findLines(hospital);
    for (Taken& spot : spots_) spot.ahead = {};
    has_grown_ = false;
    lined_.clear();
    for (Line& line : lines_) lineUp(hospital, line);
    for (const Person& person : hospital.people) {
        if (needsRoom(hospital, person) && !spotOf(person).ahead) settle(hospital, person);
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

void ElbowRoom::layLines(const Hospital& hospital) {
    ground_.emplace(hospital, width_);
    lines_.clear();
    std::vector<const hospital::Room*> rooms;
    for (const hospital::Room& room : hospital.rooms) {
        rooms.push_back(&room);
        if (lines_.size() <= room.id.slot) lines_.resize(room.id.slot + 1);
        lines_[room.id.slot] = {.room = room.id, .door = middleOf(room.enter, width_)};
    }
    // Who has to wait longest has the best ground.
    std::ranges::stable_sort(rooms, std::greater(), longestLine);
    // In turns, so that none takes all the ground: as the others grow, each looks for its way anew.
    for (const std::size_t length : {1, 3, 6}) {
        for (const hospital::Room* const room : rooms) {
            Line& line = lines_[room->id.slot];
            std::vector<Point> others;
            for (const Line& other : lines_) {
                if (&other != &line) others.insert(others.end(), other.places.begin(), other.places.end());
            }
            auto places = ground_->lineBefore(*room, std::min(length, longestLine(room)), others);
            if (places.size() > line.places.size()) line.places = std::move(places);
        }
    }
}

// Who drinks or sits meanwhile leaves no gap.
void ElbowRoom::findLines(const Hospital& hospital) {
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
            if (line.people.empty() || line.people.size() >= line.places.size() ||
                spotOf(person).ahead.has_value() != has_joined)
                continue;
            const Point last = line.places[line.people.size() - 1];
            if (has_joined || distance(placeOf(person.walker, hospital.now, width_), last) < near)
                line.people.push_back(person.id);
        }
    }
}

void ElbowRoom::lineUp(const Hospital& hospital, Line& line) {
    const std::size_t standing = std::min(line.people.size(), line.places.size());
    if (standing > std::exchange(line.standing, standing)) has_grown_ = true;
    Point next = line.door;
    for (std::size_t number = 0; number < standing; ++number) {
        const Person& person = *hospital.people.find(line.people[number]);
        Taken& spot = spotOf(person);
        spot.who = person.id;
        spot.tile = {};
        spot.place = line.places[number];
        spot.ahead = along(next - spot.place);
        spot.is_near = spot.is_near || person.doing == Doing::to_room ||
                       isNear(person.walker, hospital.now, spot.place, width_);
        next = spot.place;
    }
    if (!line.room) return;
    lined_.push_back(line.door);
    // Somebody may join it at any moment.
    const std::size_t in_use = std::min(std::max<std::size_t>(standing + 1, 2), line.places.size());
    lined_.insert(lined_.end(), line.places.begin(),
                  line.places.begin() + static_cast<std::ptrdiff_t>(in_use));
}

void ElbowRoom::settle(const Hospital& hospital, const Person& person) {
    const hospital::Walker& walker = person.walker;
    const Tile tile = walker.hasWay() ? walker.way.back() : walker.tile;
    Taken& spot = spotOf(person);
    constexpr float in_the_way = 0.6f, not_far = 110;
    const Point wanted = middleOf(tile, width_) + strayOf(person);
    if (!spot.who || spot.tile == Tile{} || (spot.tile != tile && distance(spot.place, wanted) > not_far) ||
        (has_grown_ && tightnessAt(spot.place, lined_, beside) > in_the_way)) {
        spot.place = search(person.id, wanted);
        spot.is_near = false;
    }
    spot.who = person.id;
    spot.tile = tile;
    spot.is_near = spot.is_near || isNear(walker, hospital.now, spot.place, width_);
}

// Beside the lines and all others, and not far from where it belongs.
Point ElbowRoom::search(Id who, Point wanted) const {
    constexpr float a_tile = 18, each_tile = 0.05f, enough = 1.2f, crowded = 4;
    std::vector<Point> lined, others;
    const auto keepNear = [&](std::vector<Point>& all, Point place) {
        if (distance(place, wanted) < 2 * far) all.push_back(place);
    };
    for (const Point place : lined_) keepNear(lined, place);
    for (const Taken& other : spots_) {
        if (other.who && other.who != who && !other.ahead) keepNear(others, other.place);
    }
    // Before the gates there are no walls.
    const bool on_floor = ground_->carries(wanted);
    Point best = wanted;
    float least = 99;
    for (const Point aside : steps()) {
        const float way = each_tile * std::hypot(aside.x, aside.y) / a_tile;
        if (way >= least) break;
        const Point place = wanted + aside;
        if (on_floor && !ground_->isClear(wanted, place)) continue;
        const float cost = way + ground_->costOf(place) + tightnessAt(place, lined, beside) +
                           crowded * (tightnessAt(place, lined, 1) + tightnessAt(place, others, enough));
        if (cost >= least) continue;
        best = place;
        least = cost;
    }
    return best;
}
