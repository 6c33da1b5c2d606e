#pragma once

#include "server/world.h"

namespace server {

// What stands beside each hospital's mailbox until the player has taken it.
struct GiftToAll {
    int letter = 0;  // what is written on it: a row of LetterRow
    int item = 0, number = 0;
};

// For everybody who ever plays here, once.
void giveToAll(World& world, const GiftToAll& gift);

}  // namespace server
