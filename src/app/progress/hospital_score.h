#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// The hospital's score: the game works it out for itself with every change that counts, and keeps it as the
// hospital's prestige. The server does the same, by the same rule.
class HospitalScore final : public SessionModule<HospitalScore> {
 public:
    // From then on it follows the record, the staff, the rooms and the devices.
    void begin();

    // Reckons it, as with every change.
    void hospitalGrade();

    // Whatever the books show may be another figure now.
    engine::Signal<> changed;

 private:
    std::vector<engine::Registration> listening_;
};
