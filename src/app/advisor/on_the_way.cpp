#include "app/advisor/on_the_way.h"

#include "app/progress/system_tech_logic.h"
#include "app/rooms/constructs_mgr.h"
#include "data/progress.h"

OnTheWay whatIsOnTheWay() {
    OnTheWay found;
    for (const auto& [id, room] : ConstructsMgr::getInstance().underConstruction())
        found.rooms.insert(room->GetOfficeType());
    if (const auto* const running = system_tech_logic::getInstance().get_tech_prog())
        found.research.insert(running->room_type);
    for (const auto& [id, room] : ConstructsMgr::getInstance().getStoragedBuildings())
        found.stored.insert(room.tp);
    return found;
}

std::set<int> whatOpensSoon() {
    constexpr int soon = 180;
    std::set<int> found;
    for (const auto& [id, room] : ConstructsMgr::getInstance().underConstruction()) {
        if (room->GetCDTime() <= soon) found.insert(room->GetOfficeType());
    }
    const auto& research = system_tech_logic::getInstance();
    const auto* const running = research.get_tech_prog();
    if (running && research.get_tech_cd_time() <= soon) found.insert(running->room_type);
    return found;
}
