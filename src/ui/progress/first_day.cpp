#include "ui/progress/first_day.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/map/tile_mgr.h"
#include "app/placing/hand.h"
#include "app/rooms/room_mgr.h"
#include "app/views/attention.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "net/interfaces/tutorial.h"

using engine::Point;

namespace {

// Places on the map.
constexpr Point gate{1031, 527};
constexpr float near = 1.2f;
constexpr double look_every = 0.3;
constexpr int faint = 120;
constexpr int on_the_floor = 1, above_all = 10000;

constexpr struct {
    const char* picture;
    Point place, anchor;
} things[] = {{"boxes", {1250, 640}, {0.44f, 0.05f}}, {"ribbon", gate, {0.06f, 0.88f}}},
  visitors[] = {{"visitor_hopes", {1020, 456}, {0.5f, 0.08f}},
                {"visitor_waves", {977, 469}, {0.5f, 0.08f}},
                {"visitor_cheers", {915, 429}, {0.5f, 0.08f}}};

bool isStillClosed() {
    const auto& rooms = RoomMgr::getInstance();
    return interfaces::tutorialRuns() && HospitalInfo::getInstance().getLevel() == 1 &&
           rooms.getAllRooms().empty() && rooms.underConstruction().empty() &&
           rooms.getStoredBuildings().empty();
}

}  // namespace

void FirstDay::begin() {
    opening_ = OnShow::getInstance().opened.listen([this] {
        if (app().isMyCity && isStillClosed()) prepare();
    });
}

void FirstDay::prepare() {
    auto& map = MapMgr::getInstance();
    if (!map.getMap() || !things_.empty()) return;
    const TileMgr& tiles = TileMgr::getInstance();
    const auto add = [&](const char* picture, Point place, Point anchor, int z) -> engine::Node& {
        auto& sprite = map.getMap()->add<engine::Sprite>("newbieguide/" + std::string(picture) + ".png");
        sprite.setAnchor(anchor);
        sprite.setPosition(place);
        sprite.setZ(z);
        return sprite;
    };
    // Around the place that is offered for the desk.
    const Point desk = tiles.tileToPixel(desk_places[0]) - Point{0, tiles.getTileSize().height / 2};
    engine::Node& chalk = add("chalk", desk, {0.5f, 0.05f}, on_the_floor);
    things_.emplace_back(chalk);
    // What belongs there, faintly.
    engine::spriteFrames().load("room/99.sheet");
    for (const char* part : {"#room_99_back", "#room_99_front"}) {
        auto& half = chalk.add<engine::Sprite>(part);
        half.setAnchor({0.5f, 0});
        half.setPosition({chalk.size().width / 2, 8});
        half.setOpacity(faint);
    }
    for (const auto& [picture, place, anchor] : things)
        things_.emplace_back(add(picture, place, anchor, Tiles::getZorder(tiles.positionToTile(place))));
    for (const auto& [picture, place, anchor] : visitors)
        visitors_.emplace_back(add(picture, place, anchor, Tiles::getZorder(tiles.positionToTile(place))));
    engine::Node& call = engine::loadLayout(*map.getMap(), "ui/first_day.layout", above_all);
    call.setAnchor({0, 0});
    // Over all their heads.
    call.setPosition(visitors[std::size(visitors) - 1].place + Point{-44, 103});
    things_.emplace_back(call);
    map.zoomTo(near);
    // The lower edge belongs to whoever explains: there is only the road, and the sign stands clear of it.
    map.moveToFocus(desk + Point{74, -70});
    looking_ = engine::scheduler().every(look_every, [this] { look(); });
}

void FirstDay::look() {
    if (app().isMyCity && isStillClosed()) {
        // Over the edge of a window, half of their bubble would be seen.
        const auto& call = things_.back();
        if (call) call->setVisible(Attention::getInstance().seesHospital());
        return;
    }
    looking_.end();
    for (const auto& thing : things_) {
        if (thing) thing->run(sequence(engine::fadeOut(0.6), engine::removeNode()));
    }
    things_.clear();
    stepBack();
    coming_in_ = engine::scheduler().every(look_every, [this] { comeIn(); });
}

// They wait until the first room stands, and hop in to it, one behind the other.
void FirstDay::comeIn() {
    if (!app().isMyCity) {
        coming_in_.end();
        for (const auto& visitor : std::exchange(visitors_, {})) {
            if (visitor) visitor->remove();
        }
        return;
    }
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!hospital || !map || hospital->rooms.empty() || RoomMgr::getInstance().getAllRooms().empty()) return;
    coming_in_.end();
    constexpr float hop = 26;
    constexpr double in_the_air = 0.13, between_two = 0.5;
    constexpr Point up{0, 14}, inside = {gate.x + 20, gate.y + 15};
    const Point desk = middleOf((*hospital->rooms.begin()).enter, map->size().width);
    double turn = 0;
    for (const auto& visitor : std::exchange(visitors_, {})) {
        if (!visitor) continue;
        const auto go = [&](Point from, Point to) {
            const int hops = std::max(1, static_cast<int>(distance(from, to) / hop));
            const Point half = (to - from) * (0.5f / static_cast<float>(hops));
            return repeat(
                hops, sequence(engine::moveBy(in_the_air, half + up), engine::moveBy(in_the_air, half - up)));
        };
        visitor->run(sequence(engine::wait(turn), go(visitor->position(), inside), go(inside, desk),
                              engine::scaleTo(0.15, 0), engine::removeNode()));
        turn += between_two;
    }
}

// From now on there is more to see, unless the player has chosen another size meanwhile.
void FirstDay::stepBack() {
    static constexpr float usual = 1;
    static constexpr double seconds = 1;
    looking_ = engine::scheduler().everyFrame([this, zoom = app().MapScale](double passed) mutable {
        if (app().MapScale != zoom || zoom <= usual) return looking_.end();
        const auto& hand = Hand::getInstance();
        if (!hand.isEmpty() || hand.isSomebodyWaiting()) return;
        zoom = std::max(usual, zoom - static_cast<float>(passed / seconds) * (near - usual));
        MapMgr::getInstance().zoomTo(zoom);
        zoom = app().MapScale;
    });
}
