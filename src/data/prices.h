// What things cost and what comes back, for the game's buttons and the server's till alike. All of it is
// counted in whole numbers, so that the two never differ by a gem.
#pragma once

#include "data/rooms.h"

// Money, gems, or some of both. What was paid for a countdown is kept with it: when the player cancels it,
// all of it comes back as it was paid.
struct Price {
    long long money = 0;
    long long gems = 0;

    bool operator==(const Price&) const = default;
};

// What a player with this much money pays: gems take the place of the money that is missing.
Price paidWith(long long money_held, Price price);
long long gemsForMoney(long long missing_money);

// Missing land cards, bought with gems. Null for anything else.
std::optional<long long> gemsForCards(int card, int missing);

// A price in an item of the tables, while an activity changes it to a rate in percent: always up to the next
// whole.
Price priceIn(int item, long long amount, int rate = 100);

// The countdowns that gems can end.
enum class Wait {
    build,
    research,
    upgrade,
    study,
    rescue,  // a patient who is brought back from the dead
    patient  // a patient in treatment, or a room that is shut for a minute
};
int skipPrice(Wait wait, int seconds_left);
// How long a room is under construction, and on its way from this level to the next. 0 when it never is.
int buildTime(int room_type);
int upgradeTime(int room_type, int level, int hospital_level);

// A room of this type, when the hospital has this many already: placed, stored or under construction. Null
// for a type that is not for sale.
std::optional<Price> roomPrice(int room_type, int rooms_of_type);
// What comes back when a finished room is pulled down: half of the coins that it has cost. Where that isn't
// known, as of a present, it is half of what the first of its kind costs.
Price demolitionRefund(int room_type, long long cost = 0);
// What the next level of a room takes, or null at the top.
const RoomLevelRow* nextRoomLevel(int room_type, int level);
// Where an upgrade leads in a hospital of this level, for the price of that level alone. Grown hospitals
// don't go step by step: a room gets as far as they are, so that each upgrade is felt.
const RoomLevelRow* roomUpgrade(int room_type, int level, int hospital_level);

// One more builder, when the hospital has this many, and one more slot in the warehouse.
int builderPrice(int builders, int rate = 100);
int warehouseSlotPrice(int capacity);

// What a new hospital starts with: the tutorial's three rooms and three members of staff, and a little to
// spare.
inline constexpr Price new_hospital_purse = {40000, 50};
