#include "data/next_cure.h"

#include <algorithm>

#include "data/patients.h"
#include "data/rooms.h"
#include "data/workplaces.h"

NextCure missingForNextCure(int level, const std::set<int>& room_types, const std::set<int>& professions) {
    std::set<int> rooms;
    for (const int type : room_types) rooms.insert(servesAs(type));
    const bool can_cure = std::ranges::any_of(PatientRow::all(), [&](const PatientRow& patient) {
        const DiseaseRow& disease = *DiseaseRow::get(patient.disease);
        return patient.unlock_level <= level && rooms.contains(disease.heal) &&
               std::ranges::all_of(disease.lv, [&](int type) { return !type || rooms.contains(type); });
    });
    NextCure missing;
    for (const int type : first_rooms) {
        if (!rooms.contains(type) && (type == desk_room || !can_cure)) missing.rooms.push_back(type);
        const int profession = RoomTypeRow::get(type)->employs;
        if (!professions.contains(profession) && !std::ranges::count(missing.professions, profession))
            missing.professions.push_back(profession);
    }
    return missing;
}
