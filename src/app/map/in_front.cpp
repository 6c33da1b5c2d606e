/*
 * Finds the one thing that a touch on the screen means: first the highest child of the map that is
 * hit, then the foremost thing inside it.
 */
#include "app/map/in_front.h"

#include <algorithm>
#include <ranges>

#include "app/map/map_mgr.h"

namespace {

// People in a room go before the room.
const engine::Node* frontOf(const engine::Node& thing, engine::Point screen) {
    const engine::Node* front = &thing;
    for (const engine::Node* node : thing.children()) {
        if (!node->visible()) continue;
        const engine::Node* const inside = frontOf(*node, screen);
        // A hit deeper down counts even where the node itself isn't hit, and later children
        // replace earlier ones.
        if (inside != node || (node->touchEnabled() && node->hit(node->toLocal(screen)))) front = inside;
    }
    return front;
}

}  // namespace

bool isInFront(const engine::Node& thing, engine::Point screen) {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map) return false;
    const engine::Node* front = nullptr;
    for (const engine::Node* node : map->children()) {
        const bool hit = node->visible() && node->touchEnabled() && node->hit(node->toLocal(screen));
        // At equal heights the later child wins.
        if (hit && (!front || node->z() >= front->z())) front = node;
    }
    return front && frontOf(*front, screen) == &thing;
}
