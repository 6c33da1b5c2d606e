// The events of the year, which bring something to collect and a shop for it. When each runs, the server
// says.
#pragma once

#include <array>
#include <cstdint>

#include "data/day.h"

enum class Season { summer, easter, mid_autumn, party, christmas, red_packets };
inline constexpr std::array all_seasons = {Season::summer, Season::easter,    Season::mid_autumn,
                                           Season::party,  Season::christmas, Season::red_packets};

// In seconds since 1970. At `ends` it is over; 0 for one that isn't known.
struct SeasonTimes {
    std::int64_t begins = 0, ends = 0;

    bool operator==(const SeasonTimes&) const = default;
};

// Nothing new is to be had in the days of grace, but what was collected can still be spent.
enum class SeasonPhase { closed, running, grace };

constexpr std::int64_t graceOf(Season season) {
    constexpr std::int64_t day = seconds_a_day;
    return season == Season::red_packets ? 0 : season == Season::party ? 7 * day : 3 * day;
}

constexpr SeasonPhase phaseOf(Season season, const SeasonTimes& times, std::int64_t now) {
    if (now < times.begins || now >= times.ends + graceOf(season)) return SeasonPhase::closed;
    return now < times.ends ? SeasonPhase::running : SeasonPhase::grace;
}
