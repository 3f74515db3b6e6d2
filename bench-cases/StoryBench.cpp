/*
 * Checks that two things don't become slower with size: asking the story line for points when many
 * chapters are behind the player, and scrolling a list with many rows. Each case does the same
 * work on a large and a small example and compares the two, so the ratio should stay near 1.
 */
#include "bench-cases/Bench.h"

#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "tests/Classes/ProgressForTests.h"

namespace {

// Each chapter has 150 points. Asked are some of the first chapter, which lies furthest back, and some that nobody has reached.
const bench::Case storyPoints([] {
    struct Surroundings : ProfileSurroundings {
        // The profile gets its communicator from here, so progress goes to the test's object
        // instead of a real server.
        ServerCommunicator* getServerCommunicator() override { return &progress; }
        ProgressForTests progress;
    } surroundings;
    PlayerProfile& profile = PlayerProfile::getInstance();
    profile.setSurroundings(&surroundings);
    StoryLine& story = StoryLine::getInstance();
    const auto objectOf = [](int chapter, int number) { return "DLG_CH" + std::to_string(chapter) + "_D" + std::to_string(number); };
    std::vector<std::string> asked;
    // Every third number below 300 gives 100 points: the 50 below 150 are reached, the 50 from 150
    // on are not.
    for (int number = 0; number < 300; number += 3) asked.push_back(objectOf(1, number) + "@END");

    const auto askIn = [&](int lastChapter) {
        story.reset();
        for (int chapter = 1; chapter <= lastChapter; ++chapter) {
            BValue::Map states;
            // An object and its state make up a point: DLG_CH1_D3 with END is asked for as
            // DLG_CH1_D3@END.
            for (int number = 0; number < 150; ++number) states[objectOf(chapter, number)] = "END";
            story.updateStoryPoints("CH" + std::to_string(chapter), states);
        }
        profile.setCurrentChapter("CH" + std::to_string(lastChapter));
        // So often that filling the story doesn't count.
        for (int round = 0; round < 5000; ++round)
            for (const std::string& point : asked) bench::use(story.isPointReached(point));
    };
    bench::compare("asking for story points in chapter 40, beside chapter 1", 2, [&] { askIn(40); }, [&] { askIn(1); });
    story.reset();
    // The surroundings are local, so the profile, which lives on, must let go of them before they
    // end.
    profile.setSurroundings(nullptr);
});

const bench::Case longList([] {
    const auto listOf = [](int rows) {
        const auto list = VerticalContentReplacementScrollview::create();
        list->setContentSize({1000, 500});
        // At 100 for each row, five fit into the height of 500, however long the list is.
        list->setupScrollWithPanelsCount(rows, 100);
        return list;
    };
    const auto many = listOf(2000), few = listOf(20);
    // To and fro over ten rows in the middle.
    const auto scroll = [](VerticalContentReplacementScrollview& list) {
        const float middle = -list.getInnerContainerSize().height / 2;
        // The offset falls from 700 to -300 in 50 steps of 20 and rises again, so a new row comes
        // in at every fifth step. Even the list of 20 rows, 2,000 high, stays clear of its ends
        // with positions from -1300 to -300.
        for (int step = 0; step < 100000; ++step) list.setInnerContainerPosition({0, middle + static_cast<float>(std::abs(step % 100 - 50) * 20 - 300)});
    };
    bench::compare("scrolling a recycling list of 2,000 rows, beside one of 20", 1.5, [&] { scroll(*many); }, [&] { scroll(*few); });
});

} // namespace
