// The rooms' part in the layout editor: there a room is on the map, in the editor's tray, or on its way from
// there to a new place. The server hears of it only when the player is content with everything.
#include <algorithm>
#include <utility>

#include "app/net_sock.h"
#include "app/rooms/constructs_mgr.h"
#include "app/rooms/room_kinds.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"
#include "net/interfaces/editor_data.h"

using interfaces::ItemType;
using interfaces::Readiness;

namespace {

bool isActive(const std::pair<const std::string, std::unique_ptr<Room>>& entry) {
    return entry.second->GetConstructionStatus() == RoomStatus::active;
}

bool waitsForDoor(const std::pair<const std::string, std::unique_ptr<Room>>& entry) {
    return entry.second->GetConstructionStatus() == RoomStatus::choosingDoorAgain;
}

}  // namespace

Readiness ConstructsMgr::isready() {
    if (isPlacing()) return Readiness::unsettled;
    return building_.empty() && std::ranges::all_of(placed_, isActive) ? Readiness::ready : Readiness::busy;
}

bool ConstructsMgr::ismoving() {
    return !std::ranges::all_of(placed_, isActive) || !std::ranges::all_of(preplaced_, isActive);
}

bool ConstructsMgr::isWaitingDoor() {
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

bool ConstructsMgr::packinfo(const std::string& room_id) {
    auto* const tray = EventDelegate::get<interfaces::EditorData>();
    const auto found = placed_.find(room_id);
    if (!tray || found == placed_.end() || tray->ispacked(ItemType::room, room_id)) return true;
    const Room& room = *found->second;
    return tray->packSource(interfaces::PackedRoom{.id = room_id,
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
    if (auto* tray = EventDelegate::get<interfaces::EditorData>())
        tray->add(ItemType::room, room->GetOfficeType(), room_id, room->GetRoomLevel());
    lose(room_id);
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

void ConstructsMgr::placed(const std::string& room_id) {
    if (auto staged = preplaced_.extract(room_id)) join(std::move(staged.mapped()));
    const auto found = placed_.find(room_id);
    if (found == placed_.end()) return;
    found->second->updateInfo();
}

void ConstructsMgr::clearPreplaced(const interfaces::PackedRooms& rooms) {
    for (const auto& [id, room] : rooms) lose(id);
}

void ConstructsMgr::rebuild(const interfaces::PackedRooms& rooms) {
    for (const auto& [id, room] : rooms)
        create(id,
               {.t = room.type, .start = room.start, .d = room.door, .l = room.level, .w = room.wallpaper});
}

void ConstructsMgr::towarehouse(const interfaces::PackedRoom& room) {
    net_sock::getInstance().send("build_update", {{"id", room.id}, {"il", "1"}});
}
