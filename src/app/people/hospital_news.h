#pragma once

#include <optional>
#include <string>
#include <vector>

#include "hospital/happenings.h"

// What the player is told of what happens in the hospital: in a banner, or on a card when it brings a
// disease that nobody has met before.
class HospitalNews {
 public:
    void hear(const hospital::Happening& happening);

 private:
    void mourn();

    std::optional<double> mourned_;  // when somebody was last
};
