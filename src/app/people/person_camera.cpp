#include "app/people/person_camera.h"

#include "app/map/map_mgr.h"
#include "app/people/map_view.h"

bool followWithCamera(const hospital::Hospital& hospital, hospital::Id id) {
    const hospital::Person* const person = hospital.people.find(id);
    if (!person) return false;
    MapMgr& map = MapMgr::getInstance();
    if (person->walker.floor || !map.GetMap() || map.getIsMoving()) return true;
    const float width = map.GetMap()->size().width;
    const hospital::Walker& walker = person->walker;
    const engine::Point from = middleOf(walker.from, width), to = middleOf(walker.tile, width);
    map.MoveToFocus(from + (to - from) * static_cast<float>(walker.progress(hospital.now)));
    return true;
}
