// What a hospital owns and has been through, in numbers: its record. The game knows only what it is told of
// it, so every change here is sent to the player at once.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/prices.h"
#include "data/reasons.h"
#include "server/goods.h"
#include "server/player.h"

namespace server {

using ::Reason;

std::int64_t held(const Player& player, Count count);
// As its owner wrote it; nothing for a hospital without one.
std::string nameOf(const Player& player);

// Gives and takes all of it, or, when something to take or room for a gift is missing, nothing: then it is
// false. The player is told before it returns; an answer that relies on it is sent after it. Experience lifts
// the level and pays for it.
//
//     exchange(player, {{Count::gems, -30}, {item(452), 1}, {device(435), 1}}, Reason::none)
struct Change {
    Good good;
    std::int64_t by;
};
//
// A request takes no more money and gems than its player has agreed to. Where it is false, they read why.
bool exchange(const Player& player, const std::vector<Change>& changes, Reason reason);
// The same for what nobody is asked for: a bill, a fine.
bool charge(const Player& player, const std::vector<Change>& changes, Reason reason);

// For a price of data/prices.h. Where the player may pay missing money in gems, pay what paidWith() says.
bool pay(const Player& player, const Price& price, Reason reason);
// So that a countdown is over. A game may be a moment ahead: then it costs what the button said.
bool paySkip(const Player& player, Wait wait, int seconds_left, Reason reason);

// What a new hospital has.
std::vector<Change> beginnings();
// The hospital of a new player, or of one who starts over: then nothing of the old one is left.
void found(const Player& player);

}  // namespace server
