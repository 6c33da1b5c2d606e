#include "app/people/waiting_line.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using engine::Point;

namespace {

// One sees both faces of two who are this far apart.
constexpr float wide = 40, high = 44;
// In a line one stands closer, and along the tiles: so it looks like one. Each head is seen beside the next.
constexpr Point step{36, 18};
// There the sign with the hospital's name hides them up to their chins.
constexpr TileRect behind_sign{{16, 28}, {2, 15}};

float squaredApart(Point one, Point other) {
    const float x = (one.x - other.x) / wide, y = (one.y - other.y) / high;
    return x * x + y * y;
}

Tile tileAt(Point place, float width) {
    const float x = (place.x - width / 2) / 32, y = place.y / 16;
    return {static_cast<int>(std::floor(y + x)), static_cast<int>(std::floor(y - x))};
}

// A line as it could go on.
struct Draft {
    std::vector<Point> places;
    float cost = 0;
};

// In steps of a line.
float stepsApart(Point one, Point other) {
    const float x = (one.x - other.x) / step.x, y = (one.y - other.y) / step.y;
    return std::sqrt((x * x + y * y) / 2);
}

// Whoever comes from nowhere doesn't.
bool turns(Point way, Point next) {
    const float along = way.x * next.x + way.y * next.y;
    return along < 0.95f * std::hypot(way.x, way.y) * std::hypot(next.x, next.y);
}

float toNearest(const std::vector<Point>& others, Point place) {
    float steps = 9;
    for (const Point other : others) steps = std::min(steps, stepsApart(place, other));
    return steps;
}

// Of the ways into a land and the ground before doors, the others have need; and beside a desk one would seem
// to wait for it.
float costOf(const LineGround& around, Point place) {
    constexpr float hidden = 1.2f, half_hidden = 0.6f, in_the_way = 0.4f, beside_desk = 0.8f, crowded = 1;
    const Tile tile = tileAt(place, around.width);
    const TileType type = around.ground.getTileType(tile);
    const bool at_desk = std::ranges::any_of(around.desks, [&](const TileRect& desk) {
        return TileRect{desk.start - Tile{1, 1}, desk.size + Tile{2, 2}}.contains(tile);
    });
    return (around.isOpen(place) ? 0 : hidden) + (behind_sign.contains(tile) ? half_hidden : 0) +
           (at_desk ? beside_desk : 0) +
           (type == TileType::walkway || type == TileType::door_front ? in_the_way : 0) +
           crowded * std::max(0.f, 2 - toNearest(around.taken, place));
}

}  // namespace

float StandingGround::roomAt(Point place, float wanted) const {
    float nearest = wanted * wanted;
    for (const Point other : taken) nearest = std::min(nearest, squaredApart(place, other));
    return std::sqrt(nearest) / wanted;
}

bool StandingGround::carries(Point place) const {
    return isWalkable(ground.getTileType(tileAt(place, width)));
}

bool StandingGround::isClear(Point from, Point to) const {
    constexpr float step = 12;
    const Point way = to - from;
    const float length = std::hypot(way.x, way.y);
    for (float gone = step; gone < length; gone += step) {
        if (!carries(from + way * (gone / length))) return false;
    }
    return carries(to);
}

bool StandingGround::isOpen(Point place) const {
    const Tile tile = tileAt(place, width);
    const auto hides = [&](Tile other) {
        return ground.getTileType(other) == TileType::room &&
               std::ranges::none_of(desks, [&](const TileRect& desk) { return desk.contains(other); });
    };
    return !hides(tile - Tile{1, 1}) && !hides(tile - Tile{2, 2});
}

void prolong(std::vector<Point>& line, std::size_t count, const LineGround& around) {
    // It is drawn a little longer than it has to be: so it doesn't run into a corner.
    constexpr std::size_t ahead = 2, drafts = 64;
    constexpr float turning = 1.5f, not_beside_itself = 1.3f;
    constexpr std::array<Point, 4> ways = {
        {{-step.x, -step.y}, {step.x, -step.y}, {step.x, step.y}, {-step.x, step.y}}};
    std::vector<Draft> best{{line}}, next;
    while (best.front().places.size() < count + ahead) {
        next.clear();
        for (const Draft& draft : best) {
            const auto& places = draft.places;
            const std::size_t size = places.size();
            const Point last = size > 0 ? places[size - 1] : around.door;
            const Point before = size > 1 ? places[size - 2] : size > 0 ? around.door : around.behind;
            for (const Point way : ways) {
                const Point place = last + way;
                const auto isNear = [&](Point other) {
                    return other != last && stepsApart(other, place) < not_beside_itself;
                };
                if (std::ranges::any_of(places, isNear) || isNear(around.door) ||
                    !around.isClear(last, place) || toNearest(around.taken, place) < around.from_others ||
                    toNearest(around.busy, place) < around.from_busy)
                    continue;
                next.push_back(
                    {places, draft.cost + (turns(last - before, way) ? turning : 0) + costOf(around, place)});
                next.back().places.push_back(place);
            }
        }
        if (next.empty()) break;
        const auto kept = next.begin() + static_cast<std::ptrdiff_t>(std::min(drafts, next.size()));
        std::ranges::partial_sort(next, kept, {}, &Draft::cost);
        next.erase(kept, next.end());
        std::swap(best, next);
    }
    line = std::move(best.front().places);
    line.resize(std::min(line.size(), count));
}
