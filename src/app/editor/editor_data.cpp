#include "app/editor/editor_data.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/placing/warehouse.h"
#include "app/rooms/room_mgr.h"
#include "data/device_types.h"
#include "data/map/tiles.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"

namespace {

// A layout that nobody has saved yet: where everything that was touched stands, and what is in the tray. A
// lost connection or a sleeping device ends the game session, but not the player's work.
struct UnsavedLayout {
    static constexpr Reset reset = Reset::game;

    interfaces::PackedRooms rooms;
    interfaces::PackedDevices devices;
    std::vector<std::string> packed_rooms, packed_devices;
};

void stand(const interfaces::PackedRooms& rooms, const interfaces::PackedDevices& devices) {
    auto& all_rooms = RoomMgr::getInstance();
    auto& all_devices = DeviceMgr::getInstance();
    all_rooms.clearPreplaced(rooms);
    all_devices.clearPreplaced(devices);
    all_rooms.rebuild(rooms);
    all_devices.rebuild(devices);
}

void showTray(interfaces::ItemType kind) {
    if (auto* editor = Services::get<interfaces::Editor>()) editor->update(kind);
}

}  // namespace

// --- The tray

EditorData::EditorData() {
    const auto listen = [this](auto& owner, auto& sources) {
        listening_.push_back(owner.rearranging.listen(
            [&sources](const auto& thing) { sources.try_emplace(thing.id, thing); }));
        listening_.push_back(owner.layoutAnswered.listen([this](bool agreed) { answered(agreed); }));
    };
    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    listen(rooms, room_sources_);
    listen(devices, device_sources_);
    listening_.push_back(rooms.packed.listen(
        [this](const interfaces::PackedRoom& room) { add(ItemType::room, room.type, room.id, room.level); }));
    listening_.push_back(devices.packed.listen(
        [this](const interfaces::PackedDevice& device) { add(ItemType::device, device.type, device.id); }));
    listening_.push_back(devices.putDown.listen([this](int type, Tile placed) { offerNext(type, placed); }));
}

EditorData::~EditorData() {
    if (!app().isModify) return;
    auto& unsaved = app().record<UnsavedLayout>() = {};
    for (auto [id, place] : room_sources_) {
        const Room* const room = RoomMgr::getInstance().find(id);
        if (!room || room->getRoomStatus() != RoomStatus::active) {
            unsaved.packed_rooms.push_back(id);
            continue;
        }
        place.start = room->getRoomTile();
        place.door = room->getRoomDoor();
        unsaved.rooms.emplace(id, place);
    }
    for (auto [id, place] : device_sources_) {
        const Device* const device = DeviceMgr::getInstance().find(id);
        if (!device || device->getDeviceStatus() != DeviceStatus::placed) {
            unsaved.packed_devices.push_back(id);
            continue;
        }
        place.start = device->getDevicePos();
        unsaved.devices.emplace(id, place);
    }
}

bool EditorData::isUnsaved() {
    const auto& [rooms, devices, packed_rooms, packed_devices] = app().record<UnsavedLayout>();
    return !rooms.empty() || !devices.empty() || !packed_rooms.empty() || !packed_devices.empty();
}

void EditorData::goOn() {
    auto unsaved = std::exchange(app().record<UnsavedLayout>(), {});
    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    for (const std::string& id : unsaved.packed_devices) devices.pack(id);
    for (const std::string& id : unsaved.packed_rooms) rooms.pack(id);
    for (const auto& [id, room] : unsaved.rooms) rooms.askForPacking(id);
    for (const auto& [id, device] : unsaved.devices) devices.askForPacking(id);
    // On another device, things may have changed or gone, or others may stand in their place.
    std::erase_if(unsaved.rooms, [this](const auto& one) { return !room_sources_.contains(one.first); });
    std::erase_if(unsaved.devices, [this](const auto& one) { return !device_sources_.contains(one.first); });
    for (auto& [id, room] : unsaved.rooms) {
        const auto wished = std::exchange(room, room_sources_.at(id));
        room.start = wished.start;
        room.door = wished.door;
    }
    for (auto& [id, device] : unsaved.devices)
        device.start = std::exchange(device, device_sources_.at(id)).start;
    stand(unsaved.rooms, unsaved.devices);
    for (const auto& [id, room] : unsaved.rooms) {
        if (!rooms.find(id)) add(ItemType::room, room.type, id, room.level);
    }
}

