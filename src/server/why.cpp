#include "server/why.h"

namespace server {

bool refuse(const Player& player, Why why) {
    player.world.refused = why;
    return false;
}

}  // namespace server
