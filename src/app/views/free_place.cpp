/*
 * Finds a place on the screen for a box, in two ways. freePlace treats what is there as forbidden
 * and looks for the nearest spot that overlaps none of it; leastHiding gives each thing a weight
 * and accepts the cheapest spot, even if that covers something. takenOverMap and controlsOnScreen
 * walk the tree of nodes to gather what each of the two needs, passing over hidden nodes and the
 * seeker with all below it. Rectangles are in screen coordinates, from their lower left corner.
 */
#include "app/views/free_place.h"

#include <algorithm>
#include <limits>

#include "app/config/layers.h"
#include "app/views/ui_layers.h"
#include "engine/afterimage.h"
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
    // The lower limit wins if the two cross: 8 and -20 give 8. std::clamp has no defined result
    // for such limits.
    return std::max(lowest, std::min(place, highest));
}

bool isVeil(const Node* node) {
    return node->visible() && dynamic_cast<const engine::Veil*>(node);
}

// Behind what covers all of the map, nobody looks for anything: what made way for a window would stay there.
void addWhatTakesTaps(const Node& node, const Node* seeker, std::vector<Rect>& taken) {
    if (&node == seeker || !node.visible() || std::ranges::any_of(node.children(), isVeil)) return;
    if (node.touchEnabled()) {
        const Rect place = onScreen(node);
        const engine::Size screen = engine::stage().size();
        // Something as large as the screen would leave no free place at all, so it is passed over
        // together with its children.
        if (place.width >= screen.width && place.height >= screen.height) return;
        // The margin is part of the rectangle: a button of 100 by 40 at (50, 50) is taken as 116
        // by 56 at (42, 42). freePlace can then put a box right against it.
        taken.push_back({place.x - beside_others, place.y - beside_others, place.width + 2 * beside_others,
                         place.height + 2 * beside_others});
    }
    for (const Node* const child : node.children()) addWhatTakesTaps(*child, seeker, taken);
}

// Which part of it something there would hide, with a little room around it.
float hidden(const Rect& place, const Rect& words) {
    constexpr float apart = beside_others + 1;
    const float left = place.x - apart, low = place.y - apart, width = place.width + 2 * apart,
                height = place.height + 2 * apart;
    // The result is a share of the widened place, from 0 to 1. One of 82 by 32 becomes 100 by 50,
    // and words over 50 by 20 of that hide 0.2 of it.
    const float across = std::min(words.x + words.width, left + width) - std::max(words.x, left),
                up = std::min(words.y + words.height, low + height) - std::max(words.y, low);
    return across > 0 && up > 0 ? across * up / (width * height) : 0;
}

// One after the other, the wished one among them.
std::vector<float> places(float lowest, float wished, float highest) {
    constexpr float step = 16;
    // For limits of 0 and 60 and a wish of 40 this gives 40, 24, 8 and 56. The wished place comes
    // first, so it wins when others cost the same. If the limits cross, the lowest is the one
    // place tried.
    const float usual = std::max(lowest, std::min(wished, highest));
    std::vector<float> all{usual};
    for (float place = usual - step; place >= lowest; place -= step) all.push_back(place);
    for (float place = usual + step; place <= highest; place += step) all.push_back(place);
    return all;
}

