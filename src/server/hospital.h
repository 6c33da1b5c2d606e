// What a hospital owns and has been through, in numbers: its record. The game knows only what it is told of
// it, so every change here is sent to the player at once.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/hospital_record.h"
#include "data/prices.h"
#include "server/player.h"
#include "server/reason.h"

namespace server {

// What the record counts; the table on top of hospital.cpp tells which item each is, and what a new hospital
// has.
using Count = HospitalKey;

// The count of an item, 60000 to 60099; nothing for an item that the record doesn't hold.
std::optional<Count> countOf(int item);

std::int64_t held(const Player& player, Count count);

// Gives and takes all of it, or, when something to take is missing, nothing: then it is false. The player is
// told before it returns; an answer that relies on it is sent after it. Experience lifts the level and pays
// for it.
struct Change {
    Count count;
    std::int64_t by;
};
bool exchange(const Player& player, const std::vector<Change>& changes, Reason reason);

// For a price of data/prices.h. Where the player may pay missing money in gems, pay what paidWith() says.
bool pay(const Player& player, const Price& price, Reason reason);

// The hospital of a new player, or of one who starts over: then nothing of the old one is left.
void found(const Player& player);

}  // namespace server
