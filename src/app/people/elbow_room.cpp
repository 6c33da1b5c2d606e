/*
 * Works out where people are seen on the map when that differs from where the simulation has them,
 * so that they line up, sit and keep their distance. In each call, follow lays the lines anew if
 * the ground or the rooms have changed, gives out seats and places in line, and finds a spot for
 * the others who stand. Then it moves everybody a little and pushes walkers apart. The steps build
 * on each other: settle needs the finished lines, and passBy the places that walk has set. guests_
 * and lines_ are indexed by slot, with the full id beside it, as slots are used again.
 */
#include "app/people/elbow_room.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <utility>

#include "app/map/map_view.h"
#include "app/people/poses.h"
#include "data/map/tiles.h"
#include "hospital/lines.h"

using engine::Point;
using hospital::Doing;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;

namespace {

// So far from a line nobody seems to belong to it.
constexpr float beside = 1.6f;

// Whom the map shows on their feet, or on a seat.
bool isOutside(const Person& person) {
    return !person.walker.floor && person.doing != Doing::flying && person.doing != Doing::in_hand &&
           person.doing != Doing::in_bed && person.doing != Doing::riding;
}

bool waits(const Person& person) {
    return person.doing == Doing::in_line;
}

// Who stands on the map, or takes the last steps to its place in a line. Who only strolls about stays until
// that leads it away.
bool needsRoom(const Person& person) {
    if (!isOutside(person) || person.doing == Doing::in_care) return false;
    return !person.walker.moving || ((waits(person) || person.strolling) && !person.isHeld());
}

// Whoever has nothing to do there may as well stand somewhere else.
bool isFree(const Person& person) {
    return !person.isHeld() &&
           (waits(person) || person.doing == Doing::free || person.doing == Doing::at_device);
}

// Everybody has to pass the desks. Only two of the staff wait for a room.
std::size_t longestLine(const hospital::Room* room) {
    // Six is the most, and also the last length that layLines tries: a longer line needs both
    // changed.
    if (hospital::isRestful(room->type)) return 2;
    return room->type == toilet_room ? 3 : room->type == desk_room ? 6 : 5;
}

// With the face to be seen.
hospital::Facing along(Point way) {
    return way.x > 0 ? hospital::Facing::down_y : hospital::Facing::down_x;
}

}  // namespace

Point strayOf(const Person& person) {
    // These have an exact place, and a stray would push them off it.
    if (person.doing == Doing::in_care || person.doing == Doing::in_hand || waits(person)) return {};
    // Mixed from the slot, so a person keeps the same stray without it being stored. It lies
    // between -7 and 7 across and -3.5 and 3.5 in height; slot 0, for one, gets -7 and -3.5.
    const std::uint32_t mixed = person.id.slot * 2654435761u;
    return {static_cast<float>((mixed >> 8) % 15) - 7, static_cast<float>((mixed >> 16) % 8) - 3.5f};
}

void ElbowRoom::follow(const Hospital& hospital, float width, float walked) {
    width_ = width;
    const int taken = hospital.ground.timesTaken();
    const bool is_built = std::exchange(times_taken_, taken) != taken;
    // A new room may have the slot of an old one, so the id in the line is compared too.
    bool all_have_lines = !is_built;
    for (const hospital::Room& room : hospital.rooms)
        all_have_lines =
            all_have_lines && room.id.slot < lines_.size() && lines_[room.id.slot].room == room.id;
    if (!all_have_lines) layLines(hospital);
    for (Guest& guest : guests_) {
        if (!hospital.people.find(guest.who)) guest = {};
        // Something may have been built where somebody stands.
        if (is_built && guest.goal && !ground_->carries(*guest.goal)) guest.tile = {};
    }
    sitDown(hospital);
    findLines(hospital);
    // Not earlier: findLines still reads who was in line in the last frame. lineUp sets the mark
    // again for those who have a place now.
    for (Guest& guest : guests_) guest.in_line = false;
    has_grown_ = false;
    lined_.clear();
    for (Line& line : lines_) lineUp(hospital, line);
    passers_.clear();
    for (const Person& person : hospital.people) {
        Guest& guest = guestOf(person);
        // Whoever sits or is in line already has a goal. Somebody who needs no room loses theirs,
        // and walk then leads them back to where the simulation has them.
        if (!guest.sits && !guest.in_line) {
            if (needsRoom(person))
                settle(person);
            else
                guest.goal = {};
        }
        walk(hospital, person, walked);
        // Everybody outside is in the way of others, but only those who follow the simulation on
        // their way are pushed themselves.
        if (isOutside(person))
            passers_.push_back({guest.place, person.id.slot, !guest.goal && person.walker.moving});
    }
    passBy(walked);
}

