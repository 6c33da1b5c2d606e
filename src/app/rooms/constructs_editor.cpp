// The rooms' part in the layout editor: there a room is on the map, in the editor's tray, or on its way from
// there to a new place. The server hears of it only when the player is content with everything.
#include <algorithm>
#include <utility>

#include "app/editor/editor_data.h"
#include "app/rooms/constructs_mgr.h"
#include "app/rooms/room_kinds.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"

using interfaces::ItemType;

namespace {

bool isActive(const std::pair<const std::string, std::unique_ptr<Room>>& entry) {
    return entry.second->GetConstructionStatus() == RoomStatus::active;
}

bool waitsForDoor(const std::pair<const std::string, std::unique_ptr<Room>>& entry) {
    return entry.second->GetConstructionStatus() == RoomStatus::choosingDoorAgain;
}

}  // namespace

ConstructsMgr::Readiness ConstructsMgr::isready() const {
    if (isPlacing()) return Readiness::unsettled;
    return building_.empty() && std::ranges::all_of(placed_, isActive) ? Readiness::ready : Readiness::busy;
}

bool ConstructsMgr::ismoving() const {
    return !std::ranges::all_of(placed_, isActive) || !std::ranges::all_of(preplaced_, isActive);
}

bool ConstructsMgr::isWaitingDoor() const {
    return std::ranges::any_of(placed_, waitsForDoor) || std::ranges::any_of(preplaced_, waitsForDoor);
}

// While the editor is open, every room tells its level, and none misses its staff.
void ConstructsMgr::visibleLevelInfo(bool visible) {
    for (const auto& [id, room] : placed_) {
        room->setLevelInfoVisible(visible);
        room->showStaffSign();
    }
}

// --- Into the tray

void ConstructsMgr::packinfo(const std::string& room_id) const {
    const auto found = placed_.find(room_id);
    if (found == placed_.end()) return;
    const Room& room = *found->second;
    EditorData::getInstance().packSource(interfaces::PackedRoom{.id = room_id,
                                                                .type = room.GetOfficeType(),
                                                                .start = room.GetOfficeTilePos(),
                                                                .door = room.GetOfficeDoor(),
                                                                .wallpaper = room.GetWallType(),
                                                                .level = room.GetRoomLevel()});
}

void ConstructsMgr::pack(const std::string& room_id) {
    const Room* const room = find(room_id);
    if (!room) return;
    packinfo(room_id);
    const int type = room->GetOfficeType(), level = room->GetRoomLevel();
    lose(room_id);
    EditorData::getInstance().add(ItemType::room, type, room_id, level);
}

// One a frame, so that a full hospital doesn't stall.
void ConstructsMgr::pack() {
    if (packing_) return;
    packing_ = engine::scheduler().everyFrame([this](double) {
        if (!placed_.empty()) return pack(std::string(placed_.begin()->first));
        if (!preplaced_.empty()) return pack(std::string(preplaced_.begin()->first));
        packing_.end();
        if (auto* editor = EventDelegate::get<interfaces::Editor>()) editor->enabledbtn();
    });
}

// --- And out of it

void ConstructsMgr::preplace(const interfaces::PackedRoom& packed) {
    auto room = makeRoom({.type = packed.type, .level = packed.level, .wallpaper = packed.wallpaper});
    if (!room) return;
    room->SetRoomID(packed.id);
    room->CreateNewOffice(false);
    room->setLevelInfoVisible(true);
    preplaced_[packed.id] = std::move(room);
}

void ConstructsMgr::placed(const std::string& room_id, interfaces::LayoutPart part) {
    if (auto staged = preplaced_.extract(room_id)) join(std::move(staged.mapped()));
    if (const Room* const room = find(room_id)) room->updateInfo(part);
}

void ConstructsMgr::clearPreplaced(const interfaces::PackedRooms& rooms) {
    for (const auto& [id, room] : rooms) lose(id);
}

void ConstructsMgr::rebuild(const interfaces::PackedRooms& rooms) {
    for (const auto& [id, room] : rooms)
        create(id,
               {.t = room.type, .start = room.start, .d = room.door, .l = room.level, .w = room.wallpaper});
}
