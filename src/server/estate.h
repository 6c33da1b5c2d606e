// What a hospital has for its rooms beside the rooms themselves.
#pragma once

#include "server/player.h"

namespace server {

int builders(const Player& player);
// In the warehouse; never below 0.
int freeSlots(const Player& player);
bool ownsWallpaper(const Player& player, int wallpaper);

}  // namespace server
