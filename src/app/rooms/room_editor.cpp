// The rooms' part in the layout editor: there a room is on the map, in the editor's tray, or on its way from
// there to a new place. The server hears of it only when the player is content with everything.
#include <algorithm>
#include <utility>

#include "app/rooms/room_kinds.h"
#include "app/rooms/room_mgr.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"

namespace {

bool isActive(const std::pair<const std::string, std::unique_ptr<Room>>& entry) {
    return entry.second->getRoomStatus() == RoomStatus::active;
}

interfaces::PackedRoom asItStands(const Room& room) {
    return {.id = room.getRoomId(),
            .type = room.getRoomType(),
            .start = room.getRoomTile(),
            .door = room.getRoomDoor(),
            .wallpaper = room.getWallType(),
            .level = room.getRoomLevel()};
}

bool waitsForDoor(const std::pair<const std::string, std::unique_ptr<Room>>& entry) {
    return entry.second->getRoomStatus() == RoomStatus::choosingDoorAgain;
}

}  // namespace

RoomMgr::Readiness RoomMgr::readiness() const {
    if (isPlacing()) return Readiness::unsettled;
    return building_.empty() && std::ranges::all_of(placed_, isActive) ? Readiness::ready : Readiness::busy;
}

bool RoomMgr::isMoving() const {
    return !std::ranges::all_of(placed_, isActive) || !std::ranges::all_of(preplaced_, isActive);
}

bool RoomMgr::isWaitingDoor() const {
    return std::ranges::any_of(placed_, waitsForDoor) || std::ranges::any_of(preplaced_, waitsForDoor);
}

// While the editor is open, every room tells its level, and none misses its staff.
void RoomMgr::visibleLevelInfo(bool visible) {
    for (const auto& [id, room] : placed_) {
        room->setLevelInfoVisible(visible);
        room->showStaffSign();
    }
}

// --- Into the tray

void RoomMgr::askForPacking(const std::string& room_id) const {
    const auto found = placed_.find(room_id);
    if (found != placed_.end()) rearranging(asItStands(*found->second));
}

void RoomMgr::pack(const std::string& room_id) {
    const Room* const room = find(room_id);
    if (!room) return;
    askForPacking(room_id);
    const interfaces::PackedRoom away = asItStands(*room);
    lose(room_id);
    packed(away);
}

// One a frame, so that a full hospital doesn't stall.
void RoomMgr::pack() {
    if (packing_) return;
    packing_ = engine::scheduler().everyFrame([this](double) {
        if (!placed_.empty()) return pack(std::string(placed_.begin()->first));
        if (!preplaced_.empty()) return pack(std::string(preplaced_.begin()->first));
        packing_.end();
        if (auto* editor = Services::get<interfaces::Editor>()) editor->enableButton();
    });
}

// --- And out of it

void RoomMgr::preplace(const interfaces::PackedRoom& packed) {
    auto room = makeRoom({.type = packed.type, .level = packed.level, .wallpaper = packed.wallpaper});
    if (!room) return;
    room->setRoomId(packed.id);
    room->createNewRoom(false);
    room->setLevelInfoVisible(true);
    preplaced_[packed.id] = std::move(room);
}

void RoomMgr::placed(const std::string& room_id, interfaces::LayoutPart part) {
    if (auto staged = preplaced_.extract(room_id)) join(std::move(staged.mapped()));
    if (const Room* const room = find(room_id)) room->updateInfo(part);
}

void RoomMgr::clearPreplaced(const interfaces::PackedRooms& rooms) {
    for (const auto& [id, room] : rooms) lose(id);
}

void RoomMgr::rebuild(const interfaces::PackedRooms& rooms) {
    for (const auto& [id, room] : rooms)
        create(id,
               {.t = room.type, .start = room.start, .d = room.door, .l = room.level, .w = room.wallpaper});
}
