/*
 * Notes in the shared world why a request isn't done; a later reason replaces an earlier one.
 */
#include "server/why.h"

namespace server {

bool refuse(const Player& player, Why why) {
    player.world.refused = why;
    return false;
}

std::optional<Player> findOrRefuse(const Player& player, const Value& id) {
    auto found = player.find(id);
    if (!found) refuse(player, Why::is_gone);
    return found;
}

}  // namespace server
