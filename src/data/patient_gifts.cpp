/*
 * Binds the tables of boxes and red packets, and derives two numbers from a hospital's or a
 * patient's state: the daily limit of patients with traits, and the level of a box.
 */
#include "data/patient_gifts.h"

#include <algorithm>

#include "data/patients.h"
#include "data/unions.h"

Table<TraitBoxRow> TraitBoxRow::table = {
    "affixbox",
    {
        {"chance", &Row::chance},
        {"money", &Row::money},
        {"exp", &Row::exp},
        {"extra", &Row::extra},
        {"from_any", &Row::from_any},
    },
};

Table<TraitBoxExtraRow> TraitBoxExtraRow::table = {
    "affixboxextra",
    {
        {"item", &Row::item, item_id},
        {"num", &Row::num},
        {"chance", &Row::chance},
    },
};

Table<RedPacketRow> RedPacketRow::table = {
    "redpacket",
    {
        {"chance", &Row::chance},
    },
};

int mostWithTraits(int hospital_level, int union_level) {
    const auto* const queue = PatientFlowRow::of(hospital_level);
    const auto* const rights = UnionLevelRow::get(union_level);
    // A level without a row adds 0, so either part can be absent.
    return (queue ? queue->max_affix : 0) + (rights ? rights->perks[3] : 0);
}

int levelOfBox(const std::map<int, int>& traits) {
    int level = 0;
    for (const auto& [trait, strength] : traits) level += strength;
    // Strengths 2 and 3 make level 5, no traits make 1, and a sum beyond the table gets its last
    // level. This relies on rows numbered from 1 without gaps.
    return std::clamp(level, 1, static_cast<int>(TraitBoxRow::all().size()));
}
