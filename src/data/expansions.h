// What the expansion store sells to whom, for its window and for the server's till alike.
#pragma once

#include <array>
#include <vector>

#include "data/seasons.h"
#include "data/table.h"

// What the expansion store sells: 1 scenes, 2 visitors, 3 the pet, 4 chests.
struct ExpansionRow : TableRow<ExpansionRow> {
    int id;
    int type;
    int sequence;  // the order in its tab
    std::string_view img;
    std::optional<int> price;  // the first scene has none
    int name;
    int desc;
    static Table<ExpansionRow> table;
};

enum class ExpansionKind { scene = 1, visitor, pet, goods };

inline constexpr int first_scene = 1001;

constexpr ExpansionKind kindOf(const ExpansionRow& expansion) {
    return static_cast<ExpansionKind>(expansion.type);
}
// Everything but goods is bought once and stays.
constexpr bool isKept(const ExpansionRow& expansion) {
    return kindOf(expansion) != ExpansionKind::goods;
}
// The sets of equipment get better as the hospital grows; everything else is always there.
bool isOffered(const ExpansionRow& expansion, int hospital_level);
// While the mid-autumn festival can be seen, its own scene is paid in moon cakes.
constexpr bool costsMoonCakes(const ExpansionRow& expansion, SeasonPhase mid_autumn) {
    constexpr int festival_scene = 1013;
    return expansion.id == festival_scene && mid_autumn != SeasonPhase::closed;
}

// One piece of equipment, decided when it is bought, and the box of a balance car.
inline constexpr int equipment_box = 1007, car_box = 1026;
// What all other goods are: so many of each item. Nothing for whatever else the store sells.
struct Bundle {
    std::vector<int> items;
    int number;
};
const Bundle* bundleOf(int expansion);

// So often special visitors come in a day.
inline constexpr int inspectors_a_day = 1, thieves_a_day = 5;
// A thief robs so many patients at most. Each has so many coins for every level that a hospital needs to see
// such patients.
inline constexpr int thefts_at_most = 10, coins_for_each_level = 10;

// What is in an equipment box: of a hundred pieces so many are green, blue, purple, orange, red and black.
inline constexpr std::array<int, 6> equipment_box_chances = {30, 32, 22, 12, 3, 1};
