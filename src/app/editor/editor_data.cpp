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
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"

namespace {

// There lies the layout that nobody has saved yet: where everything that was touched stands, and what is in
// the tray. A lost connection, a sleeping device or a closed game ends the game session, but not the player's
// work.
std::string keyOnDevice() {
    return app().player_id + "_layout";
}

void forgetOnDevice() {
    if (!engine::store().has(keyOnDevice())) return;
    engine::store().remove(keyOnDevice());
    engine::store().flush();
}

Value described(Tile start, Side door = Side::none) {
    return {{"x", start.x}, {"y", start.y}, {"door", static_cast<int>(door)}};
}
Tile tileIn(const Value& place) {
    return {place["x"].whole(), place["y"].whole()};
}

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
    // Nobody says when a program is killed.
    listening_.push_back(engine::scheduler().every(5, [this] { keepOnDevice(); }));
    listening_.push_back(engine::engine().toBackground.listen([this] { keepOnDevice(); }));
}

EditorData::~EditorData() {
    app().starts_over ? forgetOnDevice() : keepOnDevice();
}

void EditorData::keepOnDevice() const {
    if (!app().isModify || (room_sources_.empty() && device_sources_.empty())) return;
    Value rooms = Value::table(), devices = Value::table();
    std::vector<Value> packed_rooms, packed_devices;
    for (const auto& [id, place] : room_sources_) {
        const Room* const room = RoomMgr::getInstance().find(id);
        if (room && room->getRoomStatus() == RoomStatus::active) {
            rooms.set(id, described(room->getRoomTile(), room->getRoomDoor()));
        } else {
            packed_rooms.emplace_back(id);
        }
    }
    for (const auto& [id, place] : device_sources_) {
        const Device* const device = DeviceMgr::getInstance().find(id);
        if (device && device->getDeviceStatus() == DeviceStatus::placed) {
            devices.set(id, described(device->getDevicePos()));
        } else if (place.type != statue_device) {
            // The tray takes no statue: out of the hand it goes back where it was.
            packed_devices.emplace_back(id);
        }
    }
    const Value layout = {{"rooms", std::move(rooms)},
                          {"devices", std::move(devices)},
                          {"packed_rooms", Value::list(std::move(packed_rooms))},
                          {"packed_devices", Value::list(std::move(packed_devices))}};
    engine::store().setText(keyOnDevice(), serialize(layout));
    engine::store().flushBeside();
}

bool EditorData::isUnsaved() {
    const Value layout = unserialize(engine::store().text(keyOnDevice()));
    const auto isHere = [](const std::string& id) {
        return RoomMgr::getInstance().find(id) || DeviceMgr::getInstance().find(id);
    };
    for (const char* const standing : {"rooms", "devices"})
        for (const auto& [id, place] : layout[standing])
            if (isHere(id.text())) return true;
    for (const char* const in_tray : {"packed_rooms", "packed_devices"})
        for (const auto& [place, id] : layout[in_tray])
            if (isHere(id.text())) return true;
    // Another device has started over meanwhile.
    forgetOnDevice();
    return false;
}

void EditorData::goOn() {
    const Value layout = unserialize(engine::store().text(keyOnDevice()));
    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    for (const auto& [place, id] : layout["packed_devices"]) devices.pack(id.text());
    for (const auto& [place, id] : layout["packed_rooms"]) rooms.pack(id.text());
    for (const auto& [id, place] : layout["rooms"]) rooms.askForPacking(id.text());
    for (const auto& [id, place] : layout["devices"]) devices.askForPacking(id.text());
    // On another device, things may have changed or gone, or others may stand in their place.
    interfaces::PackedRooms standing_rooms;
    for (const auto& [id, place] : layout["rooms"]) {
        const auto source = room_sources_.find(id.text());
        if (source == room_sources_.end()) continue;
        auto& room = standing_rooms[source->first] = source->second;
        room.start = tileIn(place);
        room.door = static_cast<Side>(place["door"].whole());
    }
    interfaces::PackedDevices standing_devices;
    for (const auto& [id, place] : layout["devices"]) {
        const auto source = device_sources_.find(id.text());
        if (source == device_sources_.end()) continue;
        (standing_devices[source->first] = source->second).start = tileIn(place);
    }
    stand(standing_rooms, standing_devices);
    for (const auto& [id, room] : standing_rooms) {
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
    forgetOnDevice();
}
