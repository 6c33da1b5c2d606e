#include "ui/windows/quiet_place.h"

#include <algorithm>
#include <limits>

#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/people/role.h"
#include "app/placing/free_place.h"
#include "engine/engine.h"
#include "engine/stage.h"

using engine::Node;
using engine::Point;
using engine::Rect;

namespace {

// Between the words and what matters: a little more than what would make room for them.
constexpr float apart = beside_others + 1, step = 16;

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
constexpr float button = 100, sign = 10, treatment = 10, person = 4, thing = 1;

// One looks people in the face.
Matters matterOf(const Role& role) {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* const who = hospital ? hospital->people.find(role.who()) : nullptr;
    const bool is_treated =
        who && (who->doing == hospital::Doing::in_care || who->doing == hospital::Doing::waiting);
    const Rect place = placeOf(role);
    return {{place.x, place.y + place.height / 2, place.width, place.height / 2},
            is_treated ? treatment : person};
}

// All of it that takes touches.
void addTouchables(const Node& node, float weight, std::vector<Matters>& all) {
    if (!node.visible()) return;
    const engine::Size screen = engine::stage().size();
    const auto* const role = dynamic_cast<const Role*>(&node);
    const Matters matter =
        role ? matterOf(*role) : Matters{placeOf(node), node.name() == "staff_absent" ? sign : weight};
    if (node.touchEnabled() && overlap(matter.place, {0, 0, screen.width, screen.height}))
        all.push_back(matter);
    for (const Node* const child : node.children()) addTouchables(*child, weight, all);
}

std::vector<Matters> whatMatters(const Node& words) {
    std::vector<Matters> all;
    for (const Rect& place : takenOverMap(&words)) all.push_back({place, button});
    const Node* const map = MapMgr::getInstance().getMap();
    if (!map) return all;
    for (const Node* const one : map->children()) {
        const int z = one->z();
        addTouchables(*one, z >= over_map::buttons ? button : z >= over_map::locks ? sign : thing, all);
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

// One after the other, the wished one among them.
std::vector<float> places(float lowest, float wished, float highest) {
    const float usual = std::max(lowest, std::min(wished, highest));
    std::vector<float> all{usual};
    for (float place = usual - step; place >= lowest; place -= step) all.push_back(place);
    for (float place = usual + step; place <= highest; place += step) all.push_back(place);
    return all;
}

}  // namespace

Point quietPlace(const Node& words, engine::Size size, Point wished, const std::vector<Rect>& rooms) {
    const std::vector<Matters> all = whatMatters(words);
    Point best = wished;
    float least = std::numeric_limits<float>::max();
    for (const Rect& room : rooms) {
        for (const float y : places(room.y, wished.y, room.y + room.height - size.height)) {
            for (const float x : places(room.x, wished.x, room.x + room.width - size.width)) {
                // Among places that are as good, the nearest.
                float cost = distance(Point{x, y}, wished) / 1000;
                for (const auto& [place, weight] : all)
                    cost += weight * hidden(place, {x, y, size.width, size.height});
                if (cost >= least) continue;
                least = cost;
                best = {x, y};
            }
        }
    }
    return best;
}
