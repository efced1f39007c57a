/*
 * Checks that PassTime() moves the date and the uptime alike and that two calls add up.
 */
#include "game/makers/PassTime.h"

#include <gtest/gtest.h>

TEST(PassTime, TheClocksGoOnFromThere) {
    const DateTime clock = DateTime::UtcNow();
    const Uptime uptime = Uptime::Now();
    for (int hours : {1, 2}) {
        PassTime(TimeSpan::FromSeconds(3600));
        for (const TimeSpan passed : {DateTime::UtcNow() - clock, Uptime::Now().time - uptime.time})
            EXPECT_NEAR(passed.TotalSeconds(), 3600 * hours, 30);
    }
    EXPECT_EQ(Uptime::Now().start, uptime.start); // the device has been on all the time
    // The clocks are global, so they are put back for the tests that follow.
    DateTime::SetClock(nullptr);
    Uptime::SetClock(nullptr);
}
