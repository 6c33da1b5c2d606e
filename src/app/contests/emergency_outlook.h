#pragma once

#include <optional>

#include "app/contests/setbacks.h"
#include "data/patients.h"
#include "hospital/outlook.h"

// How an emergency would go if it began now, for whoever wakes its patients and does nothing else for them: a
// copy of the hospital lives it in advance. So all that the player has prepared counts.
class EmergencyOutlook {
 public:
    EmergencyOutlook(const hospital::Hospital& present, const EmergencyRow& row, int kind);

    // Lives on by so many steps. Nothing is known before it is over.
    void live(hospital::Step steps);
    bool isOver() const;
    int cured() const { return cured_; }
    // What keeps it from going better.
    std::optional<Setbacks::Worst> worst() const { return setbacks_.worst(false); }

 private:
    hospital::Preview preview_;
    hospital::Step ends_;
    int expected_, cured_ = 0, gone_ = 0;
    Setbacks setbacks_;
};
