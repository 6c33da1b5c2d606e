#pragma once

#include "data/offers.h"
#include "server/player.h"

namespace server {

struct HeldCard {
    GiftCard card = GiftCard::none;
    int days = 0;  // left, with this one
    // 0 when it waits, and less than that when the player has had the last.
    int seconds_to_gift = 0;
};
HeldCard cardOf(const Player& player);
// From today on. One has to end before the next one begins.
void hold(const Player& player, GiftCard card);

}  // namespace server