// In the order of drawing: a veil hides all that came before it.
void addControls(const Node& node, const Node* seeker, Rect seen, std::vector<Matter>& all) {
    constexpr float button = 100, card = 10, tallest_button = 90;
    if (&node == seeker || !node.visible()) return;
    // This also drops what earlier layers have added, as they all share one list.
    if (dynamic_cast<const engine::Veil*>(&node)) all.clear();
    const Rect place = onScreen(node);
    // Only the part inside `seen` counts. Its width or height comes out negative if the node lies
    // wholly outside.
    const float left = std::max(place.x, seen.x), low = std::max(place.y, seen.y);
    const Rect part{left, low, std::min(place.x + place.width, seen.x + seen.width) - left,
                    std::min(place.y + place.height, seen.y + seen.height) - low};
    const bool is_seen = part.width > 0 && part.height > 0;
    // Only a clipping node narrows what can be seen of its children. Without clipping they may
    // stick out, so they are visited even if the node itself is out of sight.
    if (node.clipping()) {
        if (!is_seen) return;
        seen = part;
    }
    const std::vector<Node*> children = node.children();
    // A window's veil lies behind it.
    const auto front = std::ranges::find_if(children, [](const Node* child) { return child->z() >= 0; });
    // Children with a z below 0 go before the node itself, so a veil among them clears what was
    // gathered earlier but not this node. The split relies on children() being ordered by z.
    for (auto child = children.begin(); child != front; ++child) addControls(**child, seeker, seen, all);
    // A window takes touches too, and so does a list.
    const engine::Size screen = engine::stage().size();
    // On a screen of 800 by 480 the limit is 48000, so a box of 200 by 240 is already too large to
    // count as a control.
    const bool is_control = part.width * part.height < screen.width * screen.height / 8;
    if (node.touchEnabled() && is_seen && is_control) {
        all.push_back({part, part.height > tallest_button ? card : button});
    } else if (is_seen && !node.childCount() && node.z() < 0 && part.height > tallest_button) {
        // The paper of a window or a card: one stands on it or beside it, but not half of each.
        constexpr float rim = 5, thin = 0.1f;
        // Each edge becomes a strip 0.1 thick, which hidden widens to about 18. A box across the
        // edge pays for it, while one well inside the paper doesn't.
        for (const float edge : {part.y, part.y + part.height})
            all.push_back({{part.x, edge, part.width, thin}, rim});
        for (const float edge : {part.x, part.x + part.width})
            all.push_back({{edge, part.y, thin, part.height}, rim});
    } else if (is_seen && is_control && !node.childCount()) {
        // One reads it, or looks at it.
        all.push_back({part, 1});
    }
    for (auto child = front; child != children.end(); ++child) addControls(**child, seeker, seen, all);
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
        // A box 100 wide beside a thing that reaches from 200 to 250 may start at 100 or at 250,
        // touching it from either side.
        across.insert(across.end(), {thing.x - size.width, thing.x + thing.width});
        up.insert(up.end(), {thing.y - size.height, thing.y + thing.height});
    }
    // Stays the answer if every candidate is refused, so the result may then lie on something
    // taken.
    Point nearest = usual;
    float way = std::numeric_limits<float>::max();
    for (const float x : across) {
        for (const float y : up) {
            const Point place{x, y};
            const float aside = x - wished.x, above = y - wished.y, there = aside * aside + above * above;
            // The distance is measured from the wish itself, not from where it was moved into the
            // room. Squares are enough to compare. This check comes before the search through all
            // things because it is cheaper: ten things already give 441 pairs.
            if (there >= way || !(inside(place) == place)) continue;
            // Relies on overlap not counting rectangles that merely touch, since the candidates
            // are built to touch.
            if (std::ranges::any_of(taken, [&](const Rect& thing) {
                    return overlap(thing, {x, y, size.width, size.height});
                }))
                continue;
            nearest = place;
            way = there;
        }
    }
    return nearest;
}

Rect roomOverMap() {
    constexpr float numbers = 64;
    const engine::Size screen = engine::stage().size();
    // A screen of 800 by 480 leaves 784 by 408, which ends 64 below the upper edge.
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

Point leastHiding(Point wished, engine::Size size, const std::vector<Rect>& rooms,
                  const std::vector<Matter>& matters) {
    // Returned unchanged if there are no rooms.
    Point best = wished;
    float least = std::numeric_limits<float>::max();
    for (const Rect& room : rooms) {
        for (const float y : places(room.y, wished.y, room.y + room.height - size.height)) {
            for (const float x : places(room.x, wished.x, room.x + room.width - size.width)) {
                // Distance mostly settles what hiding leaves equal: 100 further away costs 0.1, as
                // much as hiding a thousandth of something that weighs 100.
                float cost = distance(Point{x, y}, wished) / 1000;
                for (const auto& [place, weight] : matters)
                    cost += weight * hidden(place, {x, y, size.width, size.height});
                if (cost >= least) continue;
                least = cost;
                best = {x, y};
            }
        }
    }
    return best;
}

std::vector<Matter> controlsOnScreen(const Node* seeker) {
    constexpr float words = 100;
    std::vector<Matter> all;
    const Node* const map = UILayers::getInstance().getLayer(mainui_layer);
    const Node* const said = UILayers::getInstance().getLayer(tips_layer);
    const engine::Size screen = engine::stage().size();
    // The layers are walked in the scene's order into one list, so that a veil in a later one
    // wipes out what lies behind it.
    for (const Node* const layer : engine::stage().scene().children()) {
        if (layer != map) addControls(*layer, seeker, {0, 0, screen.width, screen.height}, all);
    }
    if (!said) return all;
    // Added after the walk, so that no veil clears them.
    for (const Node* const one : said->children()) {
        if (one != seeker && one->visible()) all.push_back({onScreen(*one), words});
    }
    return all;
}

// Appends to what the caller already has, but a visible veil in this node empties the list first.
void addControls(const Node& node, std::vector<Matter>& all) {
    const engine::Size screen = engine::stage().size();
    addControls(node, nullptr, {0, 0, screen.width, screen.height}, all);
}
