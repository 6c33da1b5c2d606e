/*
 * Binds a connection to a player: player_ is only a claim, which counts as long as world.online
 * names this connection for that player.
 */
#include "server/connection.h"

#include <utility>

namespace server {

void Connection::send(std::string_view message, const Value& fields) const {
    world.send(id, message, fields);
}

void Connection::enter(PlayerId player) {
    if (player == this->player()) return;
    // Asks player(), not player_: a player whom another connection has taken over must not be made
    // to leave there.
    if (this->player()) world.leave(player_);
    // Must come before world.enter, or it would find this very connection and close it.
    pushOut(world, player);
    world.enter(player, id, origin);
    player_ = player;
}

PlayerId Connection::player() const {
    const auto found = world.online.find(player_);
    return found != world.online.end() && found->second.connection == id ? player_ : 0;
}

void Connection::doAside(std::int64_t account, Aside::Work work) {
    aside_.start(id, origin.line, account, std::move(work));
    waits_for_aside_ = true;
}

void pushOut(World& world, PlayerId player) {
    const auto found = world.online.find(player);
    // Nobody plays for them, as at an ordinary login.
    if (found == world.online.end()) return;
    world.send(found->second.connection, "kick_by_other", Value::table());
    world.close(found->second.connection);
    world.leave(player);
}

}  // namespace server
