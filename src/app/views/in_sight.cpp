#include "app/views/in_sight.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/app.h"
#include "engine/clock.h"
#include "engine/engine.h"

using engine::Point;
using engine::Rect;

namespace {

// From the middle of a face, which lies between the eyes and the mouth.
constexpr float half_face = 13, half_high = 11;
// So much of a face may be touched by what already has its place.
constexpr float slack_of_kept = 4;

Rect at(const Rect& box, Point place) {
    return {place.x + box.x, place.y + box.y, box.width, box.height};
}

}  // namespace

InSight& InSight::getInstance() {
    return app().record<InSight>();
}

void InSight::begin(engine::Node& map, std::vector<Rect> signs) {
    map_ = map;
    bodies_.clear();
    taken_ = std::move(signs);
    std::swap(faces_, faces_next_);
    faces_next_.clear();
    std::ranges::sort(faces_, {}, &Point::x);
    std::erase_if(lasting_, [now = engine::clock().now()](const Lasting& one) { return one.until <= now; });
    for (const Lasting& one : lasting_) taken_.push_back(one.place);
    std::erase_if(staying_, [](const Staying& one) { return !one.node; });
    for (Staying& one : staying_) {
        std::vector<Point> on_map;
        for (const Point place : one.places)
            on_map.push_back(map.toLocal(one.node->parent()->toScreen(place)));
        one.kept = stand(one.kept, one.box, on_map);
        one.node->setPosition(one.places[static_cast<std::size_t>(std::max(one.kept, 0))]);
    }
}

void InSight::keepClear(engine::Node& what, const Rect& box, std::vector<Point> places) {
    what.setPosition(places.front());
    staying_.push_back({what, box, std::move(places), 0});
}

bool InSight::isFree(const Rect& place, float slack) const {
    const float wide = half_face - slack, high = half_high - slack;
    const Rect around{place.x - wide, place.y - high, place.width + 2 * wide, place.height + 2 * high};
    for (auto face = std::ranges::lower_bound(faces_, around.x, {}, &Point::x);
         face != faces_.end() && face->x <= around.x + around.width; ++face) {
        if (around.contains(*face)) return false;
    }
    return std::ranges::none_of(taken_, [&](const Rect& other) { return overlap(place, other); });
}

int InSight::stand(int kept, const Rect& box, std::span<const Point> places) {
    const auto fits = [&](std::size_t number, float slack) {
        return number < places.size() && isFree(at(box, places[number]), slack);
    };
    std::size_t found = static_cast<std::size_t>(kept);
    if (kept < 0 || !fits(found, slack_of_kept)) {
        found = 0;
        while (found < places.size() && !fits(found, 0)) ++found;
    }
    if (found == places.size()) return -1;
    taken_.push_back(at(box, places[found]));
    return static_cast<int>(found);
}

int InSight::stand(const Rect& box, std::span<const Point> places, double seconds) {
    const int found = stand(-1, box, places);
    if (found >= 0) lasting_.push_back({taken_.back(), engine::clock().now() + seconds});
    return found;
}

bool InSight::isSomebodyAt(Point place) const {
    return std::ranges::any_of(bodies_, [&](const Rect& body) { return body.contains(place); });
}
