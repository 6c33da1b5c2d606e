/*
 * Gives the three kinds of room their answers to a tap and to being put down, and picks the kind
 * in makeRoom(). A tap clicks and bounces first; what the room itself answers runs in the callback
 * that bounce() gets. In the player's own rooms chooseDoor() ends the placing by handing a side to
 * onSelectDoor(), or by offering several. makeRoom() checks size, type row, view and map before it
 * constructs a room, so callers have to be ready for null.
 */
#include "app/rooms/room_kinds.h"

#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/game_config.h"
#include "app/controls/progress_timer.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/rooms/room_mgr.h"
#include "app/sound/sound_manager.h"
#include "app/staff/lessons.h"
#include "app/views/toast_tips.h"
#include "data/map/doorways.h"
#include "data/map/tiles.h"
#include "framework/log.h"
#include "net/interfaces.h"
#include "net/interfaces/tutorial.h"

namespace {

constexpr int no_door = 600158, out_of_service = 606230;
constexpr float own_bounce = 1.08f;

// What the tutorial waits for, when a place is confirmed.
int triggerOf(int room_type) {
    return room_type == 100 ? 1012 : room_type == 200 ? 1018 : 0;
}

void clickSound() {
    SoundManager::getInstance().playSound(SoundId::room_tapped);
}

std::optional<Tile> sizeOf(int room_type) {
    // The rescue machine has a fixed size and needs no template; other types without a template
    // have no size, which makes makeRoom() refuse them.
    if (room_type == rescuer_room) return Tile{4, 4};
    const RoomTemplate* const inside = GameConfig::getInstance().getRoomTemplate(room_type);
    return inside ? std::optional(inside->OfficeSize) : std::nullopt;
}

}  // namespace

// --- The player's own

void OwnRoom::tapped() {
    clickSound();
    bool is_for_somebody = false;
    if (!app().isModify) RoomMgr::getInstance().roomTapped(getRoomId(), is_for_somebody);
    // The flag goes along by value, since the callback may outlive this call.
    bounce(own_bounce, [this, is_for_somebody] {
        if (!is_for_somebody) answerTap();
    });
}

void OwnRoom::answerTap() {
    if (getRoomType() == study_room) {
        // Until the staff is there, nobody knows who learns in it.
        if ((!app().isModify && !OnShow::getInstance().hospital()) || isLessonOn(getRoomId())) return;
    } else if (getAdditionalStatus()) {
        return toast(out_of_service);
    }
    openPanel();
}

void OwnRoom::chooseDoor() {
    const auto sides = doorSides();
    // With no side for a door the room stays in the hand: putDown() comes after this test.
    if (sides.empty()) return toast(no_door);
    putDown();
    if (sides.size() == 1) {
        onSelectDoor(sides.front());
    } else {
        offerDoors(sides);
    }
    auto* const guide = Services::get<interfaces::Tutorial>();
    if (const int trigger = triggerOf(getRoomType()); guide && trigger) guide->reachStepOf(trigger);
}

// --- The rescue machine

void Mortuary::tapped() {
    clickSound();
    bounce(own_bounce, [this] {
        if (getAdditionalStatus()) return ProgressTimer::showInfo(getRoomId());
        app().isMyCity ? openPanel() : openWindowAbout(DialogId::room_info);
    });
}

void Mortuary::chooseDoor() {
    putDown();
    onSelectDoor(Side::none);
}

// --- Somebody else's

void VisitedRoom::begin(const RoomRecord& record) {
    RoomRecord here = record;
    if (isReception(record.t)) {
        // A desk shown to a visitor may turn to a free side; if there is none, the recorded side
        // stays.
        const Side free = visitedReceptionSide(Tiles::getInstance(), {record.start, footprint().size});
        if (free != Side::none) here.d = free;
    }
    Room::begin(here);
}

void VisitedRoom::tapped() {
    clickSound();
    bounce(own_bounce, [this] { openWindowAbout(DialogId::room_info); });
}

std::unique_ptr<Room> makeRoom(const RoomLook& look) {
    const auto size = sizeOf(look.type);
    auto view = size && RoomTypeRow::get(look.type) ? makeRoomView(look) : nullptr;
    if (!view || !MapMgr::getInstance().getMap()) {
        logError("no room can be of type " + std::to_string(look.type));
        return nullptr;
    }
    // Tested before visited, as the machine is a Mortuary in others' hospitals too.
    if (look.type == rescuer_room) return std::make_unique<Mortuary>(std::move(view), *size);
    if (look.visited) return std::make_unique<VisitedRoom>(std::move(view), *size);
    return std::make_unique<OwnRoom>(std::move(view), *size);
}
