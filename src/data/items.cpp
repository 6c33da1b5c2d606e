/*
 * Ties the columns of six data tables to the fields of their rows, and finds the name or
 * description for an id of any of three kinds of things. Both lookups try runes, then gear, then
 * items, and take the first row they find, which relies on these sharing one space of ids. What
 * they return are ids of texts, not the texts themselves.
 */
#include "data/items.h"

Table<ItemRow> ItemRow::table = {
    "item",
    {
        {"name", &Row::name, text_id},
        {"txt", &Row::txt, text_id},
        {"image", &Row::image},
        {"price", &Row::price},
        {"sell", &Row::sell},
    },
};

Table<GearRow> GearRow::table = {
    "equip",
    {
        {"tp", &Row::tp},
        {"grade", &Row::grade},
        {"attr_t", &Row::attr_t, "polish"},
        {"attr_n", &Row::attr_n},
        {"attr_a", &Row::attr_a},
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"equip_img", &Row::equip_img},
        {"sell", &Row::sell},
    },
};

Table<PolishRow> PolishRow::table = {
    "polish",
    {
        {"min1", &Row::min},
        {"max1", &Row::max},
    },
};

Table<PolishRateRow> PolishRateRow::table = {
    "polishrate",
    {
        {"money", &Row::money},
        {"gem", &Row::gem},
        {"num1", &Row::num},
        {"type1", &Row::type},
    },
};

Table<RuneRow> RuneRow::table = {
    "rune",
    {
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"time", &Row::time},
        {"num", &Row::num},
        {"need_gem", &Row::need_gem},
        {"sell", &Row::sell},
        {"order", &Row::order},
    },
};

Table<CoinPackRow> CoinPackRow::table = {
    "money",
    {
        {"gem", &Row::gem},
        {"money", &Row::money},
        {"image", &Row::image},
    },
};

int nameOfItem(int item) {
    if (const auto* const rune = RuneRow::get(item)) return rune->name;
    if (const auto* const piece = GearRow::get(item)) return piece->name;
    if (const auto* const row = ItemRow::get(item)) return row->name;
    // These two have no row.
    return item == spin_ticket ? 631601 : item == emergency_ticket ? 631600 : 0;
}

// Has no special case for the two tickets: without a row they have a name, but 0 as description.
int descriptionOfItem(int item) {
    if (const auto* const rune = RuneRow::get(item)) return rune->desc;
    if (const auto* const piece = GearRow::get(item)) return piece->desc;
    const auto* const row = ItemRow::get(item);
    return row ? row->txt : 0;
}
