/*
 * Leads the player to a room that can be built or upgraded, or to whatever has to come first.
 * leadToRoom and leadToUpgrade try one obstacle after another and stop at the first that applies,
 * so the order of their checks is what the player experiences. Both share leadToBusyBuilder, which
 * moves the map to a room and says above it when the work is done.
 */
#include "ui/rooms/room_ways.h"

#include "app/advisor/on_the_way.h"
#include "app/config/dialog_id.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "ui/rooms/build_menu.h"

namespace {

void sayWhenDone(const Room& room) {
    lookAt(room);
    sayAbove(doneIn(room));
}

}  // namespace

void sayAbove(std::string_view words) {
    constexpr float below_numbers = 108;
    auto& tips = ToastTips::getInstance();
    tips.addItem(words, engine::Point{engine::stage().size().width / 2, tips.ceiling() - below_numbers});
}

void lookAt(const Room& room) {
    MapMgr& map = MapMgr::getInstance();
    const auto [start, size] = room.footprint();
    // Half the size is added to the first tile: a footprint from (10, 20) with size (4, 6) is
    // focused at (12, 23).
    map.moveToFocusOnSpeed(middleOf(start + Tile{size.x / 2, size.y / 2}, map.getMap()->size().width));
}

std::string doneIn(const Room& room) {
    constexpr int done_in = 699619;
    return fillText(done_in, formatTime(room.getSecondsLeft()));
}

bool leadToBusyBuilder() {
    const Room* const room = Builders::getInstance().nextDone();
    if (room) sayWhenDone(*room);
    // The pointer turns into the answer: true when there was a room to show, and callers then
    // stop.
    return room;
}

void leadToRoom(int type, bool is_chosen) {
    constexpr int is_stored = 697931;
    for (const auto& [id, room] : RoomMgr::getInstance().underConstruction()) {
        if (room->getRoomType() == type) return sayWhenDone(*room);
    }
    if (whatIsOnTheWay().stored.contains(type)) {
        toast(fillText(is_stored, getlang(RoomTypeRow::get(type)->name)));
        return openWindow(DialogId::warehouse);
    }
    // Asked before the place, since making way for a room is of no use while nobody can build it.
    if (leadToBusyBuilder()) return;
    if (!isPlaceLeftFor(type)) return RoomMgr::getInstance().offerPlaceFor(type);
    is_chosen ? buildRoom(type) : openBuildMenu(type);
}

std::string_view wayToRoom(int type) {
    constexpr int build_it = 503026, show_me = 612110;
    const OnTheWay on_the_way = whatIsOnTheWay();
    // A room of this type on its way or in store, or no place left for one, changes the label.
    const bool can_begin =
        !on_the_way.rooms.contains(type) && !on_the_way.stored.contains(type) && isPlaceLeftFor(type);
    return getlang(can_begin ? build_it : show_me);
}

void leadToUpgrade(int type) {
    if (leadToBusyBuilder()) return;
    const auto found = bestUpgrade(type);
    // Without an upgrade worth naming, or if its room isn't found, neither the map nor a window
    // moves.
    const Room* const best = found ? RoomMgr::getInstance().find(found->room_id) : nullptr;
    if (!best) return;
    lookAt(*best);
    openWindow(DialogId::room_upgrade, RoomDialogTarget{best->getRoomId(), best->view().look()});
}
