// Faults of chapters 12 to 21 that a walkthrough meets only by chance.

#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"

namespace {

struct StormChaptersTest : GameTest {
    [[nodiscard]] bool startInCH19(const char* scene) {
        options.storyJump = "CH19";
        return start() && play("expect DLG_CH19_02@END") && open(scene, "CH19");
    }
};

TEST_F(StormChaptersTest, theComputerTakesAPasswordThatWasStillFlyingAsTheGameStopped) {
    inAnEarlierLife([&] {
        options.storyJump = "CH12";
        ASSERT_TRUE(start());
        reach({"DLG_CH12_D01@END", "BB_12_01@END", "BB_12_28@END"});
        ASSERT_TRUE(open("SECURITY", "CH12"));
        InventorySystem::getInstance().addReceivedItemID("STICKER");
        ASSERT_TRUE(InventorySystem::getInstance().takeItemFromReceivedItems("STICKER", {}));
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(play("use STICKER on cr_sticker_consumer\nexpect STICKER@USED"));
}

TEST_F(StormChaptersTest, aSafeThatWasUncoveredJustBeforeTheGameStoppedCanBeCracked) {
    options.storyJump = "CH12";
    ASSERT_TRUE(start());
    reach({"DLG_CH12_D07@END", "CH12_CU_OPN_PRT_SAFE_OPENED", "BB_12_34@END"});
    PlayerProfile::getInstance().setSceneUnlock("MG_CRACK_THE_SAFE", true);
    ASSERT_TRUE(open("SECURITY", "CH12"));
    EXPECT_TRUE(play("expect BB_12_39@END\ngo MG_CRACK_THE_SAFE"));
}

TEST_F(StormChaptersTest, thePanelNamesBothOrnamentsSinceEitherMayBeFoundFirst) {
    options.storyJump = "CH17";
    ASSERT_TRUE(start());
    reach({"CH17_TRAP_DOOR_REVEALED", "MG_HATCH_LOCK@END", "BB_17_64@END", "BB_17_05@END", "DLG_CH17_D12@END", "DLG_CH17_D03@END", "DLG_CH17_D04@END"});
    EXPECT_EQ(QuestsManager::getInstance().getActiveContent().objectives.size(), 2u);
}

// The comic on the way home hadn't been seen when the game stopped.
TEST_F(StormChaptersTest, theWayHomeLeadsIntoTheAmbushUntilItHasHappened) {
    options.storyJump = "CH14";
    ASSERT_TRUE(start());
    reach({"GIVE_GUN@CHOICE", "BB_13_20@END"});
    PlayerProfile::getInstance().setSceneUnlock("JUNGLE", true);
    ASSERT_TRUE(open("RUINS", "CH14"));
    PlayerProfile::getInstance().setSessionBool("TELEPORTED_TO_DH", true);
    EXPECT_TRUE(play("tap cr_to_jungle\nexpect scene DINNING_HALL\nexpect CS_JUMPING_OUT_BUSHES_B@END"));
}

TEST_F(StormChaptersTest, aKnifeThatWasWaitingToBeTakenIsNotHandedOverAgain) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(startInCH19("CASTLE_SUITE"));
        reach({"KAT_LATER@CHOICE", "BB_19_32@END", "BB_19_33@END", "BB_19_34@END", "HO_CASTLE_SUITE@TPL_2@COMPLETE", "BB_19_05@END", "BB_19_16@END"});
        PlayerProfile::getInstance().setSessionInt("KNIFE_STATE", 7);
        InventorySystem::getInstance().addReceivedItemID("ADMIRALS_KNIFE");
    });
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("expect item ADMIRALS_KNIFE\nexpect BB_19_07@END\nwait"));
    EXPECT_EQ(InventorySystem::getInstance().getItemCount("ADMIRALS_KNIFE"), 1);
}

TEST_F(StormChaptersTest, zivuzsDepartureIsReportedThoughTheGameStoppedBehindTheCurtain) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(startInCH19("COURTYARD"));
        reach({"DLG_CH19_03@END", "BB_19_01@END", "KAT_LATER@CHOICE", "DLG_CH19_04@END"});
        PlayerProfile::getInstance().setSessionBool("ZIVUZ_REMOVED", true);
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("CH19_ZIVUZ_GONE"));
}

} // namespace