// Empty for whoever is where the simulation has them. The result points into guests_, which may
// grow in the next follow, so it must not be kept.
const ElbowRoom::Spot* ElbowRoom::find(Id person) const {
    const Guest* const guest = person.slot < guests_.size() ? &guests_[person.slot] : nullptr;
    return guest && guest->who == person && guest->is_astray ? guest : nullptr;
}

Point ElbowRoom::asideOf(Id person) const {
    const Guest* const guest = person.slot < guests_.size() ? &guests_[person.slot] : nullptr;
    return guest && guest->who == person ? guest->aside : Point{};
}

ElbowRoom::Guest& ElbowRoom::guestOf(const Person& person) {
    // Growing moves all guests and ends references to them. sitDown asks for everybody early in
    // follow, so the later steps find the list long enough.
    if (guests_.size() <= person.id.slot) guests_.resize(person.id.slot + 1);
    Guest& guest = guests_[person.id.slot];
    if (guest.who != person.id) guest = {.who = person.id};
    return guest;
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
            const std::size_t longest = longestLine(room);
            // A desk goes for its full 6 in the second round already, before the rest has grown
            // past 1.
            const bool is_first = room->type == desk_room && length > 1;
            auto places = ground_->lineBefore(*room, is_first ? longest : std::min(length, longest), others);
            // A line is searched for as a whole and not extended. If the others have closed in and
            // the new one is no longer, the old one stays.
            if (places.size() > line.places.size()) line.places = std::move(places);
        }
    }
}

