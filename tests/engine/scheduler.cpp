/*
 * Drives the scheduler by hand with advance(), so that no test depends on the clock. The
 * registrations that every(), once() and everyFrame() return are held in variables for as long as
 * the callbacks should run.
 */
#include "engine/scheduler.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

using engine::Registration;
using engine::Scheduler;

TEST(Scheduler, CallsOneIntervalAfterTheStartAndAtMostOnceAFrame) {
    Scheduler scheduler;
    int ticks = 0, once = 0, frames = 0;
    const auto tick = scheduler.every(0.1, [&] { ++ticks; });
    const auto later = scheduler.once(0.25, [&] { ++once; });
    const auto frame = scheduler.everyFrame([&](double) { ++frames; });
    // The total after each 0.05 s: the tick falls due at 0.1, 0.2 and 0.3, which are the second,
    // fourth and sixth frames.
    const int expectedTicks[] = {0, 1, 1, 2, 2, 3};
    for (int expected : expectedTicks) {
        scheduler.advance(0.05);
        EXPECT_EQ(ticks, expected);
    }
    EXPECT_EQ(once, 1);
    EXPECT_EQ(frames, 6);
    // Some fifty intervals pass in this one frame, yet the tick is called once: 3 becomes 4.
    scheduler.advance(5);
    EXPECT_EQ(ticks, 4);
}

TEST(Scheduler, CallbacksMayEndThemselvesAndOthersAndStartNewOnes) {
    Scheduler scheduler;
    std::string calls;
    Registration first, second, third;
    // The first second gives "a", which ends both timers before "b" has its turn; the next gives
    // "c". The callback still uses its captures after first.end(), so its function must live until
    // it returns.
    first = scheduler.every(1, [&] {
        calls += "a";
        second.end();
        first.end();
        third = scheduler.once(1, [&] { calls += "c"; });
    });
    second = scheduler.every(1, [&] { calls += "b"; });
    for (int i = 0; i < 4; ++i) scheduler.advance(1);
    EXPECT_EQ(calls, "ac");
    EXPECT_EQ(scheduler.count(), 0u);
}

TEST(Scheduler, ACallbackRemembersWhatItHasCounted) {
    Scheduler scheduler;
    int ticks = 0, frames = 0;
    // The count lives inside the callback. Calling a fresh copy each time would give 1 for ever.
    const auto tick = scheduler.every(1, [&, count = 0]() mutable { ticks = ++count; });
    const auto frame = scheduler.everyFrame([&, count = 0](double) mutable { frames = ++count; });
    for (int i = 0; i < 3; ++i) scheduler.advance(1);
    EXPECT_EQ(ticks, 3);
    EXPECT_EQ(frames, 3);
}

TEST(Scheduler, RegistrationsMayOutliveIt) {
    Registration registration;
    {
        Scheduler scheduler;
        registration = scheduler.every(1, [] {});
    }
    // Ending it now must not reach into the scheduler that is gone.
    registration.end();
}
