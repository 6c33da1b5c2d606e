#pragma once

#include <optional>

struct ResearchRow;

// What lets the hospital treat the most of those who come and can't be treated yet, in rooms that it has.
struct MissedResearch {
    const ResearchRow *reached, *next;
    double percent;  // so many more than now
};
// Nothing while another research is in work.
std::optional<MissedResearch> missedResearch();
