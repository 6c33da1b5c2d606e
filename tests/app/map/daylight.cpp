#include "app/map/daylight.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

// The light changes so slowly that nobody sees it happen, at midnight too. It never gets dark, and the halls
// are always the brightest place.
TEST(Daylight, ChangesSlowly) {
    constexpr double minute = 1 / 60.0, morning = 8, afternoon = 16;
    Sky before = Sky::at(24 - minute);
    for (double hour = 0; hour < 24; hour += minute) {
        const Sky now = Sky::at(hour);
        if (hour >= morning && hour <= afternoon) {
            EXPECT_EQ(now.halls, engine::Color{}) << hour;
            EXPECT_EQ(now.lamps, 0) << hour;
        }
        const auto [r, g, b, a] = now.outdoors;
        EXPECT_GT(std::min({r, g, b}), 130) << hour;
        EXPECT_LT(r + g + b, now.halls.r + now.halls.g + now.halls.b) << hour;
        EXPECT_LE(std::max({std::abs(r - before.outdoors.r), std::abs(g - before.outdoors.g),
                            std::abs(b - before.outdoors.b)}),
                  2)
            << hour;
        EXPECT_NEAR(now.lamps, before.lamps, 0.02) << hour;
        before = now;
    }
}
