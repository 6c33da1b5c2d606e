// The devices' part in the layout editor, which is told to the server when the player is content with
// everything.
#include <utility>

#include "app/devices/device_mgr.h"
#include "app/server_link.h"

namespace {

// The time goes along, so that a device that is packed and taken out again is as worn as its age
// demands.
interfaces::PackedDevice asItStands(const std::string& id, const Device& device) {
    return {.id = id,
            .type = device.getDeviceType(),
            .start = device.getDevicePos(),
            .worn_since = device.getTime()};
}

}  // namespace

// --- Into the tray

void DeviceMgr::askForPacking(const std::string& id) const {
    // Tells the listeners how the device stands now, without moving it. EditorData keeps the first
    // such word for an id.
    if (const Device* const device = find(id)) rearranging(asItStands(id, *device));
}

// The order matters: listeners must hear of the old place while the device can still be found, and
// `packed` follows once it has left.
void DeviceMgr::pack(const std::string& id) {
    askForPacking(id);
    auto device = placed_.extract(id);
    if (!device) return;
    // Copied before leave() takes the device over.
    const interfaces::PackedDevice away = asItStands(id, *device.mapped());
    leave(std::move(device.mapped()));
    packed(away);
}

void DeviceMgr::pack() {
    // The ids are gathered first because pack(id) takes entries out of placed_, which would upset
    // a loop over it. Statues stay where they are.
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
    // The time has to be set before wearAt, which judges the wear by it.
    device->setTime(packed.worn_since);
    device->wearAt(now());
    device->takeOut(packed.id, start);
    placed_[packed.id] = std::move(device);
}

// --- The end

void DeviceMgr::placed(const std::string& id, interfaces::LayoutPart part) const {
    if (const Device* const device = find(id)) device->updateInfo(part);
}

void DeviceMgr::packAway(const interfaces::PackedDevice& device, interfaces::LayoutPart part) const {
    // The part and the number of parts place this message within the whole layout, such as 2 of 5.
    ServerLink::getInstance().send("device_update", {{"id", device.id},
                                                     {"tp", std::to_string(device.type)},
                                                     {"il", "1"},
                                                     {"part", part.part},
                                                     {"parts", part.parts}});
}

// Everything leaves the ground before rebuild() asks what is free. Otherwise two devices that have
// changed places would block one another. They stay in placed_, where rebuild() finds them.
void DeviceMgr::clearPreplaced(const interfaces::PackedDevices& devices) {
    for (const auto& [id, packed] : devices) {
        if (Device* const device = find(id)) device->leaveGround();
    }
}

void DeviceMgr::rebuild(const interfaces::PackedDevices& devices) {
    for (const auto& [id, packed] : devices) {
        Device* const device = find(id);
        if (!device) {
            // A device that lies in the tray is no longer in placed_, so it is made anew from its
            // description.
            place(id, {.tp = packed.type, .start = packed.start, .time = packed.worn_since});
        } else if (isFree({packed.start, device->footprint().size})) {
            device->initInfo(id, packed.start);
        } else {
            // Something else has the place now, so the device goes to the tray instead of standing
            // on top of it.
            pack(id);
        }
    }
    wear();
}
