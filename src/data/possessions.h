// What the numbers of items stand for, and the rules of boosters: game and server read them here.
#pragma once

#include <optional>

#include "data/hospital_record.h"

// Where the hospital's record counts an item; nothing for what is kept in stock or comes in pieces.
std::optional<HospitalKey> countOf(int item);

// The box that holds the prizes of a stage, 1 to 44, and the item that it is. Two events have boxes of the
// same kind.
inline constexpr int stage_boxes = 44, mooncake_box = 46, egg_basket = 47, last_box = egg_basket;
constexpr int stageBox(int number) {
    return number < 40 ? 60019 + number : 60040 + number;
}
// The other way round; 0 for anything else.
int stageBoxNumber(int item);
// Players' records list them under keys of their own.
constexpr int keyOfStageBox(int number) {
    return 100000 + number;
}

// What a pair fetches, in gems. All else is sold for the coins that its table names.
inline constexpr int handcuffs_worth = 100;

// Two boosters act at once, on the whole hospital: a whirlwind that sweeps it, a drink for all of the staff.
inline constexpr int whirlwind = 450, energy_drink = 460;
// While it works, staff don't tire.
inline constexpr int hour_drink = 468;
// While it works, a clown cheers patients up.
inline constexpr int laughing_gas = 455;
// Of some boosters there is a stronger one, and only one of the two runs at a time: its number, or 0.
int twinOf(int rune);
// These three lift moods by points; all others change something by a rate.
constexpr bool isMoodRune(int rune) {
    return rune == laughing_gas || rune == 457 || rune == 459;
}
