/*
 * Finds room on the screen for something that must not lie under other things. takenOverMap()
 * walks through the nodes of two layers and collects rectangles that take taps, roomOverMap()
 * gives the bounds, and freePlace() tries a limited set of places against both. All of it is in
 * screen coordinates, with y growing upwards from the lower left corner.
 */
#include "app/placing/free_place.h"

#include <algorithm>
#include <limits>

#include "app/config/layers.h"
#include "app/views/ui_layers.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/widgets/veil.h"

using engine::Node;
using engine::Point;
using engine::Rect;

namespace {

// On a narrow screen there may be no room between the two.
float within(float lowest, float place, float highest) {
    // The lower bound wins if the two cross: within(8, 50, 3) gives 8. std::clamp must not be
    // called with such bounds.
    return std::max(lowest, std::min(place, highest));
}

Rect onScreen(const Node& node) {
    const Point low = node.toScreen({}), high = node.toScreen({node.size().width, node.size().height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool isVeil(const Node* node) {
    return node->visible() && dynamic_cast<const engine::Veil*>(node);
}

// Behind what covers all of the map, nobody looks for anything: what made way for a window would stay there.
void addWhatTakesTaps(const Node& node, const Node* seeker, std::vector<Rect>& taken) {
    // One visible veil among the children leaves out the whole branch, and the seeker is left out
    // with all it contains, or it would flee from itself.
    if (&node == seeker || !node.visible() || std::ranges::any_of(node.children(), isVeil)) return;
    if (node.touchEnabled()) {
        const Rect place = onScreen(node);
        const engine::Size screen = engine::stage().size();
        // Something as large as the screen would leave no free place at all, so it is skipped
        // together with its children.
        if (place.width >= screen.width && place.height >= screen.height) return;
        // The distance is put into the rectangle itself: a thing at 100 and 50 wide counts as 92
        // to 158.
        taken.push_back({place.x - beside_others, place.y - beside_others, place.width + 2 * beside_others,
                         place.height + 2 * beside_others});
    }
    // Children are looked at even if the node itself takes no taps.
    for (const Node* const child : node.children()) addWhatTakesTaps(*child, seeker, taken);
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
        // Just left and just right of the thing: for one from 100 to 150 and a size of 60, that is
        // 40 and 150. With the usual place, n things give (2n + 1) values each way, and all pairs
        // are tried.
        across.insert(across.end(), {thing.x - size.width, thing.x + thing.width});
        up.insert(up.end(), {thing.y - size.height, thing.y + thing.height});
    }
    Point nearest = usual;
    float way = std::numeric_limits<float>::max();
    for (const float x : across) {
        for (const float y : up) {
            const Point place{x, y};
            const float aside = x - wished.x, above = y - wished.y, there = aside * aside + above * above;
            // The cheap tests come before the one against all things. A place counts as within the
            // room if inside() leaves it unmoved.
            if (there >= way || !(inside(place) == place)) continue;
            if (std::ranges::any_of(taken, [&](const Rect& thing) {
                    return overlap(thing, {x, y, size.width, size.height});
                }))
                continue;
            nearest = place;
            way = there;
        }
    }
    // Still the usual place if every candidate was refused, even though something lies there.
    return nearest;
}

Rect roomOverMap() {
    constexpr float numbers = 64;
    const engine::Size screen = engine::stage().size();
    // On a screen 600 high this is 600 - 64 - 8 = 528 high and ends at 536, right below the
    // numbers.
    return {beside_others, beside_others, screen.width - 2 * beside_others,
            screen.height - numbers - beside_others};
}

std::vector<Rect> takenOverMap(const Node* seeker) {
    std::vector<Rect> taken;
    for (const LayerType type : {window_layer, window_effect_layer}) {
        if (const Node* const layer = UILayers::getInstance().getLayer(type))
            addWhatTakesTaps(*layer, seeker, taken);
    }
    return taken;
}
