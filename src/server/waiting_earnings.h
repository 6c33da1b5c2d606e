// What a hospital has earned while nobody played, until its player takes it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "data/absence.h"
#include "server/player.h"

namespace server {

struct WaitingEarnings {
    std::int64_t seconds;
    int level;
    std::string earned;
    bool doubled;
    std::int64_t day;  // on which the player came back from a night: some minutes at midnight are none

    Earnings earnings() const;
};
// Nothing for whoever wasn't away, or has taken it.
std::optional<WaitingEarnings> waitingFor(const Player& player);
// The coins that will wait for whoever leaves now and comes back tomorrow; nothing while the hospital closes
// without its player.
std::optional<std::int64_t> coinsByTomorrow(const Player& player);

}  // namespace server
