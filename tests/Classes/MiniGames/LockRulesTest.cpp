/*
 * Checks three puzzles: blocks that slide to a goal, two lines drawn as mirror images of each
 * other, and pages that snap to an angle. The block tests compare the field with its saved text,
 * in which blocks are numbered in the order they first appear. In the line tests lead pulls one
 * tip through a list of targets, and the other line follows by itself.
 */
#include "Classes/MiniGames/Locks/BlockField.h"
#include "Classes/MiniGames/Locks/MirroredLines.h"
#include "Classes/MiniGames/Papers/MGVentMaps.h"

#include <gmock/gmock.h>

namespace {

TEST(BlockField, aBlockStopsBeforeWallsBlocksAndEdges) {
    // Blocks move along their own length, here x downwards and the others sideways. A slide of 9
    // is longer than the field, so the obstacle decides where it ends: 00 first stops before x and
    // reaches the goal once x has moved down.
    BlockField field(5, "00*x@"
                        "*#*x*"
                        "yy***");
    field.slide(0, 9);
    field.slide(2, -1);
    EXPECT_EQ(field.saveFieldToStr(), "*001@*#*1*22***");
    field.slide(1, 9);
    EXPECT_FALSE(field.isOpen());
    field.slide(0, 9);
    EXPECT_EQ(field.saveFieldToStr(), "***00*#*1*22*1*");
    EXPECT_TRUE(field.isOpen());
}

TEST(BlockField, aGoalSurvivesBeingSavedUnderABlock) {
    const std::string initial = "00@"
                                "**1"
                                "**1";
    BlockField field(3, initial);
    field.slide(1, -1);
    EXPECT_FALSE(field.isOpen());
    // The save holds no @, because block 1 covers the goal, so the initial text must be passed in
    // as well to tell where it is.
    BlockField restored(3, initial, field.saveFieldToStr());
    restored.slide(1, 1);
    restored.slide(0, 1);
    EXPECT_TRUE(restored.isOpen());
    // A save of 4 cells doesn't fit a field of 9, and the field falls back to its initial state.
    EXPECT_EQ(BlockField(3, initial, "**00").saveFieldToStr(), initial);
}

// Points are 100 apart; blue enters at the bottom left.
class Lines : public testing::Test {
protected:
    using L = MirroredLines;

    // Answers how often it ran into a line.
    int lead(std::initializer_list<engine::Vec2> targets) {
        // The tip moves in small steps, so every target gets 100 calls, also after the tip has
        // arrived or been stopped. One collision must still count once.
        int hits = 0;
        for (const engine::Vec2& target : targets)
            for (int step = 0; step < 100; ++step) hits += lines.follow(target, 5, lines.getTip().distance(target) > 30);
        return hits;
    }

    L lines{4, 4,
            {{"", "", "", "sg_"}, {"eb_", "", "dg_", ""}, {"", "", "", "eg_"}, {"sb_", "db_", "", ""}},
            {.pitch = {100, 100}, .tolerance = 15, .gap = 5, .exitDepth = 40}};
};

TEST_F(Lines, anExitIsCompleteOnlyWithItsColourItsDotsAndAFullLine) {
    // The mirror turns the field half round, {x, y} to {300 - x, 300 - y}. This way reaches the
    // blue exit but leaves out the blue dot at {100, 0}.
    lead({{0, 200}, {-100, 200}});
    EXPECT_EQ(lines.getExitState(L::COLOR_BLUE), L::EXIT_WRONG);
    lines.clear();
    // Now both lines pass their dots, but at x = -35 the tip is 35 deep in the exit, short of
    // exitDepth 40, so the exit stays idle.
    lead({{100, 0}, {100, 100}, {0, 100}, {0, 200}, {-35, 200}});
    EXPECT_EQ(lines.getExitState(L::COLOR_BLUE), L::EXIT_IDLE);
    lead({{-100, 200}});
    EXPECT_TRUE(lines.isSolved());

    lines.clear();
    lead({{300, 0}, {300, 100}, {400, 100}});
    EXPECT_EQ(lines.getExitState(L::COLOR_GREEN), L::EXIT_WRONG);
}

TEST_F(Lines, aLineBumpsIntoItsMirrorImageAndIsTakenBackRoundCorners) {
    EXPECT_EQ(lead({{100, 0}, {100, 100}, {200, 100}, {200, 300}}), 1);
    // The mirror line has a corner at {200, 200}; the tip halts a gap of 5 below it.
    EXPECT_EQ(lines.getTip(), engine::Vec2(200, 195));
    EXPECT_TRUE(lines.hasAllDots(L::COLOR_BLUE));
    lead({{200, 100}, {100, 100}, {100, 0}, {0, 0}, {-200, 0}});
    EXPECT_EQ(lines.getPath().size(), 1u);
    EXPECT_EQ(lines.getTip(), engine::Vec2());
    EXPECT_FALSE(lines.hasAllDots(L::COLOR_BLUE));
}

TEST(VentMaps, aPageSnapsOnInTheDirectionItWasTurned) {
    // Past a rest by more than 20 the page goes on to the next: 115 is 25 beyond 90 and goes to
    // 180, while 105 is 15 beyond and falls back. Turned the other way, 65 goes to 0. With a step
    // of 0 the angle is left as it is.
    const struct { int angle; bool clockwise; int rest; } cases[] = {
        {115, true, 180}, {105, true, 90}, {65, false, 0}, {75, false, 90}, {-65, true, 0}, {-75, true, -90}, {-115, false, -180}, {-90, true, -90},
    };
    for (const auto& c : cases) EXPECT_EQ(MGVentMaps::snapAngle(c.angle, c.clockwise, 90, 20), c.rest) << c.angle;
    EXPECT_EQ(MGVentMaps::snapAngle(33, true, 0, 20), 33);
}

} // namespace
