/*
 * Gives a visited hospital patients of its own while it is on show. Once its level is known, each
 * step of its life tries to begin, until a desk and the rooms for at least one kind of patient are
 * available. From then on its conditions are overwritten whenever they are asked for, and leave()
 * puts everything back to the start.
 */
#include "app/visits/visited_patients.h"

#include <algorithm>
#include <map>
#include <set>

#include "app/life/on_show.h"
#include "data/care_rules.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "hospital/sources.h"

namespace {

// All that can be known: what the owner has found out doesn't matter here.
const std::map<int, int>& allResearch() {
    static const std::map<int, int> all = [] {
        std::map<int, int> highest;
        // Keeps the highest id for each room type: rows 3, 7 and 5 of one type leave 7.
        for (const auto& row : ResearchRow::all())
            highest[row.room_type] = std::max(highest[row.room_type], row.id);
        return highest;
    }();
    return all;
}

bool isTreatedIn(const std::set<int>& rooms, int disease) {
    for (int step = 1; step <= treatment_step; ++step) {
        // A step for which the disease names no room, type 0, is no obstacle.
        if (const int type = getTargetRoom(disease, step); type && !rooms.contains(type)) return false;
    }
    return true;
}

}  // namespace

VisitedPatients::VisitedPatients() {
    auto& on_show = OnShow::getInstance();
    listening_.push_back(on_show.asks.listen([this](hospital::Conditions& now) {
        if (!now.own && !kinds_.empty()) describe(now);
    }));
    listening_.push_back(on_show.lived.listen([this](hospital::Hospital& hospital) {
        if (!hospital.conditions.own && level_ && kinds_.empty()) begin(hospital);
    }));
}

void VisitedPatients::leave() {
    level_ = 0;
    kinds_.clear();
}

// Overrides what would hold patients back, so a visit depends neither on the tutorial nor on the
// owner's research, buffs or cars.
void VisitedPatients::describe(hospital::Conditions& now) const {
    constexpr int enough = 1000;
    now.level = level_;
    now.tutorial = now.guided = false;
    now.patients_may_come = true;
    now.flow = 1;
    now.quota = enough;
    now.home_patients = kinds_;
    now.research = allResearch();
    now.buffs.clear();
    now.cars = {};
}

void VisitedPatients::begin(hospital::Hospital& hospital) {
    std::set<int> rooms;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.isAvailable()) rooms.insert(room.type);
    }
    if (!rooms.contains(desk_room)) return;
    for (const OpenPatient& open : initPatient(level_)) {
        const auto* const kind = PatientRow::get(open.id);
        if (!kind || !isTreatedIn(rooms, kind->disease)) continue;
        kinds_.push_back(kind->id);
        hospital.diseases_met.push_back(kind->disease);
    }
    // With no kind found, the next step of time tries again, as more rooms may be available by
    // then.
    if (kinds_.empty()) return;
    // The conditions must hold the kinds before the first patients are let in.
    describe(hospital.conditions);
    letInEarlier(hospital);
}
