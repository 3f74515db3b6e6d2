// Dead ends of chapters 2 and 3 that a walkthrough meets only by chance.

#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

using EarlyChaptersTest = GameTest;

TEST_F(EarlyChaptersTest, theStoryGoesOnFromAMapThatWasExplainedBefore) {
    options.storyJump = "CH2";
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialCompleted("MAP_EXPLANATION", true);
    EXPECT_TRUE(play("tap cr_cu_mirror_qr cr_qr_code cr_run_scan\nexpect BB_2_11@END"));
}

TEST_F(EarlyChaptersTest, aPinThatWasKeptIsSpentByTheTimeThatAJumpLeadsTo) {
    options.storyJump = "CH5 LEAVE_PIN";
    ASSERT_TRUE(start());
    EXPECT_EQ(InventorySystem::getInstance().getItemCount("GLOSSY_PIN"), 0);
}

TEST_F(EarlyChaptersTest, aSearchedShelfLeavesFreddieHisTaps) {
    options.storyJump = "CH1";
    ASSERT_TRUE(start());
    reach({"DLG_CH1_D5@END", "CS_ZIVUZ_WELCOME@END", "AQUARIUM_KEY@TAKEN", "CS_LUKAS_MURDER@END"});
    ASSERT_TRUE(open("FOYER", "CH1"));
    ASSERT_TRUE(play("search FOYER_SHELF_HO\nexpect item SATELLITE_PHONE"));
    reach({"BLANKET@TAKEN"});
    ASSERT_TRUE(open("FOYER", "CH1") && play("expect DLG_CH1_D7@END"));
    EXPECT_FALSE(sight::find("cr_ho_shelf"));
}

TEST_F(EarlyChaptersTest, whoComesFromTheChapterBeforeSeesTheArrowToTheBasement) {
    options.storyJump = "CH2";
    ASSERT_TRUE(start() && open("DINNING_HALL", "CH2"));
    PlayerProfile::getInstance().switchChapter("CH3", false, false, false, true);
    EXPECT_TRUE(PlayerProfile::getInstance().isSceneTeleportArrowVisible("BASEMENT_HALL"));
}

TEST_F(EarlyChaptersTest, theCliffsOpenThoughTheEagleWasCutShort) {
    options.storyJump = "CH3";
    ASSERT_TRUE(start());
    StoryLine::getInstance().notifyStoryPointReached("BIRD_SCARES");
    ASSERT_TRUE(open("COURTYARD", "CH3"));
    ASSERT_TRUE(play("expect BB_3_03@END\nwait"));
    EXPECT_TRUE(PlayerProfile::getInstance().isSceneUnlock("CLIFFSIDE"));
}

TEST_F(EarlyChaptersTest, whatTheDeskRevealedIsToldThoughTheGameStoppedAfterThePhotos) {
    options.storyJump = "CH3";
    ASSERT_TRUE(start());
    reach({"DLG_CH3_D16@END", "CAMERA@STUDY_EVIDENCES@END"});
    ASSERT_TRUE(open("STUDY", "CH3"));
    EXPECT_TRUE(play("expect BB_3_18@END"));
}

TEST_F(EarlyChaptersTest, teaThatWasBeingPouredIsThereAfterARestart) {
    inAnEarlierLife([&] {
        options.storyJump = "CH3";
        ASSERT_TRUE(start());
        StoryLine::getInstance().notifyStoryPointReached("DLG_CH3_D10@END");
        ASSERT_TRUE(open("KITCHEN", "CH3"));
        ASSERT_TRUE(play("tap cr_cu_make_tea cr_green_tea_case_1\n"
                         "drag cr_bag_green to saucer\n"
                         "drag cr_cup to saucer\n"
                         "drag cr_bag_green to saucer\n"
                         "tap cr_power cr_teapot"));
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(play("tap cr_cu_make_tea cr_finish\nexpect GREEN_TEA"));
}

} // namespace
