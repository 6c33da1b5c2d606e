#pragma once

#include "server/player.h"

namespace server {

// For some minutes by the clock, in one go or in several. Gems and levels bring nobody there sooner, and
// starting over takes nothing away: it is what everybody asks who gives strangers a say with others, or a
// place for good.
bool hasPlayedForAWhile(const Player& player);

}  // namespace server
