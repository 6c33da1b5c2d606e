#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>

#include "server/world.h"

namespace server {

class Connection;

// A thread for the few things that take long on purpose, like hashing a password, so that nobody else waits
// for them. It does one after the other. All lines (origin.h) take turns, and so do the accounts that
// somebody wants to enter over each: a crowd holds up only itself, and whoever guesses or signs up keeps
// nobody from their own account.
class Aside {
 public:
    // What follows from the work, back among the other requests.
    using Then = std::function<void(Connection&)>;
    // Runs in the other thread: it takes what it needs along, and touches nothing else.
    using Work = std::function<Then()>;

    ~Aside();

    // False when so many from this line wait for the account already that one more would never have its turn.
    // The fewer other lines there are, the more that is: where nobody waits, there is always room for one.
    bool hasRoom(const std::string& line, std::int64_t account) const;
    void start(ConnectionId asker, const std::string& line, std::int64_t account, Work work);
    // One that is done, with whoever asked for it.
    std::optional<std::pair<ConnectionId, Then>> next();
    // Somebody still waits.
    bool busy() const;

 private:
    struct Waiting {
        ConnectionId asker;
        Work work;
    };
    struct Line {
        std::map<std::int64_t, std::deque<Waiting>> accounts;
        // Whose turn it was.
        std::int64_t last = 0;
    };

    Waiting takeNext();
    void run();

    mutable std::mutex mutex_;
    std::condition_variable woken_;
    // Those at which somebody waits.
    std::map<std::string, Line> lines_;
    std::string last_;
    std::deque<std::pair<ConnectionId, Then>> done_;
    // Started and not yet fetched.
    std::size_t open_ = 0;
    bool ending_ = false;
    // Begins with the first work.
    std::thread thread_;
};

}  // namespace server
