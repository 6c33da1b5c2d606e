#include "app/placing/warehouse.h"

#include <algorithm>

#include "app/net_sock.h"
#include "app/views/paying.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/prices.h"
#include "net/protoagent.h"

engine::Registration warehouse::join(Owner& owner) {
    owners_.push_back(&owner);
    return engine::Registration([this, &owner] { std::erase(owners_, &owner); });
}

void warehouse::init_socket_listener() {
    listening_ =
        protoagent::getInstance().listen(*this, {{"get_storage_resp", &warehouse::get_storage_resp},
                                                 {"add_storage_resp", &warehouse::add_storage_resp}});
    net_sock::getInstance().send("get_storage");
}

int warehouse::getRemainingSpace() const {
    int taken = 0;
    for (const Owner* const owner : owners_) taken += owner->placesTaken();
    return std::max(0, capacity_ - taken);
}

bool warehouse::isDeviceTakenGrid(int device_type) const {
    return std::ranges::any_of(
        owners_, [device_type](const Owner* owner) { return owner->isDeviceStored(device_type); });
}

void warehouse::buyPlace() {
    if (hasGems(warehouseSlotPrice(capacity_))) sendOnce("add_storage");
}

void warehouse::get_storage_resp(const Value& answer) {
    if (answer["n"].exists()) capacity_ = answer["n"].whole();
}

void warehouse::add_storage_resp(const Value& answer) {
    if (!answer["ret"].exists()) return toast("Increase storage FAILED.");
    get_storage_resp(answer);
    grown();
}
