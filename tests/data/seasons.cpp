/*
 * Checks phaseOf to the second at the edges of a season: its first second belongs to it, its last
 * moment no longer does, and a time of grace may follow.
 */
#include "data/seasons.h"

#include <gtest/gtest.h>

TEST(Seasons, WhatWasCollectedCanBeSpentForSomeDays) {
    constexpr std::int64_t day = 24 * 60 * 60;
    constexpr SeasonTimes times{.begins = 100 * day, .ends = 110 * day};
    // The grace differs by season: Easter closes three days after its end, the party still has it
    // just before the seventh day is over, and red packets have none.
    struct {
        Season season;
        std::int64_t now;
        SeasonPhase phase;
    } constexpr cases[] = {
        {Season::easter, 100 * day - 1, SeasonPhase::closed},
        {Season::easter, 100 * day, SeasonPhase::running},
        {Season::easter, 110 * day - 1, SeasonPhase::running},
        {Season::easter, 110 * day, SeasonPhase::grace},
        {Season::easter, 113 * day, SeasonPhase::closed},
        {Season::party, 117 * day - 1, SeasonPhase::grace},
        {Season::red_packets, 110 * day, SeasonPhase::closed},
    };
    for (const auto& [season, now, phase] : cases) EXPECT_EQ(phaseOf(season, times, now), phase) << now;
    EXPECT_EQ(phaseOf(Season::summer, {}, 110 * day), SeasonPhase::closed);
}
