/*
 * Finds what keeps a disease from being cured and takes the player to where that can be changed.
 * The lookup yields one lacking room type with its lack. The other function turns that into the
 * research window, the room itself or, failing both, an upgrade.
 */
#include "ui/progress/cure_ways.h"

#include <map>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/progress/better_rooms.h"
#include "app/progress/goals.h"
#include "app/views/patient_views.h"
#include "app/views/windows.h"
#include "data/patients.h"
#include "net/interfaces.h"
#include "ui/rooms/room_ways.h"

std::pair<int, RoomLack> lackBefore(int disease) {
    const bool has_come = firstLevelWith(disease) <= HospitalInfo::getInstance().getLevel();
    auto* const people = has_come ? Services::get<PatientActions>() : nullptr;
    const auto lacking = people ? people->lacking(disease) : std::map<int, RoomLack>();
    if (lacking.empty()) return {};
    // The map is sorted by room type, so of several lacking rooms the one with the lowest number
    // is taken.
    return *lacking.begin();
}

bool leadToCure(int disease) {
    const auto [room_type, lack] = lackBefore(disease);
    const auto* const row = DiseaseRow::get(disease);
    if (lacksResearch(lack)) {
        openWindow(DialogId::research);
    } else if (lack == RoomLack::room) {
        leadToRoom(room_type);
    } else if (row && bestUpgrade(row->heal)) {
        leadToUpgrade(row->heal);
    } else {
        return false;
    }
    return true;
}
