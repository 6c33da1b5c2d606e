#pragma once

#include <condition_variable>
#include <cstddef>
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
// for them. It does one after the other, and all addresses take turns: a crowd at one of them makes only that
// one wait.
class Aside {
 public:
    // What follows from the work, back among the other requests.
    using Then = std::function<void(Connection&)>;
    // Runs in the other thread: it takes what it needs along, and touches nothing else.
    using Work = std::function<Then()>;

    ~Aside();

    // False when so many from this address wait already that one more would never have its turn. The fewer
    // other addresses there are, the more that is: where nobody waits, there is always room for one.
    bool hasRoom(const std::string& address) const;
    void start(ConnectionId asker, const std::string& address, Work work);
    // One that is done, with whoever asked for it.
    std::optional<std::pair<ConnectionId, Then>> next();
    // Somebody still waits.
    bool busy() const;

 private:
    struct Waiting {
        ConnectionId asker;
        Work work;
    };

    Waiting takeNext();
    void run();

    mutable std::mutex mutex_;
    std::condition_variable woken_;
    std::map<std::string, std::deque<Waiting>> waiting_;
    // The addresses at which somebody waits, in the order of their turns.
    std::deque<std::string> turns_;
    std::deque<std::pair<ConnectionId, Then>> done_;
    // Started and not yet fetched.
    std::size_t open_ = 0;
    bool ending_ = false;
    // Begins with the first work.
    std::thread thread_;
};

}  // namespace server
