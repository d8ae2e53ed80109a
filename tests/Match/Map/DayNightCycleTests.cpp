/*
 * Walks one full day through clock, darkness and sight, each step feeding the next. A day lasts
 * 480 seconds, so 20 seconds make an hour, counted from 14:00: 90 seconds give 14 + 4.5 = 18.5.
 * Time before the start reads as the start.
 */
#include <gtest/gtest.h>
#include <limits>

#include "Match/Map/DayNightCycle.h"

namespace Ordovan::Match::DayNightCycle {
namespace {

TEST(DayNightCycleTests, NightFallsAndPasses) {
    struct Moment {
        double Seconds;
        double Hour;
        double Darkness;
    };
    for (const Moment& moment :
         {Moment{-5, 14, 0}, Moment{0, 14, 0}, Moment{90, 18.5, 0}, Moment{110, 19.5, 0.5}, Moment{130, 20.5, 1},
          Moment{200, 0, 1}, Moment{300, 5, 1}, Moment{315, 5.75, 0.5}, Moment{330, 6.5, 0}, Moment{480, 14, 0}}) {
        const double hour = ClockHour(moment.Seconds);
        EXPECT_NEAR(hour, moment.Hour, 1e-9) << moment.Seconds;
        EXPECT_NEAR(DarknessAtHour(hour), moment.Darkness, 1e-9) << moment.Seconds;
        EXPECT_NEAR(UnitSightMultiplier(moment.Seconds), 1 - 0.2 * moment.Darkness, 1e-9) << moment.Seconds;
    }
    // Hours wrap round the day: 29.75 is 5.75 and -4.5 is 19.5, both half dark.
    EXPECT_NEAR(DarknessAtHour(29.75), 0.5, 1e-9);
    EXPECT_NEAR(DarknessAtHour(-4.5), 0.5, 1e-9);
    EXPECT_EQ(DarknessAtHour(std::numeric_limits<double>::quiet_NaN()), 0);
}

}  // namespace
}  // namespace Ordovan::Match::DayNightCycle
