#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <vector>

#include "data/leave_reason.h"
#include "hospital/hospital.h"

// Why a contest went no better: where its patients have lost their time, and why some of them left. Its card
// says what would help the next time (ui/patients/remedies.h).
class Setbacks {
 public:
    // Once a second.
    void watch(const hospital::Hospital& hospital, PatientEvent event);
    // Somebody has gone home uncured, or has died.
    void count(const hospital::Left& lost);

    struct Worst {
        // The event has ended meanwhile: no better hospital would have helped.
        bool cut_short = false;
        // For so many seconds patients slept, or stood behind one who did. Or else:
        int asleep = 0;
        LeaveReason why = LeaveReason::none;
        int room = 0;  // the type of the room for which they waited
        int disease = 0;
    };
    // Nothing when all went well. With too many lost, or more of them than are still there, what drove them
    // away weighs more than any waiting.
    std::optional<Worst> worst(bool too_many_lost, bool cut_short = false) const;

 private:
    // Where nobody works, another room is no help.
    Worst withStaff(Worst worst) const;

    int asleep_ = 0;
    std::size_t still_there_ = 0;
    std::map<int, int> waited_;    // in seconds, by the type of the room
    std::map<int, int> deserted_;  // the part of it in which one stood empty
    std::map<int, int> hopeless_;  // the same by the disease, which can't be cured here yet
    std::vector<Worst> lost_;
};
