// What the window of offers sells for gems, and what a card brings each day.
#pragma once

#include <cstdint>
#include <vector>

#include "data/day.h"
#include "data/table.h"

// The groups travel as numbers. The first offer is one for beginners.
enum class OfferGroup { first = 0, limited, value, specials, cards, crystals = 6 };

// The id is the group x 100 + the offer's number in it.
struct OfferRow : TableRow<OfferRow> {
    int id;
    int name;
    int price;  // in gems
    int days;   // it can be had once in so many; 0 for once ever, and for crystals as often as one likes
    std::array<int, 4> item;  // a value pack has coins and experience instead, by the hospital's level
    std::array<int, 4> num;

    OfferGroup group() const { return static_cast<OfferGroup>(id / 100); }
    int number() const { return id % 100; }
    // Limited offers take turns: half of them at a time.
    bool runsOn(std::int64_t day) const {
        return group() != OfferGroup::limited || (number() + day / days) % 2 == 0;
    }
    static Table<OfferRow> table;
};

// Three value packs for each hospital level. The id is 8000 + the level.
struct ValuePackRow : TableRow<ValuePackRow> {
    int id;
    std::array<int, 3> exp;
    std::array<int, 3> money;
    static Table<ValuePackRow> table;
};

// One special offer follows another no sooner.
inline constexpr int seconds_between_specials = 3 * seconds_a_day;

struct OfferedGood {
    int item;
    int number;
};
std::vector<OfferedGood> goodsIn(const OfferRow& offer, int hospital_level);
// The hospital's level from which on it can be used: land cards wait for the first land that they buy.
int usefulFrom(const OfferRow& offer);
// What all of it would cost in gems, bought one by one; 0 when some of it isn't sold elsewhere.
long long costElsewhere(const std::vector<OfferedGood>& goods);

// Cards, by the number that travels: the gift of each day is the same.
enum class GiftCard { none, month, week };
inline constexpr int gift_cards_from_level = 7;
const std::vector<OfferedGood>& dailyGift();
