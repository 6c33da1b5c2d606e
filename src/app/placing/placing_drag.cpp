/*
 * Moves a node over the map in whole tiles. A touch is clamped to the screen, turned into map
 * coordinates and, less the grip taken when it began, into a tile; step() tells the callback only
 * when that tile is a new one. The first real move also starts a timer, which scrolls the map
 * while the finger lies in a border zone, because a resting finger sends no moves.
 */
#include "app/placing/placing_drag.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "app/app.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/sound/sound_manager.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"

using Border = MapCamera::Border;

namespace {

constexpr double scroll_seconds = 0.2;
// Whoever pulls it over many tiles hears it scrape, not rattle.
constexpr double scrapes_every = 0.09;

engine::Point halfTile() {
    return {0, TileMgr::getInstance().getTileSize().height / 2};
}

}  // namespace

PlacingDrag::PlacingDrag(engine::Node& node, std::function<void()> moved)
    : node_(node), moved_(std::move(moved)) {}

// Adds the half tile that standOn() takes off, so that the two undo each other. Change one and the
// other has to follow.
Tile PlacingDrag::tile() const {
    return TileMgr::getInstance().positionToTile(node_->position() + halfTile());
}

void PlacingDrag::standOn(Tile tile) {
    node_->setPosition(TileMgr::getInstance().tileToPixel(tile) - halfTile());
}

void PlacingDrag::standInView() {
    const engine::Size screen = engine::stage().size();
    standOn(TileMgr::getInstance().pixelToTile({screen.width / 2, screen.height / 2},
                                               MapMgr::getInstance().getPosition()));
}

void PlacingDrag::hold(const engine::Touch& touch) {
    // Set before touched() runs: a touch that is only beginning is then turned away there, and the
    // grip in the middle stays.
    held_by_ = touch.finger;
    grip_ = {0, node_->size().height / 2};
    touched(touch);
}

void PlacingDrag::letGo() {
    held_by_.reset();
    if (!scrolling_) return;
    scrolling_.end();
    // At a border the map may still be moving on, and this with it.
    MapMgr::getInstance().stay();
    // Stopped on its way, the node can lie between two tiles, so it is put back on the one it is
    // over.
    node_->stopActions();
    standOn(tile());
}

void PlacingDrag::touched(const engine::Touch& touch) {
    // A new touch counts only while nothing is held, a later one only from the holding finger.
    // After letGo() no finger matches, so the rest of that touch is ignored.
    if (touch.began() ? held_by_.has_value() : held_by_ != touch.finger) return;
    // A mouse can leave the window: what it holds stays in sight.
    const engine::Size screen = engine::stage().size();
    finger_ = {std::clamp(touch.position.x, 0.0f, screen.width),
               std::clamp(touch.position.y, 0.0f, screen.height)};
    const engine::Point on_map = MapMgr::getInstance().getMap()->toLocal(finger_);
    if (touch.began()) {
        held_by_ = touch.finger;
        grip_ = on_map - node_->position();
    } else if (touch.moved()) {
        if (touch.tap) return;
        step(TileMgr::getInstance().positionToTile(on_map - grip_ + halfTile()));
        if (!scrolling_) scrolling_ = engine::scheduler().every(scroll_seconds, [this] { scroll(); });
    } else {
        letGo();
        // letGo() sets the node straight only if the timer was running; after a mere tap it has to
        // be done here.
        standOn(tile());
        moved_();
    }
}

void PlacingDrag::step(Tile to) {
    const Tile way = to - tile();
    if (way == Tile{}) return;
    standOn(to);
    const double now = engine::clock().now();
    // A jump of several tiles both ways, such as (3, 2), is silent. After a scrape at 1.00 a step
    // at 1.05 is silent too, and one at 1.10 is heard.
    if ((std::abs(way.x) == 1 || std::abs(way.y) == 1) && now >= scraped_at_ + scrapes_every) {
        SoundManager::getInstance().playSound(SoundId::room_moved);
        scraped_at_ = now;
    }
    moved_();
}

void PlacingDrag::scroll() {
    const Border border = borderAt(finger_, engine::stage().size(), app().isModify);
    if (border == Border::none) return;
    // Other ground lies under it now, even if the finger rests.
    MapMgr::getInstance().autoFittingPos(*node_, border, moved_);
}

// The middle half of the width is decided first, then the corners and sides. On a screen of 1000
// by 500, (500, 450) is top, (150, 450) top_left, (150, 200) left, (800, 100) bottom_right and
// (220, 200) none.
Border PlacingDrag::borderAt(engine::Point finger, engine::Size screen, bool editing) {
    const auto [x, y] = finger;
    const auto [width, height] = screen;
    if (x > width / 4 && x < width * 3 / 4) {
        if (y > height * 4 / 5) return Border::top;
        // There the layout editor has its tray.
        return y <= height / 5 && !editing ? Border::bottom : Border::none;
    }
    const bool left = x <= width / 5, right = x >= width * 4 / 5;
    if (y >= height * 3 / 4)
        return x <= width / 4 ? Border::top_left : right ? Border::top_right : Border::none;
    if (left) return y >= height / 4 ? Border::left : Border::bottom_left;
    if (x >= width * 3 / 4 && y <= height / 5) return Border::bottom_right;
    return right && y >= height / 4 ? Border::right : Border::none;
}
