#pragma once

#include <cstdint>
#include <string>

// How far the player is with something that is counted: a quest, a part of a goal, an achievement.
struct Tally {
    std::int64_t now = 0, needed = 0;
    // Both are in hundredths of a percent.
    bool is_rate = false;

    bool isFull() const { return now >= needed; }
    // For a bar.
    float percent() const;
    // "12/25", or "48%/50%": never more than is needed. Empty when nothing is counted.
    std::string words() const;
};
