#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>

#include "server/allowance.h"
#include "server/world.h"

namespace server {

// The address that games come from: a stranger there can open many connections, and gets no more by it.
struct Origin {
    std::string address;
    std::set<ConnectionId> connections;
    // Those whose requests wait, in the order of their turns.
    std::deque<ConnectionId> asking;
    // For how many seconds the server has worked for it. Whoever has had least is the next one.
    double served = 0;
    // New ones. A school that starts to play needs many at once, and nobody needs them day and night.
    Allowance hospitals{2000, 0.05};
    Voice voice;

    // Passwords that were wrong, for each account and for all of them. Somebody elsewhere, to whom the
    // account may belong, doesn't have to wait for that.
    bool mayTry(std::int64_t account, double now) {
        std::erase_if(tries_by_account_, [now](const auto& known) { return known.second.isFull(now); });
        Allowance& own = tries_by_account_.try_emplace(account, 10, 1. / 60).first->second;
        return own.take(1, now) && tries_.take(1, now);
    }
    void wasRight(std::int64_t account) {
        tries_by_account_.erase(account);
        tries_.give(1);
    }

    // Nothing of it needs to be remembered.
    bool isForgettable(double now) const {
        if (!connections.empty() || !hospitals.isFull(now) || !voice.isFull(now) || !tries_.isFull(now))
            return false;
        for (const auto& [account, tries] : tries_by_account_) {
            if (!tries.isFull(now)) return false;
        }
        return true;
    }

 private:
    std::map<std::int64_t, Allowance> tries_by_account_;
    Allowance tries_{200, 0.5};
};

}  // namespace server
