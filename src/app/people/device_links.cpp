#include "app/people/device_links.h"

#include "app/devices/device_mgr.h"

void DeviceLinks::follow(hospital::Hospital& hospital) {
    const auto& manager = DeviceMgr::getInstance();
    const auto& standing = manager.GetAllDevice();
    // Whatever is in the player's hand serves nobody, and one that comes down elsewhere is a new one.
    std::erase_if(devices_, [&](const auto& linked) {
        const auto found = standing.find(linked.first);
        const bool stands =
            found != standing.end() && found->second->GetDeviceStatus() == DeviceStatus::placed;
        if (stands && found->second->footprint() == linked.second.footprint) return false;
        loseDevice(hospital, linked.second.id);
        return true;
    });
    for (const auto& [text, device] : standing) {
        if (device->GetDeviceStatus() != DeviceStatus::placed || devices_.contains(text)) continue;
        const TileRect footprint = device->footprint();
        devices_[text] = {placeDevice(hospital, device->GetDeviceType(), footprint), footprint};
    }
}

std::string DeviceLinks::textOf(hospital::Id device) const {
    for (const auto& [text, linked] : devices_) {
        if (linked.id == device) return text;
    }
    return "";
}