void EditorData::add(ItemType kind, int type, const std::string& id, int level) {
    tray(kind)[type][level].push_back(id);
    showTray(kind);
}

// Empty when there is none.
std::string EditorData::takeOut(ItemType kind, int type, std::optional<int> level) {
    Tray& all = tray(kind);
    const auto same = all.find(type);
    if (same == all.end()) return "";
    const auto there = level ? same->second.find(*level) : std::prev(same->second.end());
    if (there == same->second.end()) return "";
    const std::string id = there->second.back();
    there->second.pop_back();
    if (there->second.empty()) same->second.erase(there);
    if (same->second.empty()) all.erase(same);
    showTray(kind);
    return id;
}

void EditorData::putBack() {
    const auto before = std::exchange(out_, std::nullopt);
    if (!before) return;
    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    if (before->kind == ItemType::room) {
        const Room* const room = rooms.find(before->id);
        if (room && room->getRoomStatus() == RoomStatus::moving) rooms.pack(before->id);
    } else {
        const Device* const device = devices.find(before->id);
        if (device && device->getDeviceStatus() == DeviceStatus::moving) devices.pack(before->id);
    }
}

std::string EditorData::remove(ItemType kind, int type, std::optional<int> level) {
    putBack();
    const std::string id = takeOut(kind, type, level);
    if (id.empty()) return id;
    out_ = {kind, id};
    if (kind == ItemType::room) {
        RoomMgr::getInstance().preplace(room_sources_.at(id));
    } else {
        DeviceMgr::getInstance().preplace(device_sources_.at(id));
    }
    return id;
}

// Whoever has put down a device is offered the next of its type, right there.
void EditorData::offerNext(int device_type, Tile placed) {
    if (!devices_.contains(device_type)) return row_.reset();
    const auto next = nextInRow(Tiles::getInstance(), device_type, placed, row_);
    row_ = next ? std::optional(placed) : std::nullopt;
    if (!next) return;
    const std::string id = takeOut(ItemType::device, device_type, {});
    out_ = {ItemType::device, id};
    DeviceMgr::getInstance().preplace(device_sources_.at(id), *next);
}

bool EditorData::isInTray(ItemType kind, const std::string& id) const {
    for (const auto& [type, levels] : get(kind)) {
        for (const auto& [level, ids] : levels) {
            if (std::ranges::count(ids, id)) return true;
        }
    }
    return false;
}

// --- The end

EditorData::Obstacle EditorData::obstacle() const {
    if (!rooms_.empty() || RoomMgr::getInstance().isMoving() || DeviceMgr::getInstance().isPlacing())
        return Obstacle::unplaced;
    const auto& stored = Warehouse::getInstance();
    const auto new_types = std::ranges::count_if(
        devices_, [&](const auto& same) { return !stored.isDeviceTakenGrid(same.first); });
    return new_types > stored.getRemainingSpace() ? Obstacle::warehouse_full : Obstacle::none;
}

void EditorData::placeAll() {
    const int parts = static_cast<int>(room_sources_.size() + device_sources_.size());
    if (!parts) return saved(true);
    int part = 0;
    for (const auto& [id, room] : room_sources_) RoomMgr::getInstance().placed(id, {++part, parts});
    for (const auto& [id, device] : device_sources_) {
        const interfaces::LayoutPart place{++part, parts};
        isInTray(ItemType::device, id) ? DeviceMgr::getInstance().packAway(device, place)
                                       : DeviceMgr::getInstance().placed(id, place);
    }
}

void EditorData::answered(bool agreed) {
    if (agreed) {
        for (const auto& [type, levels] : devices_) {
            for (const std::string& id : levels.at(0)) DeviceMgr::getInstance().stored(id, type);
        }
    }
    saved(agreed);
}

void EditorData::rebuild() {
    stand(room_sources_, device_sources_);
}

void EditorData::clear() {
    rooms_.clear();
    devices_.clear();
    room_sources_.clear();
    device_sources_.clear();
    out_.reset();
    row_.reset();
}
