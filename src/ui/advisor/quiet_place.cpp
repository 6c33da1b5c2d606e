#include "ui/advisor/quiet_place.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "app/map/entry_building.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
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

// All below it that takes touches, but for what spans the screen.
void addTouchables(const Node& parent, std::vector<Rect>& places) {
    const engine::Size screen = engine::stage().size();
    for (const Node* const node : parent.children()) {
        if (!node->visible()) continue;
        const Rect place = placeOf(*node);
        if (node->touchEnabled() && place.width < screen.width / 2)
            places.push_back(place);
        else
            addTouchables(*node, places);
    }
}

std::vector<Rect> whatMatters() {
    std::vector<Rect> places;
    if (const Node* const buttons = UILayers::getInstance().getLayer(window_layer))
        addTouchables(*buttons, places);
    const Node* const map = MapMgr::getInstance().getMap();
    if (!map) return places;
    for (const Node* const thing : map->children()) {
        if (!thing->visible()) continue;
        if (thing->z() >= over_map::sign) {
            places.push_back(placeOf(*thing));
            addTouchables(*thing, places);
        } else if (const Node* const sign = thing->find("staff_absent")) {
            places.push_back(placeOf(*sign));
        } else if (dynamic_cast<const EntryBuilding*>(thing)) {
            // Its signs.
            addTouchables(*thing, places);
        }
    }
    return places;
}

float covered(const Rect& words, const Rect& place) {
    const float width =
        std::min(words.x + words.width, place.x + place.width + apart) - std::max(words.x, place.x - apart);
    const float height =
        std::min(words.y + words.height, place.y + place.height + apart) - std::max(words.y, place.y - apart);
    return width > 0 && height > 0 ? width * height : 0;
}

}  // namespace

Point quietPlace(engine::Size words) {
    const std::vector<Rect> places = whatMatters();
    const float right = engine::stage().size().width - from_corner.x - words.width;
    const float top = ToastTips::getInstance().ceiling() - from_corner.y - words.height;
    Point best{right, top};
    float least = std::numeric_limits<float>::max();
    for (float y = top; y >= margin; y -= step) {
        for (float x = right; x >= margin; x -= step) {
            float cost = distance(Point{x, y}, Point{right, top}) / 1000;
            for (const Rect& place : places) cost += covered({x, y, words.width, words.height}, place);
            if (cost >= least) continue;
            least = cost;
            best = {x, y};
        }
    }
    return best;
}
