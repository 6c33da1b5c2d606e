#include "app/people/person_camera.h"

#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/placing/hand.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "hospital/ways.h"

bool followWithCamera(const hospital::Hospital& hospital, hospital::Id id, std::optional<int>& asked) {
    const hospital::Person* const person = hospital.people.find(id);
    MapMgr& map = MapMgr::getInstance();
    if (!person || asked.value_or(map.timesAsked()) != map.timesAsked()) return false;
    if (!person->walker.floor && map.getMap() && !map.getIsMoving())
        map.moveToFocus(placeOf(person->walker, hospital.now, map.getMap()->size().width));
    asked = map.timesAsked();
    return true;
}

void showOnMap(const hospital::Hospital& hospital, hospital::Id id) {
    const hospital::Person* const person = hospital.people.find(id);
    if (!person) return;
    const hospital::Room* const room = hospital.rooms.find(person->walker.floor);
    const Tile tile =
        room ? room->footprint.start + Tile{room->footprint.size.x / 2, room->footprint.size.y / 2}
             : person->walker.tile;
    showOnMap(tile);
}

// In the middle of what a contest's board leaves free. Buttons around a room would lie over it.
void showOnMap(Tile tile, float height) {
    MapMgr& map = MapMgr::getInstance();
    const engine::Node* const ground = map.getMap();
    if (!ground) return;
    Hand::getInstance().hidePanels();
    const float board = engine::stage().size().height - ToastTips::getInstance().ceiling();
    map.moveToFocusOnSpeed(middleOf(tile, ground->size().width) +
                           engine::Point{0, height / 2 + board / 2 / ground->scaleY()});
}

void showAboveWindow(const hospital::Hospital& hospital, hospital::Id id) {
    constexpr float highest_window = 260;
    const hospital::Person* const person = hospital.people.find(id);
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!person || !map) return;
    const engine::Point place = middleOf(mapTile(hospital, *person), map->size().width);
    if (map->toScreen(place).y < highest_window) showOnMap(hospital, id);
}
