// How many patients are in the house before nobody else comes from the street. A large house is always full:
// so it is by this that the player has more of them, or fewer.
#pragma once

#include <algorithm>
#include <cmath>

#include "data/occasion_levels.h"
#include "data/patients.h"

// The house holds so many times the usual number: for who wants more patients, and for those of an emergency.
// Beginners have neither.
inline constexpr double most_patients = 1.45;

// At a pace of 1 it is the usual number, at 0.55 the most.
inline int crowdAt(int hospital_level, double pace = 1) {
    const auto* const flow = PatientFlowRow::of(hospital_level);
    if (!flow) return 0;
    const double usual = hospital_level < emergencies_from_level ? flow->max : flow->max / most_patients;
    return std::min(flow->max, static_cast<int>(std::lround(usual * (2 - pace))));
}
