#pragma once

#include "server/player.h"

namespace server {

enum class StaffEvent { hired, dismissed, quit };

// Writes down who came or went, for the window that tells of it.
void remember(const Player& player, StaffEvent event, int kind, int star);

}  // namespace server
