#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// The hospital's score: the game works it out for itself with every change that counts, and keeps it as the
// hospital's prestige. The server does the same, by the same rule.
class HospitalInfoStatistics final : public SessionModule<HospitalInfoStatistics> {
 public:
    // From then on it follows the record and the staff.
    void initHospitalInfoFunc();

    // A room, a device or a member of staff came, went or got better.
    void hospitalGrade();

    // Whatever the books show may be another figure now.
    engine::Signal<> changed;

 private:
    std::vector<engine::Registration> listening_;
};
