/*
 * Sets the number of builders against the list of rooms being worked on; the idle ones are the
 * difference. The number comes with the server's answers, first to begin() and later to
 * buyBuilder(), while upgrade(), isAt() and the releases change the list.
 */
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
    // Cut down while it still has 64 bits, so the cast to int below can't overflow. A number below
    // 1 leaves the former one in force.
    const auto number = std::min<std::int64_t>(message["num"].integer(), most_builders);
    if (number < 1) return logError("error: worker received_get_workers return error");
    number_ = static_cast<int>(number);
    updateNum();
}

void Builders::onAddWorker(const Value& message) {
    if (message["ret"].text() != "0") return logError("error: worker received_add_workers return error");
    // The answer is read as the new total, not as how many were added.
    onWorker(message);
}

int Builders::getIdleNum() const {
    // isAt() adds jobs without looking for an idle builder, so 3 jobs for 2 builders must give 0,
    // not -1.
    return std::max(number_ - static_cast<int>(jobs_.size()), 0);
}

bool Builders::upgrade(const std::string& room_id) {
    // A room that already has a builder passes even when all are busy; isAt() then adds no second
    // job.
    if (!std::ranges::count(jobs_, room_id, &Job::room_id) && getIdleNum() == 0) return false;
    isAt(room_id, CountdownKind::upgrade);
    return true;
}

void Builders::isAt(const std::string& room_id, CountdownKind status) {
    if (std::ranges::count(jobs_, room_id, &Job::room_id)) return;
    for (const Job& job : jobs_) {
        // Runs before the new job joins the list, so the new room's own buttons are left alone.
        if (Room* const room = RoomMgr::getInstance().find(job.room_id)) room->hideCountdownButtons();
    }
    jobs_.push_back({room_id, status});
    updateNum();
}

void Builders::release(const std::string& room_id) {
    std::erase_if(jobs_, [&](const Job& job) { return job.room_id == room_id; });
    updateNum();
}

void Builders::releaseAll() {
    jobs_.clear();
    updateNum();
}

std::optional<Builders::Skip> Builders::getBusyRoom() const {
    std::optional<Skip> cheapest;
    for (const Job& job : jobs_) {
        const Wait wait = job.status == CountdownKind::build ? Wait::build : Wait::upgrade;
        const int price = skipPrice(wait, RoomMgr::getInstance().getCD(job.room_id));
        // At equal prices the earlier job stays; without jobs the result is empty.
        if (!cheapest || price < cheapest->price) cheapest = {job.room_id, job.status, price};
    }
    return cheapest;
}

const Room* Builders::nextDone() const {
    const Room* next = nullptr;
    for (const Job& job : jobs_) {
        // One idle builder turns each room into null here, and with them the result. A job whose
        // room isn't found is passed over.
        const Room* const room = getIdleNum() ? nullptr : RoomMgr::getInstance().find(job.room_id);
        if (room && (!next || room->getSecondsLeft() < next->getSecondsLeft())) next = room;
    }
    return next;
}

void Builders::buyBuilder() {
    sendOnce("add_worker");
}
