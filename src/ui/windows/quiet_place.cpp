/*
 * Gathers everything on the screen that words should not hide, each with a weight, and lets
 * leastHiding choose the place. Buttons over the map come first, then the visible children of the
 * map, searched to any depth. What the caller passes in is added with its own weights.
 */
#include "ui/windows/quiet_place.h"

#include <algorithm>

#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/people/role.h"
#include "engine/engine.h"
#include "engine/stage.h"

using engine::Node;
using engine::Point;
using engine::Rect;

namespace {

Rect placeOf(const Node& node) {
    const engine::Size size = node.size();
    // A mirrored node has its corners swapped on the screen, hence the smaller coordinate and the
    // absolute difference.
    const Point one = node.toScreen({}), other = node.toScreen({size.width, size.height});
    return {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(other.x - one.x),
            std::abs(other.y - one.y)};
}

// How bad it is to lie over these.
constexpr float button = 100, sign = 10, treatment = 10, person = 4, thing = 1;

// One looks people in the face.
Matter matterOf(const Role& role) {
    // Without a hospital on show, or a person found in it, the role weighs as an ordinary person.
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* const who = hospital ? hospital->people.find(role.who()) : nullptr;
    const bool is_treated =
        who && (who->doing == hospital::Doing::in_care || who->doing == hospital::Doing::waiting);
    const Rect place = placeOf(role);
    // Only the upper half counts, as y grows upwards: somebody 100 high standing at 200 takes up
    // 250 to 300.
    return {{place.x, place.y + place.height / 2, place.width, place.height / 2},
            is_treated ? treatment : person};
}

// All of it that takes touches.
void addTouchables(const Node& node, float weight, std::vector<Matter>& all) {
    // A hidden node hides its children too, so the search ends here.
    if (!node.visible()) return;
    const engine::Size screen = engine::stage().size();
    const auto* const role = dynamic_cast<const Role*>(&node);
    const Matter matter =
        role ? matterOf(*role) : Matter{placeOf(node), node.name() == "staff_absent" ? sign : weight};
    // A node that takes no touches, or lies off the screen, isn't counted itself, but its children
    // are still searched.
    if (node.touchEnabled() && overlap(matter.place, {0, 0, screen.width, screen.height}))
        all.push_back(matter);
    for (const Node* const child : node.children()) addTouchables(*child, weight, all);
}

std::vector<Matter> whatMatters(const Node& words) {
    std::vector<Matter> all;
    for (const Rect& place : takenOverMap(&words)) all.push_back({place, button});
    const Node* const map = MapMgr::getInstance().getMap();
    if (!map) return all;
    for (const Node* const one : map->children()) {
        const int z = one->z();
        // The z of the map's direct child sets the weight for all below it, apart from roles and
        // "staff_absent". The highest threshold is tested first.
        addTouchables(*one, z >= over_map::buttons ? button : z >= over_map::locks ? sign : thing, all);
    }
    return all;
}

}  // namespace

Point quietPlace(const Node& words, engine::Size size, Point wished, const std::vector<Rect>& rooms,
                 const std::vector<Matter>& others) {
    std::vector<Matter> all = whatMatters(words);
    all.insert(all.end(), others.begin(), others.end());
    return leastHiding(wished, size, rooms, all);
}
