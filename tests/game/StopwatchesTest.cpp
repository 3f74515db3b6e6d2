#include "Classes/Debug/DebugTimer.h"
#include "Classes/Debug/TimePeriodCounter.h"
#include "engine/core/Log.h"

#include <gmock/gmock.h>

TEST(Stopwatches, countFromTheirStartAndSaySoOnlyWhenAsked) {
    static std::vector<std::string> lines;
    engine::setLogReceiver([](std::string_view line) { lines.emplace_back(line); });
    const TimePeriodCounter sinceBoot, quiet("quiet", false), loud("loud", true);
    DebugTimer timer;
    timer.start("load ");
    timer.end();
    engine::setLogReceiver(nullptr);

    EXPECT_THAT(lines, testing::ElementsAre("loud start", testing::MatchesRegex("load [0-9]+\\.[0-9]{6}ms")));
    const int64_t milliseconds = quiet.getMilisec(), microseconds = quiet.getMicrosec(), nanoseconds = quiet.getNanosec();
    EXPECT_LE(milliseconds * 1000, microseconds);
    EXPECT_LE(microseconds * 1000, nanoseconds);
    EXPECT_LT(nanoseconds, sinceBoot.getNanosec());
}
