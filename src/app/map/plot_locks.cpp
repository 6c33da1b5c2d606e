/*
 * Shows a meadow and a lock on each plot that TileMgr reports as locked, and answers taps on the
 * locks. update() does the main work, at begin() and whenever the locks change: it makes all locks
 * anew but keeps the meadows that are still needed, so that one whose land has been opened can
 * fade away. The locks share one parent node, the meadows lie on the map by themselves. scene_
 * names the pictures in use and is needed to drop them when the scene changes.
 */
#include "app/map/plot_locks.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/map/daylight.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/stirring.h"
#include "app/map/tile_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/map/ground.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/tilemap.h"
#include "engine/widgets/button.h"

using engine::Point;
using engine::Sprite;

namespace {

// Seconds that a meadow takes to fade once its land is open.
constexpr double clearing = 0.8;
constexpr int busy_editing = 630507, land_opened = 600270;

// The map can be dragged from here too: then it is no tap.
class Lock final : public engine::Button {
 public:
    explicit Lock(const std::string& picture)
        : Button({.normal = {picture + "_n.png"}, .pressed = {picture + "_c.png"}}) {
        setSwallowsTouches(false);
    }

    bool touched(const engine::Touch& touch) override {
        // The touch is copied, as it can't be changed itself. Once it is no tap, the button is
        // told that it was cancelled, so letting go after a drag doesn't count as a click.
        engine::Touch seen = touch;
        if (!touch.tap) seen.phase = engine::Touch::Phase::cancelled;
        return Button::touched(seen);
    }
};

void tap(Land land) {
    const int id = static_cast<int>(land);
    // TileMgr decides what the tap leads to; here it is only put into a message or a window.
    switch (TileMgr::getInstance().tapPlotLock(land)) {
        case TileMgr::PlotTap::nothing:
            return;
        case TileMgr::PlotTap::editing:
            return toast(busy_editing);
        case TileMgr::PlotTap::level_too_low: {
            const auto& row = *LandRow::get(id);
            return toast(fillText(row.unlock_desc, row.unlock_level));
        }
        case TileMgr::PlotTap::unlock:
            return openWindow(DialogId::unlock_land, land);
    }
}

// Scene 1003 and land 2 give map/wild_1003_2.png.
std::string meadowPicture(int scene, Land land) {
    return "map/wild_" + std::to_string(scene) + "_" + std::to_string(static_cast<int>(land)) + ".png";
}

// Its picture reaches a little over its edges.
constexpr Point meadow_edge{4, 4};

// The lower left corner of the rectangle around the land's diamond. Its leftmost tile has the
// smallest x and the largest y, its lowest tile is the first: for 3 by 4 tiles from (10, 20) these
// are (10, 23) and (10, 20). Half a tile leads from their middles to the edge. The land needs a
// row that names at least one area.
Point meadowCorner(Land land) {
    const engine::TileMap& plan = MapMgr::getInstance().plan();
    const auto* const row = LandRow::get(static_cast<int>(land));
    const engine::MapObject* const area = neededGroup(plan, "land").find(row->land.front());
    if (!area) return {};
    const auto [start, size] = tilesOf(*area, plan);
    const auto& tiles = TileMgr::getInstance();
    const engine::Size tile = tiles.getTileSize();
    return Point{tiles.tileToPixel(start + Tile{0, size.y - 1}).x - tile.width / 2,
                 tiles.tileToPixel(start).y - tile.height / 2} -
           meadow_edge;
}

}  // namespace

// The map has to be there already, and scene_ has to be set before update(), which names the
// meadows' pictures by it.
void PlotLocks::begin(int scene) {
    scene_ = scene;
    locks_ = MapMgr::getInstance().getMap()->add<engine::Node>();
    locks_->setZ(over_map::locks);
    auto& tiles = TileMgr::getInstance();
    listening_.push_back(tiles.plotLocksChanged.listen([this] { update(); }));
    listening_.push_back(tiles.landUnlocked.listen([](Land) { toast(land_opened); }));
    update();
}

void PlotLocks::changeScene(int scene) {
    for (const auto& [land, meadow] : meadows_) {
        if (meadow) meadow->setImage(meadowPicture(scene, land));
        // Dropped only after the sprite shows the new picture. scene_ still names the old one,
        // which is why it changes after the loop.
        engine::images().drop(meadowPicture(scene_, land));
    }
    scene_ = scene;
}

void PlotLocks::stayClearOf(const std::vector<engine::Rect>& buttons) {
    if (!locks_) return;
    for (engine::Node* const lock : locks_->children()) {
        // Both corners are turned into places on the screen, so the zoom of the map is counted in
        // before they are compared with the buttons.
        const Point low = lock->toScreen({}),
                    high = lock->toScreen({lock->size().width, lock->size().height});
        // Hidden only if they overlap in both directions. Edges that merely touch don't count: a
        // lock that ends at x = 140 stays beside a button that begins there.
        lock->setVisible(std::ranges::none_of(buttons, [&](const engine::Rect& button) {
            return low.x < button.x + button.width && button.x < high.x && low.y < button.y + button.height &&
                   button.y < high.y;
        }));
    }
}

void PlotLocks::update() {
    if (!locks_) return;
    // Locks are made anew because their picture depends on `ready`, which may have changed.
    locks_->removeChildren();
    std::set<Land> locked;
    const auto& tiles = TileMgr::getInstance();
    for (const auto& [land, tile, ready] : tiles.plotLocks()) {
        auto& lock = locks_->add<Lock>(ready ? "img/plotunlock" : "img/plotlock");
        lock.setPosition(tiles.tileToPixel(tile));
        // The land is copied into the handler, which outlives this loop.
        lock.onClick([land = land] { tap(land); });
        locked.insert(land);
        if (!meadows_.contains(land)) grow(land);
    }
    // The entry goes at once, while its sprite fades and then removes itself. If the land were
    // locked again meanwhile, a new meadow could grow.
    std::erase_if(meadows_, [&](const auto& meadow) {
        if (locked.contains(meadow.first)) return false;
        if (meadow.second) meadow.second->run(sequence(engine::fadeOut(clearing), engine::removeNode()));
        return true;
    });
}

void PlotLocks::grow(Land land) {
    auto meadow = engine::make<Sprite>(meadowPicture(scene_, land));
    meadow->setAnchor({0, 0});
    meadow->setPosition(meadowCorner(land));
    // The handle is noted before the sprite moves into the map. The entry also keeps update() from
    // growing a second meadow on this land.
    meadows_.emplace(land, *meadow);
    Daylight::getInstance().fallsOn(*meadow);
    Stirring::getInstance().add(*meadow, Stirring::ground);
    MapMgr::getInstance().getMap()->adopt(std::move(meadow), on_the_ground::lies);
}
