#include "data/expansions.h"

#include <limits>

namespace {

struct EquipmentSets {
    int doctor, nurse;
    int from_level, below_level;
};
constexpr int card_bag = 1010, car_box = 1026;
constexpr EquipmentSets sets[] = {
    {1020, 1021, 5, 40}, {1022, 1023, 40, 80}, {1024, 1025, 80, std::numeric_limits<int>::max()}};

}  // namespace

Table<vexa_table_expansion> vexa_table_expansion::table = {
    "expansion",
    {
        {"type", &Row::type},
        {"sequence", &Row::sequence},
        {"img", &Row::img},
        {"price", &Row::price},
        {"pricetype", &Row::pricetype, item_id},
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
    },
};

bool isMade(const vexa_table_expansion& expansion) {
    return isKept(expansion) || expansion.id == card_bag || expansion.id == car_box;
}

bool isOffered(const vexa_table_expansion& expansion, int hospital_level) {
    for (const EquipmentSets& set : sets) {
        if (expansion.id == set.doctor || expansion.id == set.nurse)
            return hospital_level >= set.from_level && hospital_level < set.below_level;
    }
    return true;
}
