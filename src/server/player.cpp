#include "server/player.h"

namespace server {

void Player::send(std::string_view message, const Value& fields) const {
    const auto found = world.online.find(id);
    if (found != world.online.end()) world.send(found->second.connection, message, fields);
}

bool Player::online() const {
    return world.online.contains(id);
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

}  // namespace server
