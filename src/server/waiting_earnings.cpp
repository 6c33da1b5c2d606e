/*
 * Fetches the row that a player's absence left in the database, and unpacks its serialized
 * earnings only when asked.
 */
#include "server/waiting_earnings.h"

#include "framework/serialize.h"

namespace server {

Earnings WaitingEarnings::earnings() const {
    return Earnings::of(unserialize(earned));
}

std::optional<WaitingEarnings> waitingFor(const Player& player) {
    return player.database.first<WaitingEarnings>(
        "SELECT seconds, level, earned, doubled, day FROM absence WHERE player = ?", player.id);
}

}  // namespace server
