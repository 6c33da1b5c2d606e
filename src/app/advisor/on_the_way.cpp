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
    return found;
}
