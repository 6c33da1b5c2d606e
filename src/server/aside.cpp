#include "server/aside.h"

#include <algorithm>
#include <exception>

namespace server {
namespace {

// A password takes a tenth of a second. A school that begins to play waits a quarter of a minute.
constexpr std::size_t most_from_one_address = 100;
constexpr std::size_t most_waiting = 1000;

}  // namespace

Aside::~Aside() {
    {
        const std::lock_guard lock(mutex_);
        ending_ = true;
    }
    woken_.notify_one();
    if (thread_.joinable()) thread_.join();
}

bool Aside::hasRoom(const std::string& address) const {
    const std::lock_guard lock(mutex_);
    const auto queue = waiting_.find(address);
    return queue == waiting_.end() ||
           queue->second.size() < std::min(most_from_one_address, most_waiting / waiting_.size());
}

void Aside::start(ConnectionId asker, const std::string& address, Work work) {
    {
        const std::lock_guard lock(mutex_);
        auto& queue = waiting_[address];
        if (queue.empty()) turns_.push_back(address);
        queue.push_back({asker, std::move(work)});
        ++open_;
    }
    if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
    woken_.notify_one();
}

std::optional<std::pair<ConnectionId, Aside::Then>> Aside::next() {
    const std::lock_guard lock(mutex_);
    if (done_.empty()) return std::nullopt;
    auto result = std::move(done_.front());
    done_.pop_front();
    --open_;
    return result;
}

bool Aside::busy() const {
    const std::lock_guard lock(mutex_);
    return open_ > 0;
}

Aside::Waiting Aside::takeNext() {
    const std::string address = std::move(turns_.front());
    turns_.pop_front();
    auto& queue = waiting_.at(address);
    Waiting next = std::move(queue.front());
    queue.pop_front();
    if (queue.empty()) {
        waiting_.erase(address);
    } else {
        turns_.push_back(address);
    }
    return next;
}

void Aside::run() {
    std::unique_lock lock(mutex_);
    for (;;) {
        woken_.wait(lock, [this] { return ending_ || !turns_.empty(); });
        if (ending_) return;
        const auto [asker, work] = takeNext();
        lock.unlock();
        Then then;
        try {
            then = work();
        } catch (...) {
            // Told where the other failed requests are.
            then = [error = std::current_exception()](Connection&) { std::rethrow_exception(error); };
        }
        lock.lock();
        done_.emplace_back(asker, std::move(then));
    }
}

}  // namespace server
