/*
 * Answers by id what a bundle of the store contains and whether a hospital's level allows its
 * sale. The ids of the equipment sets stand both in sets and in bundleOf(), so a new set needs an
 * entry in each.
 */
#include "data/expansions.h"

#include <limits>
#include <map>

#include "data/items.h"
#include "data/possessions.h"

namespace {

// from_level is included and below_level is not: at level 40 the store offers 1022 and 1023, but
// no longer 1020 and 1021.
struct EquipmentSets {
    int doctor, nurse;
    int from_level, below_level;
};
constexpr EquipmentSets sets[] = {
    {1020, 1021, 5, 40}, {1022, 1023, 40, 80}, {1024, 1025, 80, std::numeric_limits<int>::max()}};

}  // namespace

Table<ExpansionRow> ExpansionRow::table = {
    "expansion",
    {
        {"type", &Row::type},
        {"sequence", &Row::sequence},
        {"img", &Row::img},
        {"price", &Row::price},
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
    },
};

const Bundle* bundleOf(int expansion) {
    // Built at the first call and kept until the program ends, so callers may hold on to the
    // pointers.
    static const std::map<int, Bundle> bundles = {
        {1009, {{451, 452, 453, energy_drink}, 10}},
        {1010, {{blue_card, yellow_card, purple_card}, 10}},
        // Shoes, clothes and a tool: for a doctor, then for a nurse.
        {1020, {{63101, 63201, 63401}, 1}},
        {1021, {{63101, 63201, 63301}, 1}},
        {1022, {{63100, 63200, 63400}, 1}},
        {1023, {{63100, 63200, 63300}, 1}},
        {1024, {{63105, 63205, 63405}, 1}},
        {1025, {{63105, 63205, 63305}, 1}},
    };
    const auto found = bundles.find(expansion);
    return found == bundles.end() ? nullptr : &found->second;
}

bool isOffered(const ExpansionRow& expansion, int hospital_level) {
    for (const EquipmentSets& set : sets) {
        if (expansion.id == set.doctor || expansion.id == set.nurse)
            return hospital_level >= set.from_level && hospital_level < set.below_level;
    }
    // An id in none of the sets has no limit of level.
    return true;
}
