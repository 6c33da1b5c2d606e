#include "server/aside.h"

#include <algorithm>
#include <cstddef>
#include <exception>

namespace server {
namespace {

// A password takes a twentieth of a second: nobody waits longer than a few.
constexpr std::size_t longest_queue = 100;
// Whoever guesses passwords leaves room for those who know theirs.
constexpr std::ptrdiff_t most_from_one_address = 10;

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

bool Aside::start(ConnectionId asker, const std::string& address, Work work) {
    {
        const std::lock_guard lock(mutex_);
        if (waiting_.size() >= longest_queue ||
            std::ranges::count(waiting_, address, &Waiting::address) >= most_from_one_address)
            return false;
        waiting_.push_back({asker, address, std::move(work)});
        ++open_;
    }
    wake();
    return true;
}

void Aside::startFirst(std::function<void()> work) {
    {
        const std::lock_guard lock(mutex_);
        const auto alone = [work = std::move(work)]() -> Then {
            work();
            return {};
        };
        waiting_.push_front({nobody, "", alone});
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
        const auto [asker, address, work] = std::move(waiting_.front());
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
