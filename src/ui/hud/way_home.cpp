/*
 * Looks every 0.3 seconds whether the player's own hospital is in view, and shows a button while
 * it isn't. A tap moves the map to first_land, which counts as the hospital too, so the button
 * goes once that is on the screen.
 */
#include "ui/hud/way_home.h"

#include "app/life/on_show.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"

using engine::Point;

namespace {

bool isOnScreen(Point place) {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    const engine::Size screen = engine::stage().size();
    return map && engine::Rect{0, 0, screen.width, screen.height}.contains(map->toScreen(place));
}

// With no hospital of one's own it answers true, which keeps the button away. A room counts by its
// middle tile alone: one of 3 by 5 tiles is tested 1 and 2 tiles from its start, and an edge in
// view isn't enough.
bool isHospitalSeen() {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    if (!own || isOnScreen(first_land)) return true;
    bool found = false;
    for (const hospital::Room& room : own->rooms) {
        const auto [start, size] = room.footprint;
        const Tile middle = start + Tile{size.x / 2, size.y / 2};
        found = found || isOnScreen(TileMgr::getInstance().tileToPixel(middle));
    }
    return found;
}

}  // namespace

WayHome::WayHome(engine::Panel& hud) : hud_(hud) {
    constexpr double look_every = 0.3;
    engine::widget<engine::Button>(hud, "home").onClick([] {
        MapMgr::getInstance().moveToFocusOnSpeed(first_land);
    });
    looking_ = engine::scheduler().every(look_every, [this] { look(); });
}

void WayHome::look() {
    if (!hud_) return;
    auto& button = engine::widget<engine::Button>(*hud_, "home");
    const bool is_needed = !isHospitalSeen();
    // Ends here when nothing has changed, so the HUD isn't arranged again at every look.
    if (button.visible() == is_needed) return;
    button.setVisible(is_needed);
    hud_->arrange();
}
