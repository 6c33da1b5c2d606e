#include "ui/rooms/room_ways.h"

#include "app/advisor/on_the_way.h"
#include "app/config/dialog_id.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/rooms.h"

void lookAt(const Room& room) {
    MapMgr& map = MapMgr::getInstance();
    const auto [start, size] = room.footprint();
    map.moveToFocusOnSpeed(middleOf(start + Tile{size.x / 2, size.y / 2}, map.getMap()->size().width));
}

void leadToRoom(int type) {
    constexpr int builders_at_work = 630512, is_stored = 697931;
    for (const auto& [id, room] : RoomMgr::getInstance().underConstruction()) {
        if (room->getRoomType() != type) continue;
        lookAt(*room);
        return toast(builders_at_work);
    }
    if (whatIsOnTheWay().stored.contains(type)) {
        toast(fillText(is_stored, getlang(RoomTypeRow::get(type)->name)));
        return openWindow(DialogId::warehouse);
    }
    openBuildMenu(type);
}

void leadToUpgrade(int type) {
    const auto found = bestUpgrade({}, type);
    const Room* const best = found ? RoomMgr::getInstance().find(found->room_id) : nullptr;
    if (!best) return;
    lookAt(*best);
    openWindow(DialogId::room_upgrade, RoomDialogTarget{best->getRoomId(), best->view().look()});
}
