/*
 * Finds the disease that brings the most patients at the own hospital's level among those never
 * cured but curable now, and words the request to cure it. Nothing is kept between calls.
 */
#include "app/progress/untried_cure.h"

#include <map>

#include "app/life/on_show.h"
#include "app/progress/better_rooms.h"
#include "app/progress/disease_record.h"
#include "data/care_rules.h"
#include "data/lang.h"
#include "data/patients.h"
#include "hospital/hospital.h"

namespace {

bool canBeCured(const hospital::Hospital& hospital, int disease) {
    for (int step = 1; step <= treatment_step; ++step) {
        const int room = getTargetRoom(disease, step);
        // One locked room on the way is enough to refuse; a step without a room is passed over.
        if (room && isDiseaseLocked(room, disease, hospital.conditions.researchOf(room))) return false;
    }
    return expectedCureRate(disease).value_or(0) > 0;
}

}  // namespace

const PatientRow* untriedCure() {
    const auto* const hospital = OnShow::getInstance().own();
    const auto* const flow = hospital ? PatientFlowRow::of(hospital->conditions.level) : nullptr;
    if (!flow) return nullptr;
    std::map<int, int> shares;
    const PatientRow* most = nullptr;
    // The first share of 0 ends the list.
    for (std::size_t kind = 0; kind < flow->p.size() && flow->r[kind]; ++kind) {
        const auto* const patient = PatientRow::get(flow->p[kind]);
        if (!patient || DiseaseRecord::getInstance().cured(patient->disease)) continue;
        // Kinds with the same disease add up: A 30, B 40, then A 20 more makes A 50, which
        // overtakes B. On a tie the earlier one stays.
        const int share = shares[patient->disease] += flow->r[kind];
        if ((!most || share > shares[most->disease]) && canBeCured(*hospital, patient->disease))
            most = patient;
    }
    return most;
}

std::string askToCure(const PatientRow& untried) {
    constexpr int cure_one_first = 692605;
    return fillText(cure_one_first, getlang(DiseaseRow::get(untried.disease)->name));
}
