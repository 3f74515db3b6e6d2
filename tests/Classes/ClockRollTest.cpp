#include "Classes/Cutscenes/Transitions/ClockRoll.h"

#include <gtest/gtest.h>

TEST(ClockRoll, wheelsPassTheDigitsOfARealClock) {
    const struct { const char *time, *increase; ClockRoll::eTimeType wheel; std::vector<int> digits; } cases[] = {
        {"20:00", "05:00", ClockRoll::HOUR_UNITS, {1, 2, 3, 0, 1}},
        {"20:00", "05:00", ClockRoll::HOUR_TENS, {0}},
        {"20:00", "04:00", ClockRoll::HOUR_TENS, {0}},
        {"08:45", "00:30", ClockRoll::MINUTE_TENS, {5, 0, 1}},
        {"08:45", "00:04", ClockRoll::MINUTE_TENS, {}},
        {"noon", "", ClockRoll::MINUTE_UNITS, {}},
    };
    for (const auto& c : cases) EXPECT_EQ(ClockRoll(c.time, c.increase).digits(c.wheel, 2), c.digits) << c.time << " + " << c.increase;
}

TEST(ClockRoll, hurriedWheelsLeaveTurnsOutAndStillEndRight) {
    EXPECT_EQ(ClockRoll("08:00", "00:45").digits(ClockRoll::MINUTE_UNITS, 2).size(), 25u);
    EXPECT_EQ(ClockRoll("08:00", "00:45").digits(ClockRoll::MINUTE_UNITS, 2).back(), 5);
    EXPECT_EQ(ClockRoll("08:00", "24:00").digits(ClockRoll::HOUR_UNITS, 1).back(), 8);
}

TEST(ClockRoll, theQuarterItEndsOnIsCrossedButNotTheOneItStartsOn) {
    const auto crossings = ClockRoll("18:00", "12:00").crossings();
    ASSERT_EQ(crossings.size(), 2u);
    EXPECT_TRUE(crossings[0].isMidnight && !crossings[1].isMidnight);
    EXPECT_FLOAT_EQ(crossings[0].progress, 0.5f);
}
