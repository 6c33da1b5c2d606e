#pragma once

#include <vector>

#include "engine/registration.h"
#include "hospital/hospital.h"

// A visited hospital has its patients too: they come, wait and are treated before the visitor's eyes. Its
// owner has others, and nobody else hears of these.
class VisitedPatients {
 public:
    VisitedPatients();

    // The level of the hospital on show is known.
    void come(int hospital_level) { level_ = hospital_level; }
    // Another one comes on show.
    void leave();

 private:
    void describe(hospital::Conditions& now) const;
    void begin(hospital::Hospital& hospital);

    int level_ = 0;
    // Those for whom there are all rooms; empty until the first have come.
    std::vector<int> kinds_;
    std::vector<engine::Registration> listening_;
};
