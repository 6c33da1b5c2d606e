// What the player owns besides rooms, devices and staff. All ids share one space with the staff kinds.
#pragma once

#include "data/table.h"

// Those that rules know by name.
inline constexpr int gem_item = 60000, money_item = 60005, experience_item = 60006;
inline constexpr int blue_card = 60001, yellow_card = 60002, purple_card = 60003;
inline constexpr int handcuffs = 60007, christmas_sock = 60008, crystal_item = 60065;
inline constexpr int spin_ticket = 60061, emergency_ticket = 60062, stage_ticket = 60066, ad_ticket = 60099;
inline constexpr int emergency_restart = 60067, revive_card = 60068;

constexpr bool isLandCard(int item) {
    return item >= blue_card && item <= purple_card;
}

// A currency, a card, a book or a box.
struct ItemRow : TableRow<ItemRow> {
    int id;
    int name;
    int txt;  // of an experience book, a format with what it is worth
    std::string_view image;
    int price;  // of coins: how many a gem buys; of a land card: gems
    int sell;   // coins for one from the bag
    static Table<ItemRow> table;
};

// A piece of staff equipment as it is made. What polishing changes stands in the player's record.
struct GearRow : TableRow<GearRow> {
    int id;
    int tp;      // 1 shoes, 2 clothes, and the tools: 3 a nurse's, 4 a doctor's, 5 a cleaner's
    int grade;   // 1 green, 2 blue, 3 purple, 4 orange, 5 red, 6 black
    int attr_t;  // its first attribute
    int attr_n;
    int attr_a;
    int name;
    int desc;
    std::string_view equip_img;
    int sell;
    static Table<GearRow> table;
};

// The six bands of values that polishing gives an attribute. The id is the attribute's code.
struct PolishRow : TableRow<PolishRow> {
    int id;
    std::array<int, 6> min;
    std::array<int, 6> max;
    static Table<PolishRow> table;
};

// What polishing costs and gives for each grade of equipment.
struct PolishRateRow : TableRow<PolishRateRow> {
    int id;
    int money;
    int gem;
    std::array<int, 2> num;   // gems that open the second and the third attribute
    std::array<int, 6> type;  // weights of the bands, out of 10000
    static Table<PolishRateRow> table;
};

// A rune: a buff for a time, or something that happens at once.
struct RuneRow : TableRow<RuneRow> {
    int id;
    int name;
    int desc;
    int time;  // seconds, 0 for at once
    int num;
    int need_gem;
    int sell;
    int order;  // its place in the build menu
    static Table<RuneRow> table;
};

// The texts that name a currency, a card, a piece of equipment or a rune, and tell what it is good for; 0 if
// none does.
int nameOfItem(int item);
int descriptionOfItem(int item);

// A pack of coins for gems.
struct CoinPackRow : TableRow<CoinPackRow> {
    int id;
    int gem;
    int money;
    std::string_view image;
    static Table<CoinPackRow> table;
};
