/*
 * Lets an Outlook live through an hour, then the hospital itself, and compares how many are cured
 * in each.
 */
#include "hospital/outlook.h"

#include <gtest/gtest.h>

#include "small_hospital.h"

using namespace hospital;

namespace {

// Each has its own luck, but it tells about what then happens.
TEST(Outlook, TellsWhatThenHappens) {
    SmallHospital small;
    small.hospital.conditions.level = 2;
    small.hire(Kind::nurse, small.build(99, {44, 30}));
    small.hire(Kind::doctor, small.build(100, {30, 44}));
    small.hire(Kind::nurse, small.build(200, {18, 30}));
    openArrivals(small.hospital, Hospital::normal);
    small.pass(60);
    Outlook outlook(small.hospital, 1);
    outlook.live(seconds(3600));
    ASSERT_TRUE(outlook.isOver());

    // The first 899 seconds of the same hour go uncounted; the 2700 that follow are three quarters
    // of it, hence the factor 0.75. A forecast of 40 allows 22 to 38 cures.
    small.pass(15 * 60 - 1);
    int cures = 0;
    for (const Left& one : only<Left>(small.pass(45 * 60))) cures += one.ending == cured;
    EXPECT_GT(cures, 10);
    EXPECT_NEAR(outlook.hour().cured * 0.75, cures, 8);
    EXPECT_GT(outlook.hour().learned, 0);
    EXPECT_GT(outlook.hour().coins, 0);
}

}  // namespace
