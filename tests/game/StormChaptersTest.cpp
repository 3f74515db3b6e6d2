// Chapters 12 to 14, where the player or the game stops at a moment that no walkthrough does.

#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"

namespace {

class StormChaptersTest : public GameTest {
protected:
    using Names = std::initializer_list<const char*>;

    [[nodiscard]] bool jumpTo(const std::string& chapter) {
        options.storyJump = chapter;
        return start() && did(player().settle());
    }

    // As if the game had stopped there with these flags saved and these points reached.
    [[nodiscard]] bool resume(const std::string& scene, Names flags, Names points) {
        if (!open(scene, options.storyJump) || !did(player().settle())) return false;
        for (const char* flag : flags) PlayerProfile::getInstance().setSessionBool(flag, true);
        for (const char* point : points) StoryLine::getInstance().notifyStoryPointReached(point);
        return open(scene, options.storyJump);
    }
};

TEST_F(StormChaptersTest, theBagMayBeClosedWhileItsCuttingsAreRead) {
    ASSERT_TRUE(jumpTo("CH12"));
    ASSERT_TRUE(resume("CAVE_ROOM", {"BAG_OPENING", "BAG_OPENED", "FLASK_MOVING", "FLASK_MOVED"}, {"DLG_CH12_D08@END", "KEEP_GUN@CHOICE"}));
    ASSERT_TRUE(play("tap cr_cu_bag cr_newspaper_closed\nexpect BB_12_16@START\nmind texts\nclose\nforget texts"));
    ASSERT_FALSE(StoryLine::getInstance().isPointReached("BB_12_16@END"));
    EXPECT_TRUE(play("tap cr_cu_bag cr_newspaper_opened\nexpect CAMERA@FREDDIE_BAG@END"));
}

TEST_F(StormChaptersTest, theSearchForFreddieGoesOnWhereItStopped) {
    ASSERT_TRUE(jumpTo("CH13"));
    ASSERT_TRUE(resume("RUINS", {"LEFT_GRASS_MOVED", "RIGHT_GRASS_MOVED"}, {"DLG_CH13_D05_A@END", "DLG_CH13_D06_A@END"}));
    EXPECT_TRUE(play("expect DLG_CH13_D07_A@END"));

    ASSERT_TRUE(resume("ABANDONED_HOUSE", {"WELL_COMPLETED", "CAMERA_BLOOD_STAIN_END"},
                       {"CS_FREDDIE_DEAD_A@END", "DLG_CH13_D08_A@END", "DLG_CH13_D09_A@END", "DLG_CH13_D10_A@END", "ROPE@USED", "CS_FREDDIE_OUT_A@END"}));
    EXPECT_TRUE(play("expect BB_13_20@END"));
}

TEST_F(StormChaptersTest, qsLegAndTheStarshipsDoorAreFinishedAfterAStop) {
    ASSERT_TRUE(jumpTo("CH14"));
    ASSERT_TRUE(play("go DINNING_HALL\nexpect DLG_CH14_D01@END"));
    ASSERT_TRUE(resume("CLIFFSIDE", {"DOOR_OPENED"}, {}));
    EXPECT_TRUE(play("expect CH14_STARSHIP_DOOR_UNLOCKED"));

    ASSERT_TRUE(resume("DINNING_HALL", {"ANIM_PLASTER_1_USED", "ANIM_PLASTER_2_USED", "ANIM_PLASTER_3_USED", "ANIM_PLASTER_4_USED", "cr_cu_qs_leg_E"},
                       {"BANDAGES@USED", "PEROXIDE@USED", "DLG_CH14_D02@END"}));
    EXPECT_TRUE(play("tap cr_cu_qs_leg\nexpect DLG_CH14_D03@END"));
}

TEST_F(StormChaptersTest, chapter15WaitsForTheSketchToBePhotographed) {
    ASSERT_TRUE(jumpTo("CH14"));
    ASSERT_TRUE(resume("COURTYARD", {}, {"MG_BURNT_PICTURE@END"}));
    EXPECT_TRUE(play("go POOL_PATIO\nexpect chapter CH14"));
}

} // namespace
