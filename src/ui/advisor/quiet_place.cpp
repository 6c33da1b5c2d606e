#include "ui/advisor/quiet_place.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "app/map/entry_building.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/placing/free_place.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"

using engine::Node;
using engine::Point;
using engine::Rect;

namespace {

// From the edges of the screen, and between the words and what matters.
constexpr float margin = 12, apart = 6, step = 16;
// The buttons in the upper right corner, and the banners that come in from above.
constexpr Point from_corner{110, 66};

Rect placeOf(const Node& node) {
    const engine::Size size = node.size();
    const Point one = node.toScreen({}), other = node.toScreen({size.width, size.height});
    return {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(other.x - one.x),
            std::abs(other.y - one.y)};
}

// What the words may lie over, and how bad that is where there is no better place.
struct Matters {
    Rect place;
    float weight;
};
constexpr float button = 100, sign = 10, building = 1;

// All below it that takes touches.
void addTouchables(const Node& parent, std::vector<Matters>& all) {
    for (const Node* const node : parent.children()) {
        if (!node->visible()) continue;
        if (node->touchEnabled()) all.push_back({placeOf(*node), sign});
        addTouchables(*node, all);
    }
}

std::vector<Matters> whatMatters(const Node& words) {
    std::vector<Matters> all;
    for (const Rect& place : takenOverMap(&words)) all.push_back({place, button});
    const Node* const map = MapMgr::getInstance().getMap();
    if (!map) return all;
    for (const Node* const thing : map->children()) {
        if (!thing->visible()) continue;
        if (const Node* const absent = thing->find("staff_absent")) {
            all.push_back({placeOf(*absent), sign});
        } else if (dynamic_cast<const EntryBuilding*>(thing)) {
            all.push_back({placeOf(*thing), building});
            addTouchables(*thing, all);
        } else if (thing->z() >= over_map::locks) {
            all.push_back({placeOf(*thing), sign});
            addTouchables(*thing, all);
        }
    }
    return all;
}

// Which part of it the words would hide.
float hidden(const Rect& place, const Rect& words) {
    const float left = place.x - apart, low = place.y - apart, width = place.width + 2 * apart,
                height = place.height + 2 * apart;
    const float across = std::min(words.x + words.width, left + width) - std::max(words.x, left),
                up = std::min(words.y + words.height, low + height) - std::max(words.y, low);
    return across > 0 && up > 0 ? across * up / (width * height) : 0;
}

}  // namespace

Point quietPlace(const Node& words) {
    const std::vector<Matters> all = whatMatters(words);
    const engine::Size size = words.size();
    const float right = engine::stage().size().width - from_corner.x - size.width;
    const float top = ToastTips::getInstance().ceiling() - from_corner.y - size.height;
    Point best{right, top};
    float least = std::numeric_limits<float>::max();
    for (float y = top; y >= margin; y -= step) {
        for (float x = right; x >= margin; x -= step) {
            // Among places that are as good, the nearest to the corner.
            float cost = distance(Point{x, y}, Point{right, top}) / 1e6f;
            for (const auto& [place, weight] : all)
                cost += weight * hidden(place, {x, y, size.width, size.height});
            if (cost >= least) continue;
            least = cost;
            best = {x, y};
        }
    }
    return best;
}
