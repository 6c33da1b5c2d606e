// What a game reports of its hospital is numbered: the numbers grow, and tell when it happened.
#pragma once

#include <algorithm>
#include <cstdint>

inline constexpr std::int64_t reports_in_a_second = 1000;
// In seconds: what is told later isn't paid any more.
inline constexpr double longest_delay_of_a_report = 300;

// For something that happens at this time, in seconds since 1970.
constexpr std::int64_t nextReportNumber(std::int64_t last, std::int64_t now) {
    return std::max(last + 1, now * reports_in_a_second);
}

constexpr std::int64_t timeOfReport(std::int64_t number) {
    return number / reports_in_a_second;
}
