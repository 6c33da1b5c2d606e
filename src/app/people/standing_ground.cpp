/*
 * Works out where people can stand and wait, and how they walk between such places. The
 * constructor gives each tile that carries somebody a cost, higher where one is hidden, in the way
 * or crowded. bestAround() and lineBefore() look for cheap places on that ground, and wayBetween()
 * for a way across it; the first and the last share spread(), a search from tile to tile. Points
 * are places in the picture, and tileAt() and middleOf() change between them and tiles.
 */
#include "app/people/standing_ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "app/map/map_view.h"
#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"

using engine::Point;
using hospital::Hospital;

namespace {

// In a line one stands so far behind the next, along the tiles.
constexpr Point step{40, 20};
constexpr std::array<Tile, 4> ways = {{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};
// There the sign with the hospital's name hides them up to their chins.
constexpr TileRect hidden_by_sign{{16, 28}, {2, 15}};

// Undoes the slanted projection. With a width of 640, the point (384, 160) gives x = 2 and y = 10,
// and so tile (12, 8). It rounds down, not towards zero, so that -0.5 belongs to tile -1 and not
// to tile 0.
Tile tileAt(Point place, float width) {
    const float x = (place.x - width / 2) / 32, y = place.y / 16;
    return {static_cast<int>(std::floor(y + x)), static_cast<int>(std::floor(y - x))};
}

// Whether the view goes on there: over a fence, too.
bool isOpen(TileType type) {
    return type != TileType::room && type != TileType::device;
}

// A line as it could go on.
struct Draft {
    std::vector<Point> places;
    float cost = 0;
};

// True from about 18 degrees on, where the cosine falls below 0.95. A way of no length doesn't
// turn, as 0 is not less than 0; lineBefore() needs that for the first place at an ordinary door.
bool turns(Point way, Point next) {
    const float along = way.x * next.x + way.y * next.y;
    return along < 0.95f * std::hypot(way.x, way.y) * std::hypot(next.x, next.y);
}

}  // namespace

// Measures in bodies: 1 is 40 across or 58 up. One step of a line, 40 by 20, comes to about 1.06.
float apartOn(Point one, Point other) {
    constexpr float wide = 40, high = 58;
    return std::hypot((one.x - other.x) / wide, (one.y - other.y) / high);
}

// How much is missing to the wanted distance, up to all of it on the same spot. If 1.2 is wanted
// and the nearest is 0.9 away, it is 0.3; with nobody around it is 0.
float tightnessAt(Point place, const std::vector<Point>& others, float wanted) {
    float nearest = wanted;
    for (const Point other : others) nearest = std::min(nearest, apartOn(place, other));
    return wanted - nearest;
}

StandingGround::StandingGround(const Hospital& hospital, float width)
    : tiles_(hospital.ground),
      width_(width),
      costs_(static_cast<std::size_t>(tiles_.area().size.x * tiles_.area().size.y)),
      hidden_(costs_.size()),
      carries_(costs_.size()) {
    constexpr float hidden = 1, half_hidden = 0.5f, in_the_way = 0.4f, by_no_wall = 0.3f, narrow = 1;
    // Here busy_ gathers the spots that need air around them: seats, doors and the places of those
    // who work at a desk.
    for (const hospital::Device& device : hospital.devices) {
        if (device.kind == DeviceKind::seat) busy_.push_back(centreOf(device.footprint, width));
    }
    for (const hospital::Room& room : hospital.rooms) {
        busy_.push_back(middleOf(room.enter, width));
        if (room.type != desk_room) continue;
        for (const auto& place : room.member_pos)
            busy_.push_back(middleOf(room.footprint.start + place.cure.value_or(place.idle), width));
    }
    // One looks over a desk.
    const auto isBehindRoom = [&](Tile tile) {
        for (const hospital::Room& room : hospital.rooms) {
            if (room.type != desk_room && hides(room.footprint, {tile, {1, 1}})) return true;
        }
        return false;
    };
    // Whoever comes in looks for the desk, and for who is there.
    const auto isBeforeDesk = [&](Tile tile) {
        constexpr int body = 2;
        for (const hospital::Room& room : hospital.rooms) {
            for (int behind = 1; room.type == desk_room && behind <= body; ++behind) {
                if (room.footprint.contains(tile + Tile{behind, behind})) return true;
            }
        }
        return false;
    };
    // A plant is as high as a face.
    const auto isBehindThing = [&](Tile tile) {
        constexpr std::array<Tile, 3> before = {{{1, 0}, {0, 1}, {1, 1}}};
        return std::ranges::any_of(
            before, [&](Tile way) { return tiles_.getTileType(tile - way) == TileType::device; });
    };
    // Between two rooms nobody gets past those who stand there.
    const auto isNarrow = [&](Tile tile) {
        constexpr int way_for_two = 4;
        const auto freeAlong = [&](Tile way) {
            // The tile itself counts, and both sides add to one sum that stops at 4: a passage
            // three tiles wide gives 3 and is narrow.
            int free = 1;
            for (const Tile on : {way, Tile{} - way}) {
                Tile there = tile + on;
                for (; free < way_for_two && isOpen(tiles_.getTileType(there)); there = there + on) ++free;
            }
            return free;
        };
        return freeAlong({1, 0}) < way_for_two || freeAlong({0, 1}) < way_for_two;
    };
    // Tiles on which nobody can walk are skipped and keep a cost of 0, so a low cost alone doesn't
    // mean that one can stand there.
    for (const Tile tile : tiles_.area()) {
        const TileType type = tiles_.getTileType(tile);
        if (!isWalkable(type)) continue;
        carries_[indexOf(tile)] = true;
        hidden_[indexOf(tile)] = (isBehindRoom(tile) || isBeforeDesk(tile) ? hidden : 0) +
                                 (isBehindThing(tile) ? half_hidden : 0) +
                                 (hidden_by_sign.contains(tile) ? half_hidden : 0);
        costs_[indexOf(tile)] = hidden_[indexOf(tile)] + (isNarrow(tile) ? narrow : 0) +
                                (type == TileType::walkway || type == TileType::door_front ? in_the_way : 0) +
                                (isWalkable(tiles_.getTileType(tile + Tile{1, 0})) &&
                                         isWalkable(tiles_.getTileType(tile + Tile{0, 1}))
                                     ? by_no_wall
                                     : 0);
    }
    // The order matters: streets set their cost outright and would wipe out what the lanes add,
    // and crowding comes last so that it counts on streets, too.
    layStreets(hospital);
    findLanes(hospital);
    constexpr float enough = 1.2f, crowded = 4;
    for (const Tile tile : tiles_.area()) {
        if (carries_[indexOf(tile)])
            costs_[indexOf(tile)] += crowded * tightnessAt(middleOf(tile, width), busy_, enough);
    }
}

std::size_t StandingGround::indexOf(Tile tile) const {
    return static_cast<std::size_t>(tile.y * tiles_.area().size.x + tile.x);
}

// Whoever finds no room in the house waits in the streets around it, but neither along the road nor at the
// fence of the next land.
void StandingGround::layStreets(const Hospital& hospital) {
    constexpr float outside = 0.6f;
    constexpr int fence = 17;
    for (const Land land : every_land) {
        for (const Spawn spawn : {Spawn::a, Spawn::b, Spawn::c, Spawn::f}) {
            for (const TilePath& lane : hospital.walkways.fromSpawn(spawn, land)) {
                for (const Tile tile : lane) {
                    if (tile.x < fence || !tiles_.contains(tile) || tiles_.getLandID(tile) != Land::none ||
                        tiles_.getLandID(tile + Tile{0, 1}) != Land::none)
                        continue;
                    carries_[indexOf(tile)] = true;
                    costs_[indexOf(tile)] = outside;
                }
            }
        }
    }
}

// Where people pass who come into a land, or from a desk, on their way to the rooms.
void StandingGround::findLanes(const Hospital& hospital) {
    constexpr float most = 1.2f, each = 0.15f;
    std::vector<float> passing(costs_.size());
    for (const hospital::Room& from : hospital.rooms) {
        const Land land = tiles_.getLandID(from.enter);
        for (const hospital::Room& to : hospital.rooms) {
            // Two kinds of pairs remain: a desk with each other room of its land, and a room with
            // itself, which stands for the way from the land's gate to that room.
            if (tiles_.getLandID(to.enter) != land || (from.type != desk_room && &from != &to)) continue;
            const TilePath gate = gateOf(hospital.walkways, land);
            if (&from == &to && gate.empty()) continue;
            const auto way = tiles_.findPath(&from == &to ? gate.front() : from.enter, to.enter);
            if (!way) continue;
            for (const Tile tile : *way) {
                if (!tiles_.contains(tile)) continue;
                float& there = passing[indexOf(tile)];
                // Eight ways over one tile reach the limit, as 8 times 0.15 is 1.2; further ones
                // add nothing.
                there = std::min(there + each, most);
            }
        }
    }
    for (std::size_t place = 0; place < costs_.size(); ++place) costs_[place] += passing[place];
}

bool StandingGround::carriesAt(Tile tile) const {
    return tiles_.contains(tile) && carries_[indexOf(tile)];
}

bool StandingGround::carries(Point place) const {
    return carriesAt(tileAt(place, width_));
}

// Looks every 12 units and at the end, so a length of 30 is tested at 12, 24 and 30. The start
// isn't tested, which lets somebody leave a place that doesn't carry.
bool StandingGround::isClear(Point from, Point to) const {
    constexpr float stride = 12;
    const Point way = to - from;
    const float length = std::hypot(way.x, way.y);
    for (float gone = stride; gone < length; gone += stride) {
        if (!carries(from + way * (gone / length))) return false;
    }
    return carries(to);
}

// Over all tiles that lead on, the nearest first, for as long as `goesOn`.
template <class LeadsOn, class GoesOn>
void StandingGround::spread(Tile start, LeadsOn leadsOn, GoesOn goesOn) const {
    // Both steps_ and found_ are shared scratch space: 0 means not reached, the start has 1, and
    // found_ serves as the queue. The steps stay there for wayBetween() to read, and goesOn must
    // not begin another search, as that would overwrite them.
    steps_.assign(costs_.size(), 0);
    found_.assign(1, start);
    steps_[indexOf(start)] = 1;
    for (std::size_t next = 0; next < found_.size(); ++next) {
        const Tile tile = found_[next];
        const int steps = steps_[indexOf(tile)];
        if (!goesOn(tile, steps)) return;
        for (const Tile way : ways) {
            const Tile there = tile + way;
            if (!tiles_.contains(there) || steps_[indexOf(there)] || !leadsOn(there)) continue;
            steps_[indexOf(there)] = steps + 1;
            found_.push_back(there);
        }
    }
}

std::vector<Point> StandingGround::wayBetween(Point from, Point to) const {
    // The goal comes first and the next corner to walk to comes last. Where no way is found the
    // goal alone is returned, just as for a straight way.
    std::vector<Point> corners{to};
    if (isClear(from, to)) return corners;
    // From the end: so every step leads nearer to it.
    const Tile start = tileAt(from, width_), end = tileAt(to, width_);
    if (!tiles_.contains(start) || !tiles_.contains(end)) return corners;
    spread(
        end, [&](Tile tile) { return tile == start || carriesAt(tile); },
        [&](Tile tile, int) { return tile != start; });
    if (!steps_[indexOf(start)]) return corners;
    TilePath path;
    // Each move goes to a neighbour with one step less. Tiles not reached hold 0, which is never
    // looked for, as the end holds 1 and stops the loop.
    for (Tile tile = start; tile != end; path.push_back(tile)) {
        for (const Tile way : ways) {
            if (!tiles_.contains(tile + way) || steps_[indexOf(tile + way)] != steps_[indexOf(tile)] - 1)
                continue;
            tile = tile + way;
            break;
        }
    }
    // Back again, as far as one can go straight.
    for (std::size_t next = path.size(); next-- > 0;) {
        const Point before = next > 0 ? middleOf(path[next - 1], width_) : from;
        // A tile becomes a corner only where one can't go straight from the tile before it to the
        // last corner, so open stretches need none.
        if (!isClear(before, corners.back())) corners.push_back(middleOf(path[next], width_));
    }
    return corners;
}

float StandingGround::costOf(Point place, const std::vector<float>& costs) const {
    const Tile tile = tileAt(place, width_);
    return tiles_.contains(tile) ? costs[indexOf(tile)] : 0;
}

Point StandingGround::bestAround(Point wanted, float each_tile,
                                 const std::function<float(Point)>& crowd) const {
    const Tile start = tileAt(wanted, width_);
    if (!tiles_.contains(start)) return wanted;
    // Across the road there is no such ground.
    const bool on_floor = carriesAt(start);
    const Land land = tiles_.getLandID(start);
    Point best = wanted;
    float least = costOf(wanted, costs_) + crowd(wanted);
    spread(
        start, [&](Tile tile) { return carriesAt(tile) == on_floor; },
        [&](Tile tile, int steps) {
            const float way = each_tile * static_cast<float>(steps);
            const float cost = way + costs_[indexOf(tile)];
            const Land there = tiles_.getLandID(tile);
            // The crowd is asked only about tiles that are cheap enough without it, in the same
            // land or in none.
            if (cost < least && (there == land || there == Land::none)) {
                const Point place = middleOf(tile, width_);
                const float whole = cost + crowd(place);
                if (whole < least) best = place, least = whole;
            }
            // Tiles found later are no nearer, so the search ends once the way alone costs as much
            // as the best place: at 0.1 a tile and a least of 0.5, with 5 steps. This holds only
            // while crowd gives nothing negative.
            return way < least;
        });
    return best;
}

std::vector<Point> StandingGround::lineBefore(const hospital::Room& room, std::size_t longest,
                                              const std::vector<Point>& others) const {
    constexpr std::size_t drafts = 64, first_ones = 3;
    constexpr float turning = 0.8f, too_near = 1, beside = 1.8f, crowded = 2, open_ground = 1.5f;
    constexpr std::array<Point, 4> steps = {
        {{-step.x, -step.y}, {step.x, -step.y}, {step.x, step.y}, {-step.x, step.y}}};
    const Point door = middleOf(room.enter, width_);
    // Straight on from a desk is best. From a door all ways are as good.
    const bool is_desk = room.type == desk_room;
    // Everybody looks there: a head's width of air is between two.
    const float wide = is_desk ? 1.4f : 1;
    const Point behind = is_desk ? centreOf(room.footprint, width_) : door;
    // Everybody passes there, and makes way for the line.
    const std::vector<float>& costs = is_desk ? hidden_ : costs_;
    // Up to 64 drafts grow side by side, one place a round. The single empty draft at the start
    // makes front() valid even if longest is 0.
    std::vector<Draft> best{{}}, next;
    while (best.front().places.size() < longest) {
        next.clear();
        for (const Draft& draft : best) {
            const auto& places = draft.places;
            const std::size_t size = places.size();
            const Point last = size > 0 ? places[size - 1] : door;
            // At an ordinary door, behind is the door itself, so the first place has no direction
            // to turn from; at a desk the direction runs from the middle of the room through the
            // door.
            const Point before = size > 1 ? places[size - 2] : size > 0 ? door : behind;
            for (const Point way : steps) {
                const Point place = last + way * wide;
                const float cost = costOf(place, costs);
                // Others want to get past: the rest wait where there is more room.
                if (size >= first_ones && !is_desk && cost > open_ground) continue;
                const float crowd = tightnessAt(place, others, beside);
                // Others must be at least 1 away, and the line's own places at least 0.9, which
                // keeps it from doubling back. Busy spots may be nearer: 0.55 for the first place
                // and at desks, 0.7 otherwise.
                if (!isClear(last, place) || crowd > beside - too_near ||
                    tightnessAt(place, places, 1) > 0.1f ||
                    tightnessAt(place, busy_, 1) > (size == 0 || is_desk ? 0.45f : 0.3f))
                    continue;
                next.push_back({places, draft.cost + (turns(last - before, way) ? turning : 0) + cost +
                                            crowded * crowd});
                next.back().places.push_back(place);
            }
        }
        // When no draft can grow, the cheapest of the last round is returned, shorter than
        // longest.
        if (next.empty()) break;
        const auto kept = next.begin() + static_cast<std::ptrdiff_t>(std::min(drafts, next.size()));
        std::ranges::partial_sort(next, kept, {}, &Draft::cost);
        next.erase(kept, next.end());
        std::swap(best, next);
    }
    return std::move(best.front().places);
}
