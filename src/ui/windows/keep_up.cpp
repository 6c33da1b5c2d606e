#include "ui/windows/keep_up.h"

#include <string>
#include <utility>

#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/records/visited_player.h"
#include "app/staff/staff_roster.h"
#include "app/unions/union_mgr.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"

void keepUp(engine::Node& window, std::function<void()> show) {
    // Once everybody has heard of it.
    const auto later = [&window, show = std::move(show)](const auto&...) {
        engine::stage().onceUntouched(window, show);
    };
    auto& staff = StaffRoster::getInstance();
    window.own(HospitalInfo::getInstance().level_told.listen(later));
    window.own(staff.hired.listen(later));
    window.own(staff.changed.listen([&staff, later](const std::string& id) {
        if (!staff.find(id)) later();
    }));
    window.own(HospitalTime::getInstance().day_began.listen(later));
    window.own(BonusDays::getInstance().changed.listen(later));
    // The level of their union makes all of the staff better. Other news of it come all the time.
    window.own(UnionMgr::getInstance().changed.listen([later, known = unionLevelOnShow()]() mutable {
        const int level = unionLevelOnShow();
        if (std::exchange(known, level) != level) later();
    }));
}
