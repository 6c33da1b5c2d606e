#include "data/items.h"

Table<vexa_table_item> vexa_table_item::table = {
    "item",
    {
        {"name", &Row::name, text_id},
        {"txt", &Row::txt, text_id},
        {"image", &Row::image},
        {"price", &Row::price},
        {"sell", &Row::sell},
    },
};

Table<vexa_table_equip> vexa_table_equip::table = {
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

Table<vexa_table_polish> vexa_table_polish::table = {
    "polish",
    {
        {"min1", &Row::min},
        {"max1", &Row::max},
    },
};

Table<vexa_table_polishrate> vexa_table_polishrate::table = {
    "polishrate",
    {
        {"money", &Row::money},
        {"gem", &Row::gem},
        {"num1", &Row::num},
        {"type1", &Row::type},
    },
};

Table<vexa_table_rune> vexa_table_rune::table = {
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

Table<vexa_table_money> vexa_table_money::table = {
    "money",
    {
        {"gem", &Row::gem},
        {"money", &Row::money},
        {"image", &Row::image},
    },
};

int nameOfItem(int item) {
    if (const auto* const rune = vexa_table_rune::get_data(item)) return rune->name;
    if (const auto* const piece = vexa_table_equip::get_data(item)) return piece->name;
    if (const auto* const row = vexa_table_item::get_data(item)) return row->name;
    // These two have no row.
    return item == spin_ticket ? 631601 : item == emergency_ticket ? 631600 : 0;
}

int descriptionOfItem(int item) {
    if (const auto* const rune = vexa_table_rune::get_data(item)) return rune->desc;
    if (const auto* const piece = vexa_table_equip::get_data(item)) return piece->desc;
    const auto* const row = vexa_table_item::get_data(item);
    return row ? row->txt : 0;
}
