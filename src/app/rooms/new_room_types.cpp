/*
 * Keeps the set of room types that the latest rise in level has opened and that have no room yet.
 * A new level refills the set, and a change among the rooms only takes types out of it.
 */
#include "app/rooms/new_room_types.h"

#include <algorithm>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/rooms/room_mgr.h"
#include "data/prices.h"
#include "data/rooms.h"

NewRoomTypes::NewRoomTypes() {
    listening_.push_back(HospitalInfo::getInstance().listen(
        HospitalKey::level,
        [this](std::int64_t level, int) { levelupNoticedByHospital(static_cast<int>(level)); }));
    listening_.push_back(RoomMgr::getInstance().roomsChanged.listen([this] { forgetBuilt(); }));
    levelupNoticedByHospital(HospitalInfo::getInstance().getLevel());
}

void NewRoomTypes::levelupNoticedByHospital(int level) {
    if (level == level_) return;
    // Several levels may be reached at once.
    const int before = level_ ? level_ : level - 1;
    // From level 4 to 6, before is 4 and types unlocked at 5 and 6 count. On the first call with
    // 6, before is 5, so only those of level 6 do.
    level_ = level;
    types_.clear();
    for (const auto& room : RoomTypeRow::all()) {
        if (room.unlock_lv > before && room.unlock_lv <= level && roomPrice(room.id, 0))
            types_.insert(room.id);
    }
    forgetBuilt();
}

void NewRoomTypes::forgetBuilt() {
    // The rooms on show are somebody else's.
    if (!app().isMyCity) return;
    std::erase_if(types_, [](int type) { return RoomMgr::getInstance().getRoomCountByType(type) > 0; });
    changed();
}

int NewRoomTypes::count(BuildTab tab) const {
    return static_cast<int>(std::ranges::count_if(
        types_, [tab](int type) { return RoomTypeRow::get(type)->tp == static_cast<int>(tab); }));
}
