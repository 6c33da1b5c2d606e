/*
 * Dresses the map of a hospital without rooms and turns the three waiting visitors into its first
 * patients. When the player's own city opens, prepare() puts up the pictures and starts look(),
 * which glides to the gate until the first room is begun. Then look() ends itself, fades the
 * things out and hands over to comeIn(), which waits for a desk. keepInView() runs beside them on
 * its own timer and shows all rooms whenever their number has changed. Each stage is a repeating
 * check held by a registration, and ending that registration ends the stage.
 */
#include "ui/progress/first_day.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/map/tile_mgr.h"
#include "app/placing/hand.h"
#include "app/rooms/room_mgr.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/tap.h"
#include "hospital/arrivals.h"
#include "net/interfaces/tutorial.h"
#include "ui/rooms/room_ways.h"

using engine::Point;

namespace {

// Places on the map.
constexpr Point gate{1031, 527};
constexpr float near = 1.35f;
// The map glides once the looks add up to 1.2 seconds, which takes four of them at 0.3 each.
constexpr double look_every = 0.3, look_around = 1.2;
constexpr int faint = 120;
constexpr int on_the_floor = 1, above_all = 10000;

constexpr struct {
    const char* picture;
    Point place, anchor;
} things[] = {{"boxes", {1112, 664}, {0.44f, 0.05f}}, {"ribbon", gate, {0.06f, 0.88f}}};

// Whom the pictures show: they come in as they are.
constexpr struct {
    const char* picture;
    int kind, face;
    Point place;
} visitors[] = {{"visitor_hopes", 300600, 0, {1020, 456}},
                {"visitor_waves", 300600, 2, {977, 469}},
                {"visitor_cheers", 300600, 1, {915, 429}}};
constexpr Point feet{0.5f, 0.08f}, bubble_over{-44, 103};

// A finger may drag the map from there as well.
void letTap(engine::Node& thing, std::function<void()> tapped) {
    // Without this the thing would keep the touch to itself, and a drag begun on it would not
    // reach the map.
    thing.setSwallowsTouches(false);
    engine::onTap(thing, std::move(tapped));
}

// Whoever is spoken to waves, and hops for joy.
void greet(engine::Node& visitor, Point place) {
    SoundManager::getInstance().playSound(SoundId::person_tapped);
    constexpr double wave = 0.15, stays = 0.3;
    constexpr float to_the_side = 18;
    auto& hand = visitor.add<engine::Sprite>("kit/icon_wave.png");
    hand.setPosition({visitor.size().width * 0.85f, visitor.size().height * 0.75f});
    // Two swings of 0.3 seconds and a fade of 0.3: the hand is gone after 0.9 seconds and removes
    // itself.
    hand.run(sequence(engine::repeat(2, sequence(engine::rotateTo(wave, to_the_side),
                                                 engine::rotateTo(wave, -to_the_side))),
                      engine::fadeOut(stays), engine::removeNode()));
    constexpr int hopping = 1;
    constexpr double in_the_air = 0.13;
    constexpr float high = 14;
    // Both moves aim at fixed points around the given place, not at offsets from where the visitor
    // is, so tapping again in the middle of a hop can't make them drift away.
    visitor.run(engine::repeat(2, sequence(engine::moveTo(in_the_air, place + Point{0, high}),
                                           engine::moveTo(in_the_air, place))),
                hopping);
}

// Between the pillars of the gate.
TilePath wayInFrom(Point place) {
    const TileMgr& tiles = TileMgr::getInstance();
    // With the gate at (1031, 527) these are (1051, 542) and (1083, 558). The way has three tiles:
    // where the visitor stood, the gap, and a spot behind it.
    const Point between = gate + Point{20, 15}, inside = gate + Point{52, 31};
    return {tiles.positionToTile(place), tiles.positionToTile(between), tiles.positionToTile(inside)};
}

bool hasDesk(const hospital::Hospital& hospital) {
    for (const hospital::Room& room : hospital.rooms) {
        // A desk that stands but isn't available yet doesn't count, so the visitors go on waiting.
        if (room.type == desk_room && room.isAvailable()) return true;
    }
    return false;
}

// Nobody moves the map under a room that has no place yet.
bool hasFreeHands() {
    const auto& hand = Hand::getInstance();
    return hand.isEmpty() && !hand.isSomebodyWaiting() &&
           Attention::getInstance().doing() == Attention::Doing::learns;
}

bool isStillClosed() {
    const auto& rooms = RoomMgr::getInstance();
    // Rooms that are being built or lie in store count as well as standing ones: any of them means
    // that the player has begun.
    return interfaces::tutorialRuns() && HospitalInfo::getInstance().getLevel() == 1 &&
           rooms.getAllRooms().empty() && rooms.underConstruction().empty() &&
           rooms.getStoredBuildings().empty();
}

}  // namespace

void FirstDay::begin() {
    opening_ = OnShow::getInstance().opened.listen([this] {
        // Other cities can be opened too; the pictures and the timers belong to the player's own.
        if (!app().isMyCity) return;
        if (isStillClosed()) prepare();
        // Assigned anew at each opening, because keepInView() ends this timer for good once the
        // player has chosen a view.
        keeping_ = engine::scheduler().every(look_every, [this] { keepInView(); });
    });
}

