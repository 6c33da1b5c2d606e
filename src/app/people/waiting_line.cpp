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
constexpr Point step{30, 15};
// The pavement before the main gate. Along the fence beside it a board hides some of them: there only the
// last stand.
constexpr TileRect at_gate{{12, 44}, {4, 4}}, along_fence{{12, 48}, {2, 16}};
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

// Of the ways into a land and the ground before doors, the others have need.
float costOf(const StandingGround& around, Point place) {
    constexpr float hidden = 1.2f, half_hidden = 0.6f, in_the_way = 0.4f, crowded = 6, beside = 1.7f;
    const Tile tile = tileAt(place, around.width);
    const TileType type = around.ground.getTileType(tile);
    return (around.isOpen(place) && !along_fence.contains(tile) ? 0 : hidden) +
           (behind_sign.contains(tile) ? half_hidden : 0) +
           (type == TileType::walkway || type == TileType::door_front ? in_the_way : 0) +
           crowded * (1 - around.roomAt(place, beside));
}

// In steps of a line.
float stepsApart(Point one, Point other) {
    const float x = (one.x - other.x) / step.x, y = (one.y - other.y) / step.y;
    return std::sqrt((x * x + y * y) / 2);
}

}  // namespace

float StandingGround::roomAt(Point place, float wanted) const {
    float nearest = wanted * wanted;
    for (const Point other : taken) nearest = std::min(nearest, squaredApart(place, other));
    return std::sqrt(nearest) / wanted;
}

bool StandingGround::carries(Point place) const {
    const Tile tile = tileAt(place, width);
    return isWalkable(ground.getTileType(tile)) ||
           (outside && (at_gate.contains(tile) || along_fence.contains(tile)));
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
    return ground.getTileType(tile - Tile{1, 1}) != TileType::room &&
           ground.getTileType(tile - Tile{2, 2}) != TileType::room;
}

void prolong(std::vector<Point>& line, Point door, std::size_t count, StandingGround around) {
    // It is drawn a little longer than it has to be: so it doesn't run into a corner.
    constexpr std::size_t ahead = 2, drafts = 64;
    constexpr float turning = 1.5f, at_door = 50, not_beside_itself = 1.3f;
    constexpr std::array<Point, 4> ways = {
        {{-step.x, -step.y}, {step.x, -step.y}, {step.x, step.y}, {-step.x, step.y}}};
    const float reach = static_cast<float>(count + ahead - line.size() + 2) * step.x * 2;
    const Point end = line.empty() ? door : line.back();
    std::erase_if(around.taken, [&](Point other) {
        return distance(other, end) > reach || distance(other, door) < at_door ||
               std::ranges::find(line, other) != line.end();
    });
    std::vector<Draft> best{{line}}, next;
    while (best.front().places.size() < count + ahead) {
        next.clear();
        for (const Draft& draft : best) {
            const auto& places = draft.places;
            const Point last = places.empty() ? door : places.back();
            const Point before = places.size() > 1 ? places[places.size() - 2] : door;
            for (const Point way : ways) {
                const Point place = last + way;
                const auto isNear = [&](Point other) {
                    return other != last && stepsApart(other, place) < not_beside_itself;
                };
                if (std::ranges::any_of(places, isNear) || isNear(door) || !around.isClear(last, place))
                    continue;
                const bool turns = !places.empty() && distance(last - before, way) > 1;
                next.push_back({places, draft.cost + (turns ? turning : 0) + costOf(around, place)});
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
