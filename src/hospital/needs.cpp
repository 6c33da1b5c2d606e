#include "hospital/needs.h"

#include <algorithm>

#include "data/devices.h"
#include "hospital/departures.h"

namespace hospital {

int changeFor(int row_id, int value) {
    const auto* const row = vexa_table_environment::get_data(row_id);
    for (std::size_t band = 0; row && band < row->min_data.size(); ++band) {
        if (row->min_data[band] <= value && value <= row->max_data[band]) return row->data_add_num[band];
    }
    return 0;
}

void tire(Hospital& hospital, const Person& member) {
    const Staff& staff = hospital.staff(member.id);
    const auto* const row = vexa_table_environment2::get_data(9103);
    const bool tireless = staff.kind->special_type == 1 ||
                          (staff.kind->special_type == 13 && staff.gear_level >= top_gear_level);
    if (row && !tireless) change(hospital, member, row->data_add_num[0], 0);
}

void change(Hospital& hospital, const Person& member, int hp, int morale) {
    Staff& staff = hospital.staff(member.id);
    staff.hp = std::clamp(staff.hp + hp, 0, staff.max_hp);
    staff.morale = std::clamp(staff.morale + morale, 0, staff.max_morale);
}

void feel(Hospital&) {}

}  // namespace hospital
