// What players collect for the events of the year: eggs, moon cakes, socks, points. It can be spent until the
// days of grace are over; then it becomes coins, which come with a letter.
#pragma once

#include "data/event_shops.h"
#include "server/goods.h"
#include "server/player.h"

namespace server {

// As exchange() takes it; `kind` is the colour of an egg, from 0.
Good collected(Season season, std::size_t kind = 0);
Collected collectedBy(const Player& player, Season season);

// The player has found or earned some of it: false, when the event isn't there any more.
bool collect(const Player& player, Season season, std::int64_t number, std::size_t kind = 0);
// What was earned, but can't be spent any more: coins come for it.
void payOut(const Player& player, Season season, std::int64_t number);

// How often a good was taken in this event, and once more.
std::int64_t timesTaken(const Player& player, const EventGood& good);
void countTaken(const Player& player, const EventGood& good);

}  // namespace server