void FirstDay::prepare() {
    auto& map = MapMgr::getInstance();
    // Things still standing mean that all is prepared; a second opening must not put up another
    // set.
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
    // The chalk lies at depth 1, under whatever stands on the map, while the other pictures take
    // the depth of the tile they are placed on.
    engine::Node& chalk = add("chalk", desk, {0.5f, 0.05f}, on_the_floor);
    things_.emplace_back(chalk);
    // What belongs there, faintly.
    engine::spriteFrames().load("room/99.sheet");
    // Both halves hang on the chalk, so they go when it is removed and need no handles of their
    // own.
    for (const char* part : {"#room_99_back", "#room_99_front"}) {
        auto& half = chalk.add<engine::Sprite>(part);
        half.setAnchor({0.5f, 0});
        half.setPosition({chalk.size().width / 2, 8});
        half.setOpacity(faint);
    }
    for (const auto& [picture, place, anchor] : things)
        things_.emplace_back(add(picture, place, anchor, Tiles::getZorder(tiles.positionToTile(place))));
    engine::Node& call = engine::loadLayout(*map.getMap(), "ui/first_day.layout", above_all);
    call.setAnchor({0, 0});
    for (const auto& [picture, kind, face, place] : visitors) {
        engine::Node& visitor = add(picture, place, feet, Tiles::getZorder(tiles.positionToTile(place)));
        // Kept apart from the things, since the visitors outlast them: the things go with the
        // first room, the visitors with the first desk. Their order must match the table, from
        // which comeIn() takes kind, face and place by the same index.
        visitors_.emplace_back(visitor);
        // Over all their heads, at first; then over who is asked.
        call.setPosition(place + bubble_over);
        // The bubble is held by a handle because it is removed before the visitors are; from then
        // on a tap still makes them wave, without it.
        letTap(visitor, [&visitor, place, call = engine::Handle(call)] {
            if (call) call->setPosition(place + bubble_over);
            greet(visitor, place);
        });
    }
    // Where the bubble hangs tells who is meant. After the loop above it is over the last visitor,
    // at (871, 532), which is (915, 429) moved by (-44, 103), so a tap on it greets that one.
    letTap(call, [this, &call] {
        for (std::size_t i = 0; i < visitors_.size(); ++i) {
            const Point place = visitors[i].place;
            if (visitors_[i] && call.position() == place + bubble_over) greet(*visitors_[i], place);
        }
    });
    // Has to be the last thing added, as look() finds the bubble at the back of the list.
    things_.emplace_back(call);
    letTap(chalk, [] {
        if (Hand::getInstance().isEmpty()) leadToRoom(desk_room, true);
    });
    // On a phone, its far end matters less than who waits.
    map.lookAgain(map.viewOf({1330, 590}, first_hall));
    looking_ = engine::scheduler().every(look_every, [this] { look(); });
}

// Runs every 0.3 seconds while the hospital is closed. The first time it isn't, or the player is
// elsewhere, it clears up and starts the next stage.
void FirstDay::look() {
    if (app().isMyCity && isStillClosed()) {
        // Over the edge of a window, half of their bubble would be seen.
        const auto& call = things_.back();
        const bool sees_hospital = Attention::getInstance().seesHospital();
        if (call) call->setVisible(sees_hospital);
        return glideToGate();
    }
    // Ended before the list is emptied: another look would reach for the back of an empty one.
    looking_.end();
    for (const auto& thing : things_) {
        // The nodes fade for 0.6 seconds and remove themselves, so the list can be cleared right
        // away.
        if (thing) thing->run(sequence(engine::fadeOut(0.6), engine::removeNode()));
    }
    things_.clear();
    coming_in_ = engine::scheduler().every(look_every, [this] { comeIn(); });
}

// They wait until there is a desk, and are its first patients.
void FirstDay::comeIn() {
    hospital::Hospital* const hospital = OnShow::getInstance().own();
    const bool has_desk = hospital && hasDesk(*hospital);
    // Away from the player's own city there is no more waiting: the pictures go even without a
    // desk, and then nobody is added.
    if (app().isMyCity && !has_desk) return;
    coming_in_.end();
    for (std::size_t i = 0; i < visitors_.size(); ++i) {
        if (!visitors_[i]) continue;
        visitors_[i]->remove();
        const auto& [picture, kind, face, place] = visitors[i];
        // The picture is replaced by a patient with the same kind and face, whose way starts on
        // the tile where the picture stood.
        if (has_desk) addPatient(*hospital, {.model = kind, .face = face, .way = wayInFrom(place)});
    }
    visitors_.clear();
}

// Who begins to build at once is busy elsewhere.
void FirstDay::glideToGate() {
    // The lower edge belongs to whoever explains: there is only the road.
    constexpr Point waiting{1025, 520};
    MapMgr& map = MapMgr::getInstance();
    // Time counts only while the player is free to look. A pause for building stops the sum
    // without resetting it, and once it is full the map is never drawn here again.
    if (sees_hall_ >= look_around || map.isChosen() || !hasFreeHands()) return;
    sees_hall_ += look_every;
    if (sees_hall_ >= look_around) map.drawTo({waiting, near});
}

void FirstDay::keepInView() {
    if (!interfaces::tutorialRuns() || MapMgr::getInstance().isChosen()) return keeping_.end();
    const auto& rooms = RoomMgr::getInstance();
    const std::size_t there = rooms.getAllRooms().size();
    // One room needs no wider view. The number is noted only when the rooms are really shown, so a
    // room added while the hands are full is caught up on later.
    if (there < 2 || there == shown_ || !hasFreeHands()) return;
    shown_ = there;
    rooms.showAll();
}
