#include "data/patient_gifts.h"

#include <algorithm>

#include "data/patients.h"
#include "data/unions.h"

Table<vexa_table_affixbox> vexa_table_affixbox::table = {
    "affixbox",
    {
        {"chance", &Row::chance},
        {"money", &Row::money},
        {"exp", &Row::exp},
        {"extra", &Row::extra},
        {"from_any", &Row::from_any},
    },
};

Table<vexa_table_affixboxextra> vexa_table_affixboxextra::table = {
    "affixboxextra",
    {
        {"item", &Row::item, item_id},
        {"num", &Row::num},
        {"chance", &Row::chance},
    },
};

Table<vexa_table_redpacket> vexa_table_redpacket::table = {
    "redpacket",
    {
        {"chance", &Row::chance},
    },
};

int mostWithTraits(int hospital_level, int union_level) {
    const auto* const queue = vexa_table_queue::of(hospital_level);
    const auto* const rights = vexa_table_lmlevel::get_data(union_level);
    return (queue ? queue->max_affix : 0) + (rights ? rights->quanyi[3] : 0);
}

int levelOfBox(const std::map<int, int>& traits) {
    int level = 0;
    for (const auto& [trait, strength] : traits) level += strength;
    return std::clamp(level, 1, static_cast<int>(vexa_table_affixbox::get_all_data().size()));
}
