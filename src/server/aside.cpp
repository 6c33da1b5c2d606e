#include "server/aside.h"

#include <exception>

namespace server {
namespace {

// A password takes a twentieth of a second: nobody waits longer than a few.
constexpr std::size_t longest_queue = 100;

constexpr ConnectionId nobody = 0;

}  // namespace

Aside::~Aside() {
    {
        const std::lock_guard lock(mutex_);
        ending_ = true;
    }
    woken_.notify_one();
    if (thread_.joinable()) thread_.join();
}

bool Aside::start(ConnectionId asker, Work work) {
    {
        const std::lock_guard lock(mutex_);
        if (waiting_.size() >= longest_queue) return false;
        waiting_.emplace_back(asker, std::move(work));
        ++open_;
    }
    wake();
    return true;
}

void Aside::startFirst(std::function<void()> work) {
    {
        const std::lock_guard lock(mutex_);
        waiting_.emplace_front(nobody, [work = std::move(work)]() -> Then {
            work();
            return {};
        });
    }
    wake();
}

void Aside::wake() {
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
        if (asker != nobody) done_.emplace_back(asker, std::move(then));
    }
}

}  // namespace server
