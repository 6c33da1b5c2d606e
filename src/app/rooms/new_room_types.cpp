#include "app/rooms/new_room_types.h"

#include <algorithm>

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "app/rooms/constructs_mgr.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "net/events.h"
#include "net/message_handler.h"

NewRoomTypes::NewRoomTypes() {
    listening_.push_back(HospitalInfo::getInstance().GetCallbackToNoticeOtherModule(
        HospitalKey::level,
        [this](std::int64_t level, int) { LevelupNoticedByHospital(static_cast<int>(level)); }));
    listening_.push_back(ConstructsMgr::getInstance().roomsChanged.listen([this] { forgetBuilt(); }));
    LevelupNoticedByHospital(HospitalInfo::getInstance().GetLevel());
}

void NewRoomTypes::LevelupNoticedByHospital(int level) {
    if (level == level_) return;
    level_ = level;
    types_.clear();
    for (const auto& room : vexa_table_build::get_all_data()) {
        if (room.unlock_lv == level && roomPrice(room.id, 0)) types_.insert(room.id);
    }
    forgetBuilt();
}

void NewRoomTypes::forgetBuilt() {
    // The rooms on show are somebody else's.
    if (!app().isMyCity) return;
    std::erase_if(types_, [](int type) { return ConstructsMgr::getInstance().getRoomCountByType(type) > 0; });
    MessageHandler::getInstance().sendMsg(g_c2c_update_unlocked_num{static_cast<int>(types_.size())});
    changed();
}

int NewRoomTypes::count(BuildTab tab) const {
    return static_cast<int>(std::ranges::count_if(
        types_, [tab](int type) { return vexa_table_build::get_data(type)->tp == static_cast<int>(tab); }));
}
