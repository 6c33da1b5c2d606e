#pragma once

#include <limits>
#include <optional>

#include "app/progress/better_rooms.h"

// Somebody who looks for work.
struct Applicant {
    int job = 0;  // a doctor (1) or a nurse (2)
    long long cost = 0;
    LearnedMore more;  // in the place where that is most
};

// Who would teach most for their price, and costs no more than this; nothing where nobody is worth it, or
// where the hospital may take on nobody else.
std::optional<Applicant> bestApplicant(long long money = std::numeric_limits<long long>::max());
