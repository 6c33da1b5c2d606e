// What a hospital owns and has been through, in numbers: its record. The game knows only what it is told of
// it, so every change here is sent to the player at once.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/prices.h"
#include "server/player.h"
#include "server/reason.h"

namespace server {

// Everything that the record counts. The table on top of hospital.cpp tells how each of them travels, which
// item it is, and what a new hospital has of it.
enum class Count {
    level,
    experience,
    money,
    gems,
    crystals,
    honour,
    blue_cards,
    yellow_cards,
    purple_cards,
    experience_books_1,
    experience_books_2,
    experience_books_3,
    experience_books_4,
    experience_books_5,
    small_speed_ups,
    medium_speed_ups,
    large_speed_ups,
    spin_tickets,
    stage_tickets,
    emergency_tickets,
    emergency_restarts,
    revive_cards,
    revive_cards_bought,
    balance_car_boxes,
    christmas_boxes,
    moon_cakes,
    ad_tickets,
    union_keys_1,
    union_keys_2,
    union_keys_3,
    union_contribution,
    party_score,
    supports_used,
    patients_cured,
    patients_died,
    patients_unserved,
    patients_sent_away,
    doctors,
    nurses,
    cleaners,
    doctors_left,
    doctors_dismissed,
    doctors_died,
    nurses_left,
    nurses_dismissed,
    nurses_died,
    cleaners_left,
    cleaners_dismissed,
    cleaners_died,
    money_earned,
    logins,
};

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
