#include "app/people/standing_ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "app/map/map_view.h"
#include "data/map/tiles.h"
#include "data/map/ways.h"

using engine::Point;
using hospital::Hospital;

namespace {

// In a line one stands so far behind the next, along the tiles.
constexpr Point step{40, 20};
// There the sign with the hospital's name hides them up to their chins.
constexpr TileRect hidden_by_sign{{16, 28}, {2, 15}};

Tile tileAt(Point place, float width) {
    const float x = (place.x - width / 2) / 32, y = place.y / 16;
    return {static_cast<int>(std::floor(y + x)), static_cast<int>(std::floor(y - x))};
}

// A line as it could go on.
struct Draft {
    std::vector<Point> places;
    float cost = 0;
};

bool turns(Point way, Point next) {
    const float along = way.x * next.x + way.y * next.y;
    return along < 0.95f * std::hypot(way.x, way.y) * std::hypot(next.x, next.y);
}

}  // namespace

float apartOn(Point one, Point other) {
    constexpr float wide = 40, high = 58;
    return std::hypot((one.x - other.x) / wide, (one.y - other.y) / high);
}

float tightnessAt(Point place, const std::vector<Point>& others, float wanted) {
    float nearest = wanted;
    for (const Point other : others) nearest = std::min(nearest, apartOn(place, other));
    return wanted - nearest;
}

StandingGround::StandingGround(const Hospital& hospital, float width)
    : tiles_(hospital.ground),
      width_(width),
      costs_(static_cast<std::size_t>(tiles_.area().size.x * tiles_.area().size.y)) {
    constexpr float hidden = 1, half_hidden = 0.5f, in_the_way = 0.4f, by_no_wall = 0.3f;
    // One looks over a desk.
    std::vector<TileRect> desks;
    for (const hospital::Device& device : hospital.devices) {
        if (device.kind == DeviceKind::seat) busy_.push_back(centreOf(device.footprint, width));
    }
    for (const hospital::Room& room : hospital.rooms) {
        busy_.push_back(middleOf(room.enter, width));
        if (room.type != desk_room) continue;
        desks.push_back(room.footprint);
        for (const auto& place : room.member_pos)
            busy_.push_back(middleOf(room.footprint.start + place.cure.value_or(place.idle), width));
    }
    const auto hides = [&](Tile tile) {
        return tiles_.getTileType(tile) == TileType::room &&
               std::ranges::none_of(desks, [&](const TileRect& desk) { return desk.contains(tile); });
    };
    for (const Tile tile : tiles_.area()) {
        const TileType type = tiles_.getTileType(tile);
        if (!isWalkable(type)) continue;
        costs_[indexOf(tile)] = (hides(tile - Tile{1, 1}) || hides(tile - Tile{2, 2}) ? hidden : 0) +
                                (hidden_by_sign.contains(tile) ? half_hidden : 0) +
                                (type == TileType::walkway || type == TileType::door_front ? in_the_way : 0) +
                                (isWalkable(tiles_.getTileType(tile + Tile{1, 0})) &&
                                         isWalkable(tiles_.getTileType(tile + Tile{0, 1}))
                                     ? by_no_wall
                                     : 0);
    }
    findLanes(hospital);
}

std::size_t StandingGround::indexOf(Tile tile) const {
    return static_cast<std::size_t>(tile.y * tiles_.area().size.x + tile.x);
}

// Where people pass who come into a land, or from a desk, on their way to the rooms.
void StandingGround::findLanes(const Hospital& hospital) {
    constexpr float most = 0.8f, each = 0.1f;
    std::vector<float> passing(costs_.size());
    for (const hospital::Room& from : hospital.rooms) {
        const Land land = tiles_.getLandID(from.enter);
        for (const hospital::Room& to : hospital.rooms) {
            if (tiles_.getLandID(to.enter) != land || (from.type != desk_room && &from != &to)) continue;
            const TilePath gate = gateOf(hospital.walkways, land);
            if (&from == &to && gate.empty()) continue;
            const auto way = tiles_.findPath(&from == &to ? gate.front() : from.enter, to.enter);
            if (!way) continue;
            for (const Tile tile : *way) {
                if (!tiles_.contains(tile)) continue;
                float& there = passing[indexOf(tile)];
                there = std::min(there + each, most);
            }
        }
    }
    for (std::size_t place = 0; place < costs_.size(); ++place) costs_[place] += passing[place];
}

bool StandingGround::carries(Point place) const {
    return isWalkable(tiles_.getTileType(tileAt(place, width_)));
}

bool StandingGround::isClear(Point from, Point to) const {
    constexpr float stride = 12;
    const Point way = to - from;
    const float length = std::hypot(way.x, way.y);
    for (float gone = stride; gone < length; gone += stride) {
        if (!carries(from + way * (gone / length))) return false;
    }
    return carries(to);
}

float StandingGround::costOf(Point place) const {
    constexpr float enough = 1.2f, crowded = 4;
    const Tile tile = tileAt(place, width_);
    if (!tiles_.contains(tile)) return 0;
    return costs_[indexOf(tile)] + crowded * tightnessAt(place, busy_, enough);
}

std::vector<Point> StandingGround::lineBefore(const hospital::Room& room, std::size_t longest,
                                              const std::vector<Point>& others) const {
    constexpr std::size_t drafts = 64;
    constexpr float turning = 0.8f, too_near = 1, beside = 1.8f, crowded = 2;
    constexpr std::array<Point, 4> ways = {
        {{-step.x, -step.y}, {step.x, -step.y}, {step.x, step.y}, {-step.x, step.y}}};
    const Point door = middleOf(room.enter, width_);
    // Straight on from a desk is best. From a door all ways are as good.
    const Point behind = room.type == desk_room ? centreOf(room.footprint, width_) : door;
    std::vector<Draft> best{{}}, next;
    while (best.front().places.size() < longest) {
        next.clear();
        for (const Draft& draft : best) {
            const auto& places = draft.places;
            const std::size_t size = places.size();
            const Point last = size > 0 ? places[size - 1] : door;
            const Point before = size > 1 ? places[size - 2] : size > 0 ? door : behind;
            for (const Point way : ways) {
                const Point place = last + way;
                const float crowd = tightnessAt(place, others, beside);
                if (!isClear(last, place) || crowd > beside - too_near ||
                    tightnessAt(place, places, 1) > 0.1f ||
                    tightnessAt(place, busy_, 1) > (size == 0 ? 0.45f : 0.3f))
                    continue;
                next.push_back({places, draft.cost + (turns(last - before, way) ? turning : 0) +
                                            costOf(place) + crowded * crowd});
                next.back().places.push_back(place);
            }
        }
        if (next.empty()) break;
        const auto kept = next.begin() + static_cast<std::ptrdiff_t>(std::min(drafts, next.size()));
        std::ranges::partial_sort(next, kept, {}, &Draft::cost);
        next.erase(kept, next.end());
        std::swap(best, next);
    }
    return std::move(best.front().places);
}
