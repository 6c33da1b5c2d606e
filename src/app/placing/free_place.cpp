#include "app/placing/free_place.h"

#include <algorithm>
#include <limits>

using engine::Point;
using engine::Rect;

namespace {

// On a narrow screen there may be no room between the two.
float within(float lowest, float place, float highest) {
    return std::max(lowest, std::min(place, highest));
}

bool overlap(const Rect& one, const Rect& other) {
    return one.x < other.x + other.width && other.x < one.x + one.width && one.y < other.y + other.height &&
           other.y < one.y + one.height;
}

}  // namespace

Point freePlace(Point wished, engine::Size size, const Rect& room, const std::vector<Rect>& taken) {
    const auto inside = [&](Point place) {
        return Point{within(room.x, place.x, room.x + room.width - size.width),
                     within(room.y, place.y, room.y + room.height - size.height)};
    };
    const Point usual = inside(wished);
    // The nearest free place touches what keeps it from a nearer one.
    std::vector<float> across{usual.x}, up{usual.y};
    for (const Rect& thing : taken) {
        across.insert(across.end(), {thing.x - size.width, thing.x + thing.width});
        up.insert(up.end(), {thing.y - size.height, thing.y + thing.height});
    }
    Point nearest = usual;
    float way = std::numeric_limits<float>::max();
    for (const float x : across) {
        for (const float y : up) {
            const Point place{x, y};
            const float aside = x - wished.x, above = y - wished.y, there = aside * aside + above * above;
            if (there >= way || !(inside(place) == place)) continue;
            if (std::ranges::any_of(taken, [&](const Rect& thing) {
                    return overlap({x, y, size.width, size.height}, thing);
                }))
                continue;
            nearest = place;
            way = there;
        }
    }
    return nearest;
}
