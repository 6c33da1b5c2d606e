/*
 * Runs slow work in one background thread and hands what follows from it back to whoever polls for
 * it. Work goes from start into a queue for its line and account; takeNext picks it, run executes
 * it, and next gives out the result. One mutex guards the queues, the results and the count of
 * open work. The thread handle is outside that guard, so start must not be called from two threads
 * at once.
 */
#include "server/aside.h"

#include <algorithm>
#include <exception>

namespace server {
namespace {

// A password takes a tenth of a second. A school that begins to play waits a quarter of a minute.
constexpr std::size_t most_of_one_line = 100;
constexpr std::size_t most_waiting = 1000;

// The one after the last, and after all of them the first again.
template <class Map, class Key>
typename Map::iterator nextIn(Map& all, Key& last) {
    // The last key may have been erased meanwhile: after "b" this finds "c" whether or not "b"
    // still exists. The map must not be empty.
    auto next = all.upper_bound(last);
    if (next == all.end()) next = all.begin();
    last = next->first;
    return next;
}

}  // namespace

Aside::~Aside() {
    {
        const std::lock_guard lock(mutex_);
        ending_ = true;
    }
    woken_.notify_one();
    if (thread_.joinable()) thread_.join();
}

bool Aside::hasRoom(const std::string& line, std::int64_t account) const {
    const std::lock_guard lock(mutex_);
    const auto there = lines_.find(line);
    if (there == lines_.end()) return true;
    const auto queue = there->second.accounts.find(account);
    // Up to 10 lines leave 100 places for an account, 50 lines leave 1000 / 50 = 20. Beyond 1000
    // lines the share is 0, and just an account without a queue gets in.
    return queue == there->second.accounts.end() ||
           queue->second.size() < std::min(most_of_one_line, most_waiting / lines_.size());
}

void Aside::start(ConnectionId asker, const std::string& line, std::int64_t account, Work work) {
    {
        const std::lock_guard lock(mutex_);
        lines_[line].accounts[account].push_back({asker, std::move(work)});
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
    // Not when the work ends but here, so that busy stays true until the result is fetched.
    --open_;
    return result;
}

bool Aside::busy() const {
    const std::lock_guard lock(mutex_);
    return open_ > 0;
}

Aside::Waiting Aside::takeNext() {
    const auto line = nextIn(lines_, last_);
    auto& accounts = line->second.accounts;
    const auto account = nextIn(accounts, line->second.last);
    Waiting next = std::move(account->second.front());
    account->second.pop_front();
    if (account->second.empty()) accounts.erase(account);
    if (accounts.empty()) lines_.erase(line);
    return next;
}

void Aside::run() {
    std::unique_lock lock(mutex_);
    for (;;) {
        woken_.wait(lock, [this] { return ending_ || !lines_.empty(); });
        // What still waits is dropped; work that already runs is finished first, since the
        // destructor joins.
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
