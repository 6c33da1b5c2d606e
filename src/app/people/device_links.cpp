/*
 * Keeps the devices on the map and those in the simulation in step, as pairs under the text that
 * DeviceMgr knows them by. link runs after a reported change: it drops pairs that no longer hold,
 * adds new ones and passes on wear. follow then visits each pair in every frame, takes from the
 * stock what patients have used, and hands the stock's level back. Devices that hold no energy go
 * to keepSeat, which tells the map when a seat is taken or left.
 */
#include "app/people/device_links.h"

#include <utility>

#include "app/devices/balance_car.h"
#include "app/devices/device_mgr.h"
#include "app/devices/device_stock.h"

DeviceLinks::DeviceLinks()
    : listening_(DeviceMgr::getInstance().changed.listen([this] { changed_ = true; })) {}

void DeviceLinks::follow(hospital::Hospital& hospital) {
    // The flag is cleared before linking, so a change reported meanwhile is dealt with in the next
    // frame.
    if (std::exchange(changed_, false)) link(hospital);
    // One sees how much patients have taken, and the device fills up by itself.
    for (auto& [text, linked] : devices_) {
        if (!linked.energy) {
            keepSeat(hospital, text, linked);
            continue;
        }
        const Device* const device = DeviceMgr::getInstance().find(text);
        hospital::Device* const used = hospital.devices.find(linked.id);
        if (!device || !used) continue;
        if (BalanceCar* const car = device->view().balanceCar()) {
            car->follow(hospital, *used);
            continue;
        }
        // There is a stock here: link notes an energy just for devices with a stock or a balance
        // car, and the car has been dealt with above.
        DeviceStock& stock = *device->view().stock();
        // Removing comes before reading. If the stock showed 5 and the simulation is down to 3,
        // two items go, and then both sides take the stock's own number, with whatever it has
        // refilled.
        for (int left = *linked.energy; left > used->energy; --left) stock.removeItem();
        linked.energy = used->energy = stock.energy();
    }
}

// No tap pulls the chair from under a patient.
void DeviceLinks::keepSeat(const hospital::Hospital& hospital, const std::string& text, Linked& seat) {
    const hospital::Device* const used = hospital.devices.find(seat.id);
    if (!used || used->kind != DeviceKind::seat) return;
    const hospital::Person* const user = hospital.people.find(used->user);
    // A user who is still on the way, or has a new target, doesn't sit yet.
    const bool taken = user && user->target == seat.id && user->doing == hospital::Doing::at_device;
    if (std::exchange(seat.taken, taken) == taken) return;
    if (Device* const device = DeviceMgr::getInstance().find(text)) device->setPatientStatus(taken);
}

void DeviceLinks::link(hospital::Hospital& hospital) {
    const auto& manager = DeviceMgr::getInstance();
    const auto& standing = manager.getAllDevices();
    // Whatever is in the player's hand serves nobody, and one that comes down elsewhere is a new one.
    std::erase_if(devices_, [&](const auto& linked) {
        const auto found = standing.find(linked.first);
        if (found != standing.end() && found->second->stands() &&
            found->second->footprint() == linked.second.footprint)
            return false;
        // Once the pair is gone keepSeat no longer visits it, so the device would stay taken for
        // good.
        if (found != standing.end() && linked.second.taken) found->second->setPatientStatus(false);
        loseDevice(hospital, linked.second.id);
        return true;
    });
    for (const auto& [text, device] : standing) {
        const auto known = devices_.find(text);
        // Known devices get their wear on each change, even those that no longer stand; new ones
        // get it when they are placed below.
        if (hospital::Device* const used =
                known == devices_.end() ? nullptr : hospital.devices.find(known->second.id))
            used->broken = device->isWorn();
        if (!device->stands() || known != devices_.end()) continue;
        const TileRect footprint = device->footprint();
        const DeviceStock* const stock = device->view().stock();
        const BalanceCar* const car = device->view().balanceCar();
        const std::optional<int> energy = stock ? std::optional(stock->energy())
                                          : car ? std::optional(car->energy())
                                                : std::nullopt;
        // The simulation gets 0 for a device without energy, but the pair keeps the empty
        // optional, by which follow tells the two apart.
        const hospital::Id id = placeDevice(hospital, device->getDeviceType(), footprint, energy.value_or(0));
        hospital.devices.find(id)->broken = device->isWorn();
        devices_[text] = {id, footprint, energy};
    }
}
