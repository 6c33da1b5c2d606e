#include "server/aside.h"

#include <exception>

namespace server {

Aside::~Aside() {
    {
        const std::lock_guard lock(mutex_);
        ending_ = true;
    }
    woken_.notify_one();
    if (thread_.joinable()) thread_.join();
}

void Aside::start(ConnectionId asker, Work work) {
    {
        const std::lock_guard lock(mutex_);
        waiting_.emplace_back(asker, std::move(work));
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

void Aside::run() {
    std::unique_lock lock(mutex_);
    for (;;) {
        woken_.wait(lock, [this] { return ending_ || !waiting_.empty(); });
        if (ending_) return;
        auto [asker, work] = std::move(waiting_.front());
        waiting_.pop_front();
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
