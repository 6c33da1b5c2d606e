#pragma once

#include <optional>
#include <string>
#include <vector>

#include "hospital/happenings.h"

// What the player is told of what happens in the hospital: in a banner, or on the card of a disease that
// nobody has met before.
class HospitalNews {
 public:
    void hear(const hospital::Happening& happening);
    // Once a frame, one new disease at a time: the next card waits for the last one to be read.
    void showNewDisease();

 private:
    void mourn();

    // Each with the kind of patient that brought it.
    struct Disease {
        int m, model;
    };
    std::vector<Disease> new_diseases_;
    bool card_shown_ = false;
    double quiet_until_ = 0;
    std::optional<double> mourned_;  // when somebody was last
};
