/*
 * Keeps the number of places and works out the free ones from what the joined owners report.
 * begin() listens for both answers before it asks for the capacity. Buying only sends a request:
 * capacity_ changes when the answer comes.
 */
#include "app/placing/warehouse.h"

#include <algorithm>

#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/prices.h"
#include "net/server_messages.h"

// Only the address is kept, so the registration has to end before the owner does.
engine::Registration Warehouse::join(Owner& owner) {
    owners_.push_back(&owner);
    return engine::Registration([this, &owner] { std::erase(owners_, &owner); });
}

void Warehouse::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_storage_resp", &Warehouse::onStorage}, {"add_storage_resp", &Warehouse::onAddStorage}});
    ServerLink::getInstance().send("get_storage");
}

int Warehouse::getRemainingSpace() const {
    int taken = 0;
    for (const Owner* const owner : owners_) taken += owner->placesTaken();
    // With 2 places and 3 taken this gives 0, not -1.
    return std::max(0, capacity_ - taken);
}

bool Warehouse::isDeviceTakenGrid(int device_type) const {
    return std::ranges::any_of(
        owners_, [device_type](const Owner* owner) { return owner->isDeviceStored(device_type); });
}

void Warehouse::buyPlace() {
    if (hasGems(warehouseSlotPrice(capacity_))) sendOnce("add_storage");
}

void Warehouse::onStorage(const Value& answer) {
    // Whatever a server says: nobody can pay for more.
    constexpr int most = 1000;
    if (answer["n"].exists()) capacity_ = std::clamp(answer["n"].whole(), 0, most);
}

void Warehouse::onAddStorage(const Value& answer) {
    if (!answer["ret"].exists()) return toast("Increase storage FAILED.");
    // The capacity is set before `grown` is raised, so listeners read the new one.
    onStorage(answer);
    grown();
}
