/*
 * Moves the map so that a person or a tile comes into view, either by following somebody step by
 * step or by gliding there once. The one-time moves end in glideTo, which allows for the board at
 * the top of the screen. Two of the functions first check on the screen whether a move is needed
 * at all. Where a person is drawn, as told by seenAt, goes before the place worked out from the
 * simulation.
 */
#include "app/people/person_camera.h"

#include <algorithm>

#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/people/role.h"
#include "app/placing/hand.h"
#include "app/views/free_place.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "hospital/ways.h"

namespace {

// In the middle of what a contest's board leaves free. Buttons around a room would lie over it.
void glideTo(engine::Point place, float height) {
    MapMgr& map = MapMgr::getInstance();
    Hand::getInstance().hidePanels();
    const float board = engine::stage().size().height - ToastTips::getInstance().ceiling();
    // The focus is put above the place, which therefore appears below the middle. The board is
    // measured on the screen, so its half is divided by the map's scale: a board of 100 at scale
    // 0.5 gives 100 on the map, and a height of 80 adds 40.
    map.moveToFocusOnSpeed(place + engine::Point{0, height / 2 + board / 2 / map.getMap()->scaleY()});
}

}  // namespace

// Returns false once following should end: the person is gone, or somebody else has asked the map
// to move. If asked holds 7 and the map now counts 8, it ends. An empty asked marks the first call
// and passes. While the person is in a room or the map is moving, the camera rests but following
// goes on.
bool followWithCamera(const hospital::Hospital& hospital, hospital::Id id, std::optional<int>& asked) {
    const hospital::Person* const person = hospital.people.find(id);
    MapMgr& map = MapMgr::getInstance();
    if (!person || asked.value_or(map.timesAsked()) != map.timesAsked()) return false;
    const engine::Node* const ground = map.getMap();
    if (!person->walker.floor && ground && !map.getIsMoving()) {
        const engine::Point place = placeOf(person->walker, hospital.now, ground->size().width);
        map.moveToFocus(seenAt(*ground, id).value_or(place));
    }
    // Read again after the move, so that a request made here isn't taken for somebody else's next
    // time.
    asked = map.timesAsked();
    return true;
}

void showOnMap(const hospital::Hospital& hospital, hospital::Id id) {
    const hospital::Person* const person = hospital.people.find(id);
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!person || !map) return;
    const hospital::Room* const room = hospital.rooms.find(person->walker.floor);
    // In a room the middle tile is shown, rounded down: a room of 5 by 4 that starts at 10, 10
    // gives 12, 12.
    if (room)
        return showOnMap(room->footprint.start +
                         Tile{room->footprint.size.x / 2, room->footprint.size.y / 2});
    glideTo(seenAt(*map, id).value_or(middleOf(person->walker.tile, map->size().width)), 0);
}

void showOnMap(Tile tile, float height) {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (map) glideTo(middleOf(tile, map->size().width), height);
}

void bringIntoSight(Tile tile, float height) {
    constexpr float wide = 40;
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map) return;
    const engine::Point feet = middleOf(tile, map->size().width), low = map->toScreen(feet),
                        high = map->toScreen(feet + engine::Point{0, height});
    const engine::Rect place{low.x - wide / 2, low.y, wide, high.y - low.y}, room = roomOverMap();
    // Two opposite corners are enough to tell that the whole upright strip lies inside. Its height
    // shrinks and grows with the map, as both ends go through toScreen, but its width is always 40
    // on the screen.
    const bool is_inside = room.contains({place.x, low.y}) && room.contains({place.x + wide, high.y}) &&
                           high.y < ToastTips::getInstance().ceiling();
    if (!is_inside ||
        std::ranges::any_of(takenOverMap(), [&](const engine::Rect& taken) { return overlap(taken, place); }))
        showOnMap(tile, height);
}

void showAboveWindow(const hospital::Hospital& hospital, hospital::Id id) {
    constexpr float highest_window = 260;
    const hospital::Person* const person = hospital.people.find(id);
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!person || !map) return;
    const engine::Point place = middleOf(mapTile(hospital, *person), map->size().width);
    // Measured from the bottom of the screen: feet at 259 move the map, feet at 260 leave it
    // alone.
    if (map->toScreen(seenAt(*map, id).value_or(place)).y < highest_window) showOnMap(hospital, id);
}
