/*
 * Turns a count into the fill of a bar and a text, both capped at what is needed.
 */
#include "app/tally.h"

#include <algorithm>

#include "data/utils.h"

float Tally::percent() const {
    // Asked first, so that 0 of 0 gives 100 instead of a division by zero.
    if (isFull()) return 100;
    return 100 * static_cast<float>(now) / static_cast<float>(needed);
}

std::string Tally::words() const {
    if (needed <= 0) return "";
    const auto write = [this](std::int64_t number) {
        // Whole numbers are divided, so 4850 is written as 48 percent.
        return is_rate ? asPercent(number / 100) : formatNumber(number);
    };
    return write(std::min(now, needed)) + "/" + write(needed);
}
