#include "app/rooms/builders.h"

#include <algorithm>

#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/views/send_once.h"
#include "data/prices.h"
#include "framework/log.h"
#include "net/server_messages.h"

namespace {

// Whatever a server says: nobody can pay for more.
constexpr std::int64_t most_builders = 1000;

}  // namespace

void Builders::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_worker_resp", &Builders::onWorker}, {"add_worker_resp", &Builders::onAddWorker}});
    ServerLink::getInstance().send("get_worker");
}

void Builders::onWorker(const Value& message) {
    const auto number = std::min<std::int64_t>(message["num"].integer(), most_builders);
    if (number < 1) return logError("error: worker received_get_workers return error");
    // Whoever is at work stays there.
    worker_list_.resize(static_cast<std::size_t>(number));
    updateNum();
}

void Builders::onAddWorker(const Value& message) {
    if (message["ret"].text() != "0") return logError("error: worker received_add_workers return error");
    onWorker(message);
}

int Builders::getIdleNum() const {
    return static_cast<int>(std::ranges::count_if(worker_list_, &BuilderSlot::idle));
}

bool Builders::begin(const std::string& room_id, CountdownKind status) {
    if (std::ranges::count(worker_list_, room_id, &BuilderSlot::obj_id)) return true;
    const auto last = std::find_if(worker_list_.rbegin(), worker_list_.rend(),
                                   [](const BuilderSlot& slot) { return slot.idle(); });
    if (last == worker_list_.rend()) return false;
    for (const BuilderSlot& busy : worker_list_) {
        if (Room* const room = RoomMgr::getInstance().find(busy.obj_id)) room->setCDPanelVisible(false);
    }
    *last = {room_id, status};
    updateNum();
    return true;
}

void Builders::release(const std::string& room_id) {
    for (BuilderSlot& slot : worker_list_) {
        if (slot.obj_id == room_id) slot = {};
    }
    updateNum();
}

void Builders::releaseAll() {
    std::ranges::fill(worker_list_, BuilderSlot());
    updateNum();
}

std::optional<Builders::Skip> Builders::getBusyRoom() const {
    std::optional<Skip> cheapest;
    for (const BuilderSlot& slot : worker_list_) {
        if (slot.idle()) continue;
        const Wait wait = slot.status == CountdownKind::build ? Wait::build : Wait::upgrade;
        const int price = skipPrice(wait, RoomMgr::getInstance().getCD(slot.obj_id));
        if (!cheapest || price < cheapest->price) cheapest = {slot.obj_id, slot.status, price};
    }
    return cheapest;
}

void Builders::buyBuilder() {
    sendOnce("add_worker");
}
