/*
 * Compares what a hospital has with the first rooms and their staff, and collects the difference;
 * the sums over rooms and people then work on that result.
 */
#include "data/next_cure.h"

#include <algorithm>

#include "data/patients.h"
#include "data/rooms.h"
#include "data/workplaces.h"

long long NextCure::priceOfRooms() const {
    long long price = 0;
    for (const int type : rooms) price += RoomTypeRow::get(type)->need_money;
    return price;
}

int NextCure::headcount() const {
    int count = 0;
    for (const auto& [profession, number] : people) count += number;
    return count;
}

NextCure missingForNextCure(const RoomsAndStaff& there, int hospital_level, bool is_first) {
    std::set<int> rooms;
    for (const int type : there.rooms) rooms.insert(servesAs(type));
    // The very first cure never counts as possible already, so every first room that is absent
    // gets listed.
    const bool can_cure = !is_first && std::ranges::any_of(PatientRow::all(), [&](const PatientRow& patient) {
        const DiseaseRow& disease = *DiseaseRow::get(patient.disease);
        return patient.unlock_level <= hospital_level && rooms.contains(disease.heal) &&
               std::ranges::all_of(disease.lv, [&](int type) { return !type || rooms.contains(type); });
    });
    NextCure missing;
    std::map<int, int> needed;
    for (const int type : first_rooms) {
        if (!rooms.contains(type) && (type == desk_room || !can_cure)) missing.rooms.push_back(type);
        int& people = needed[RoomTypeRow::get(type)->employs];
        // Two first rooms with the same profession need 2 people for the first cure, but 1 later
        // on.
        people = is_first ? people + 1 : 1;
    }
    for (const auto& [profession, number] : needed) {
        const auto found = there.people.find(profession);
        const int lacking = number - (found == there.people.end() ? 0 : found->second);
        // A surplus is left out, so it can't offset another profession in headcount.
        if (lacking > 0) missing.people[profession] = lacking;
    }
    return missing;
}