// On a row of seats, people leave some free between them: whoever finds no other stands beside it.
void ElbowRoom::sitDown(const Hospital& hospital) {
    constexpr float apart = 0.8f;
    std::vector<Point> taken;
    // Those who sat in the last frame keep their seats in the first pass, and newcomers get what
    // is left in the second. In one pass, a newcomer earlier in the list could drive somebody off.
    for (const bool has_sat : {true, false}) {
        for (const Person& person : hospital.people) {
            Guest& guest = guestOf(person);
            if (person.doing != Doing::at_device && person.doing != Doing::to_device) {
                guest.sits = false;
                continue;
            }
            const TileRect* const seat = seatOf(hospital, person);
            // If the seat is gone, so is the sitting, and the person may still find another in the
            // second pass.
            guest.sits = guest.sits && seat;
            if (!seat || guest.sits != has_sat) continue;
            const Point place = centreOf(*seat, width_);
            guest.sits = has_sat || std::ranges::none_of(
                                        taken, [&](Point other) { return apartOn(place, other) < apart; });
            if (!guest.sits) continue;
            guest.goal = place;
            // Without a tile, whoever gets up looks for a new spot and doesn't remain standing on
            // the seat.
            guest.tile = {};
            taken.push_back(place);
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
        // Staff go before patients, each in the order of the room.
        line.people.insert(line.people.end(), room.patients_in_line.begin(), room.patients_in_line.end());
        // Taking people out closes the line, so those behind move up by one place.
        std::erase_if(line.people, [&](Id id) {
            const Person* const person = hospital.people.find(id);
            return !person || !waits(*person) || !needsRoom(*person) || !standsInLine(room, *person);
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
            // An empty line is joined at the door as usual, and a full one takes nobody. The test
            // also keeps the index of the last place below within range.
            if (line.people.empty() || line.people.size() >= line.places.size() ||
                guestOf(person).in_line != has_joined)
                continue;
            const Point last = line.places[line.people.size() - 1];
            if (has_joined || distance(guestOf(person).place, last) < near) line.people.push_back(person.id);
        }
    }
}

void ElbowRoom::lineUp(const Hospital& hospital, Line& line) {
    // Whoever finds no place left is not marked as in line, and settle finds them a spot beside
    // it.
    const std::size_t standing = std::min(line.people.size(), line.places.size());
    // The new ground may lie under somebody who stands there, and settle looks into that just in
    // such a frame.
    if (standing > std::exchange(line.standing, standing)) has_grown_ = true;
    Point next = line.door;
    for (std::size_t number = 0; number < standing; ++number) {
        const Person& person = *hospital.people.find(line.people[number]);
        Guest& guest = guestOf(person);
        guest.in_line = true;
        guest.goal = line.places[number];
        guest.tile = {};
        // The first looks to the door, each of the others to the place before them.
        guest.ahead = along(next - *guest.goal);
        next = *guest.goal;
    }
    // A line whose room is gone takes no ground.
    if (!line.room) return;
    lined_.push_back(line.door);
    // Somebody may join it at any moment.
    const std::size_t in_use = std::min(std::max<std::size_t>(standing + 1, 2), line.places.size());
    lined_.insert(lined_.end(), line.places.begin(),
                  line.places.begin() + static_cast<std::ptrdiff_t>(in_use));
}

// Beside the lines and all others, and not far from where it belongs.
void ElbowRoom::settle(const Person& person) {
    constexpr float in_the_way = 0.6f, not_far = 110, enough = 1.2f, crowded = 4, airy = 2;
    constexpr float to_stroll = 0.06f, from_work = 0.3f;
    const hospital::Walker& walker = person.walker;
    const Tile tile = walker.hasWay() ? walker.way.back() : walker.tile;
    const Point wanted = middleOf(tile, width_) + strayOf(person);
    Guest& guest = guestOf(person);
    guest.ahead = {};
    // A spot is kept while the tile is the same or the goal is still near, so people don't shift
    // about in every frame. It is given up when a line has grown too close to it.
    const bool stays = guest.goal && guest.tile != Tile{} &&
                       (guest.tile == tile || distance(*guest.goal, wanted) < not_far) &&
                       !(has_grown_ && tightnessAt(*guest.goal, lined_, beside) > in_the_way);
    guest.tile = tile;
    if (stays) return;
    std::vector<Point> others;
    for (const Guest& other : guests_) {
        // People in line are left out, as lined_ already has their places.
        if (other.goal && other.who != person.id && !other.in_line) others.push_back(*other.goal);
    }
    const float aloof = person.isStaff() ? 1 : 0.5f;
    // Staff count the nearness of others fully, patients by half. Standing in a line or right
    // beside somebody weighs four times as much. The factor for distance is smaller for those who
    // are free, so they move further off than those at work.
    guest.goal = ground_->bestAround(wanted, isFree(person) ? to_stroll : from_work, [&](Point place) {
        return tightnessAt(place, lined_, beside) + aloof * tightnessAt(place, others, airy) +
               crowded * (tightnessAt(place, lined_, 1) + tightnessAt(place, others, enough));
    });
}

// To where it is to stand, or after whoever has set out meanwhile.
void ElbowRoom::walk(const Hospital& hospital, const Person& person, float walked) {
    constexpr float calm = 0.45f, hurried = 0.75f, a_leap = 60, elsewhere = 40;
    Guest& guest = guestOf(person);
    if (!isOutside(person)) {
        // seen stays set, so whoever comes out again starts where the simulation has them and
        // walks to the goal from there. Somebody never seen before is put at the goal at once.
        guest = {.who = person.id, .seen = true};
        return;
    }
    const Point there = placeOf(person.walker, hospital.now, width_) + strayOf(person) + guest.aside;
    // Nobody walks so far in one frame: they were set down elsewhere, and the old way is worth
    // nothing.
    const bool leaps = distance(there, guest.there) > a_leap + walked;
    guest.there = there;
    if (leaps) guest.way.clear();
    const Point goal = guest.goal.value_or(there);
    if (!std::exchange(guest.seen, true))
        guest.place = goal;
    else if (leaps || !(guest.goal || guest.is_astray))
        guest.place = there;
    const Point before = guest.place;
    auto& way = guest.way;
    if (before == goal)
        way.clear();
    else if (way.empty() || distance(way.front(), goal) > elsewhere)
        way = ground_->wayBetween(before, goal);
    // What is left after one point goes into the next. With walked at 20 and a goal, 9 may be
    // covered: a point 6 away is reached, and 3 remain.
    for (float left = walked * (guest.goal ? calm : hurried); left > 0 && !way.empty();) {
        const float far = distance(guest.place, way.back());
        if (far <= left) {
            guest.place = way.back();
            way.pop_back();
        } else {
            guest.place = guest.place + (way.back() - guest.place) * (left / far);
        }
        left -= far;
    }
    guest.walks = guest.place != goal;
    if (guest.place != before) guest.heading = facingAlong(guest.place - before);
    // While walking, the heading replaces what lineUp or settle has chosen; on arrival their
    // direction counts again.
    if (guest.walks) guest.ahead = guest.heading;
    // On a seat, or with its own feet, one needs nobody to say where one is.
    guest.is_astray = guest.walks || (guest.goal && !guest.sits);
}

// Those who walk together do so side by side, and nobody walks through somebody who stands there.
void ElbowRoom::passBy(float walked) {
    constexpr float wide = 38, high = 34, pushed = 0.4f, returning = 0.005f, farthest = 20, most = 8;
    // In turns: it is a matter of seconds.
    constexpr std::size_t turns = 4;
    // Each walker has a turn in every fourth frame, so four frames are made up for at once: 1.5
    // walked gives 6. The limit of 8 keeps a long frame from throwing people aside.
    const float time = std::min(walked * turns, most);
    turn_ = (turn_ + 1) % turns;
    // Sorted by x, the search to either side can stop at the first who is 38 or more away.
    std::ranges::sort(passers_, {}, [](const Passer& one) { return one.place.x; });
    for (std::size_t number = 0; number < passers_.size(); ++number) {
        const Passer& one = passers_[number];
        if (one.guest % turns != turn_) continue;
        Point push;
        const auto feel = [&](const Passer& other) {
            if (std::abs(one.place.y - other.place.y) >= high) return;
            const Point way{(one.place.x - other.place.x) / wide, (one.place.y - other.place.y) / high};
            const float apart = std::sqrt(way.x * way.x + way.y * way.y);
            // The push is as long as what is lacking to 1, measured in an oval of 38 by 34.
            // Somebody 19 away at the same height is at 0.5 and pushes by 0.5. At the very same
            // place there is no direction, and dividing by zero is avoided.
            if (apart < 1 && apart > 0) push = push + way * ((1 - apart) / apart);
        };
        if (one.walks) {
            for (std::size_t left = number; left-- > 0 && one.place.x - passers_[left].place.x < wide;)
                feel(passers_[left]);
            for (std::size_t right = number + 1;
                 right < passers_.size() && passers_[right].place.x - one.place.x < wide; ++right)
                feel(passers_[right]);
        }
        Guest& guest = guests_[one.guest];
        if (push == Point{} && guest.aside == Point{}) continue;
        // The old shift fades while the new push is added. With a time of 4, a shift of 10 shrinks
        // to 9.8, and a push of 0.5 adds 0.8.
        Point aside = guest.aside * (1 - returning * time) + push * (pushed * time);
        const float far = std::hypot(aside.x, aside.y);
        if (far > farthest) aside = aside * (farthest / far);
        // Fading alone would never reach zero, and the test above could not pass over those who
        // are back in place.
        if (far < 0.1f) aside = {};
        // walk has put the shift into there, so it is taken out again to get the bare place.
        const Point middle = guest.there - guest.aside;
        // Nobody is pushed off the ground they walk on: if the new place isn't on it, the old
        // shift shrinks by a tenth. Whoever is off it anyway is shifted freely.
        guest.aside =
            !ground_->carries(middle) || ground_->carries(middle + aside) ? aside : guest.aside * 0.9f;
    }
}
