/*
 * Answers what the handlers ask about a player, from the world's table of connected games or from
 * the database. Without a connection there are fallbacks: the day is taken from the player's own
 * time, messages are dropped, and the hospital on show is their own.
 */
#include "server/player.h"

#include <algorithm>

namespace server {

std::int64_t Player::today() const {
    const auto found = world.online.find(id);
    return (found == world.online.end() ? now : found->second.told.value_or(now)) / seconds_a_day;
}

// Ten seconds before midnight this gives 10. If the game has told only of yesterday, today() lags
// behind, the difference is 0 or less, and the result is 1.
int Player::secondsToNextDay() const {
    return static_cast<int>(std::max<std::int64_t>(1, (today() + 1) * seconds_a_day - now));
}

void Player::send(std::string_view message, const Value& fields, std::int64_t number) const {
    const auto found = world.online.find(id);
    if (found != world.online.end()) world.send(found->second.connection, message, fields, number);
}

bool Player::online() const {
    return world.online.contains(id);
}

std::int64_t Player::account() const {
    return *database.first<std::int64_t>("SELECT account FROM player WHERE id = ?", id);
}

std::optional<Player> Player::find(const Value& id) const {
    const auto found = database.first<PlayerId>("SELECT player FROM hospital WHERE player = ?", id.integer());
    if (!found) return std::nullopt;
    return std::optional<Player>(std::in_place, world, *found);
}

Player Player::onShow() const {
    const auto found = world.online.find(id);
    return {world, found == world.online.end() ? id : found->second.on_show};
}

void Player::lookAt(const Player& owner) const {
    const auto found = world.online.find(id);
    if (found != world.online.end()) found->second.on_show = owner.id;
}

bool isNeighbour(const Player& player) {
    return player.database.has("SELECT 1 FROM neighbour WHERE player = ?", player.id);
}

}  // namespace server
