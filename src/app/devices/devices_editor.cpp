// The devices' part in the layout editor, which is told to the server when the player is content with
// everything.
#include <utility>

#include "app/devices/device_mgr.h"
#include "app/editor/editor_data.h"
#include "app/server_link.h"
#include "data/map/tiles.h"

using interfaces::ItemType;

// --- Into the tray

void DeviceMgr::askForPacking(const std::string& id) const {
    const Device* const device = find(id);
    if (!device) return;
    EditorData::getInstance().packSource(interfaces::PackedDevice{.id = id,
                                                                  .type = device->getDeviceType(),
                                                                  .start = device->getDevicePos(),
                                                                  .worn_since = device->getTime()});
}

void DeviceMgr::pack(const std::string& id) {
    askForPacking(id);
    auto device = placed_.extract(id);
    if (!device) return;
    const int type = device.mapped()->getDeviceType();
    leave(std::move(device.mapped()));
    EditorData::getInstance().add(ItemType::device, type, id);
}

void DeviceMgr::pack() {
    std::vector<std::string> ids;
    for (const auto& [id, device] : placed_) {
        if (device->getDeviceType() != statue_device) ids.push_back(id);
    }
    for (const std::string& id : ids) pack(id);
}

// --- And out of it

void DeviceMgr::preplace(const interfaces::PackedDevice& packed, std::optional<Tile> start) {
    auto device = Device::make(packed.type);
    if (!device) return;
    device->setTime(packed.worn_since);
    device->wearAt(now());
    device->takeOut(packed.id, start);
    placed_[packed.id] = std::move(device);
}

void DeviceMgr::offerPacked(int type, Tile placed) {
    auto& editor = EditorData::getInstance();
    if (!editor.get(ItemType::device).contains(type)) return row_.reset();
    const auto next = nextInRow(Tiles::getInstance(), type, placed, row_);
    row_ = next ? std::optional(placed) : std::nullopt;
    if (next) editor.recommend(type, *next);
}

// --- The end

void DeviceMgr::placed(const std::string& id, interfaces::LayoutPart part) const {
    if (const Device* const device = find(id)) device->updateInfo(part);
}

void DeviceMgr::packAway(const interfaces::PackedDevice& device, interfaces::LayoutPart part) const {
    ServerLink::getInstance().send("device_update", {{"id", device.id},
                                                     {"tp", std::to_string(device.type)},
                                                     {"il", "1"},
                                                     {"part", part.part},
                                                     {"parts", part.parts}});
}

void DeviceMgr::clearPreplaced(const interfaces::PackedDevices& devices) {
    for (const auto& [id, packed] : devices) {
        if (Device* const device = find(id)) device->leaveGround();
    }
}

void DeviceMgr::rebuild(const interfaces::PackedDevices& devices) {
    for (const auto& [id, packed] : devices) {
        Device* const device = find(id);
        device ? device->initInfo(id, packed.start)
               : place(id, {.tp = packed.type, .start = packed.start, .time = packed.worn_since});
    }
    wear();
}
