// What cured patients leave for the player: a box, above all from somebody with traits, and around the new
// year a red packet.
#pragma once

#include <map>

#include "data/table.h"

// So many call in a day to say thank you.
inline constexpr int praises_a_day = 5, praises_from_level = 4;

// The hospital level from which patients have traits, and leave boxes.
inline constexpr int traits_from_level = 6;
// How many with traits may come in a day. A union takes in more of them; 0 without one.
int mostWithTraits(int hospital_level, int union_level);

// What a box is worth. The id is its level.
struct TraitBoxRow : TableRow<TraitBoxRow> {
    int id;
    int chance;  // in percent, that somebody leaves it
    int money;   // coins and experience, in percent of what a praise brings at the hospital's level
    int exp;
    int extra;     // the chance of something else in it, in percent
    int from_any;  // that somebody without traits leaves it, in hundredths of a percent
    static Table<TraitBoxRow> table;
};
// How hard the patient was: the levels of all traits together.
int levelOfBox(const std::map<int, int>& traits);

// What else lies in a box, now and then.
struct TraitBoxExtraRow : TableRow<TraitBoxExtraRow> {
    int id;
    int item;
    int num;
    int chance;  // in percent, all rows together
    static Table<TraitBoxExtraRow> table;
};

// The id is how many gems are in the packet.
struct RedPacketRow : TableRow<RedPacketRow> {
    int id;
    int chance;  // in hundredths of a percent, that a cure brings it
    static Table<RedPacketRow> table;
};
