// Faults of the later chapters that a walkthrough meets only by chance.

#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"

namespace {

struct LastChaptersTest : GameTest {
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }

    // As a game that was quit just then would have saved them.
    static void saveAsReached(std::initializer_list<const char*> points) {
        for (const char* point : points) StoryLine::getInstance().addStoryPoint(point);
    }
};

TEST_F(LastChaptersTest, theAirPanelStaysSwitchedAndTheDuctsStayOpen) {
    options.storyJump = "CH37";
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("expect CH37_ZIVUZ_FADES_A\nwait"));
    saveAsReached({"BB_37_01@END"});
    ASSERT_TRUE(open("CREATIVE_HUB", "CH37"));
    InventorySystem::getInstance().addItem("PANEL_KEY", {});
    // The timer begins with the close-up shut, and again when it opens.
    ASSERT_TRUE(play("expect BB_37_02@END\nuse PANEL_KEY on cr_air_panel_item\nclose\nexpect BB_37_03@END\n"
                     "tap cr_cu_air_panel\nwait 4\ntap cr_switcher\nexpect BB_37_04@END\nwait 5"));
    InventorySystem::getInstance().addItem("PANEL_CODE", {});
    ASSERT_TRUE(play("expect DLG_CH37_D10@END\nwait"));
    EXPECT_EQ(profile().getSessionInt("CU_AIR_PANEL_STATE", 0), 9);

    saveAsReached({"DLG_CH37_D11@END", "CS_INTO_THE_VENTS@END"});
    ASSERT_TRUE(open("RAVODAVU_KEEP", "CH37"));
    EXPECT_TRUE(play("go MG_VENT_NAVIGATION"));
}

// The comic on the stairs hadn't been seen when the game stopped.
TEST_F(LastChaptersTest, theStairsLeadToTheTakedownUntilItHasHappened) {
    options.storyJump = "CH38";
    ASSERT_TRUE(start());
    saveAsReached({"DLG_CH38_D01@END", "Q_GUN@CHOICE", "DLG_CH38_D02A@END", "ZIVUZ_TAKE@CHOICE", "DLG_CH38_D03A_R@END"});
    ASSERT_TRUE(open("CORRIDOR", "CH38"));
    profile().setSessionBool("TELEPORTED_TO_CLUB", true);
    EXPECT_TRUE(play("tap cr_to_foyer\nexpect scene CLUB_ROOM\nexpect CS_DIRUZO_TAKEDOWN_Q_R@END"));
}

TEST_F(LastChaptersTest, theFloorGapAndTheWayDownOpenAfterAnInterruption) {
    inAnEarlierLife([&] {
        options.storyJump = "CH39";
        ASSERT_TRUE(start());
        ASSERT_TRUE(open("FOYER"));
        saveAsReached({"DLG_CH39_D03@END", "BB_39_01@END", "CS_TIME_TO_RUN_Q@END", "HO_OVERLOOK@TPL_4@COMPLETE"});
        ASSERT_TRUE(open("GOTHIC_ROOM", "CH39"));
        EXPECT_TRUE(play("tap cr_cu_floor_gap\nclose"));

        // No search has booked the comic: the room plays it.
        ASSERT_TRUE(open("OVERLOOK", "CH39"));
        ASSERT_TRUE(play("expect ZIVUZ@BLOCK_ID20@END\nwait"));
        profile().setSceneUnlock("RUINS", false);
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(profile().isSceneUnlock("RUINS"));
}

// Where leaving ends the chapter, the memories and their map only interrupt it.
TEST_F(LastChaptersTest, theMemoriesLeadBackToTheLastRoomOfAChapter) {
    options.storyJump = "CH39";
    ASSERT_TRUE(start());
    ASSERT_TRUE(open("FOYER"));
    saveAsReached({"CS_TIME_TO_RUN_Q@END", "HO_OVERLOOK@TPL_4@COMPLETE", "CS_WERE_HERE@END", "BB_39_03@END", "ZIVUZ@BLOCK_ID20@END"});
    ASSERT_TRUE(open("OVERLOOK", "CH39"));
    GuiManager::getInstance().openMemoriesMap();
    pass(3);
    EXPECT_EQ(profile().getCurrentChapterID(), "CH39");
    GuiManager::getInstance().closeMemoriesMap();
    ASSERT_TRUE(play("expect scene OVERLOOK\nwait\nmemory MEM_Q\nwait"));
    EXPECT_EQ(profile().getPreviousGamePartChapterID(), "CH39");
}

TEST_F(LastChaptersTest, theSuitcaseIsNotOfferedTwice) {
    options.storyJump = "CH40";
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("expect DLG_CH40_D01@END\nwait"));
    saveAsReached({"HAIRBRUSH_NEW@USED", "PURSE@USED"});
    ASSERT_TRUE(open("AQUA_ROOM", "CH40"));
    ASSERT_TRUE(play("wait 2\ntap cr_luggage_take\nexpect item CARLAS_LUGGAGE\nwait"));
    ASSERT_TRUE(open("AQUA_ROOM", "CH40"));
    EXPECT_FALSE(sight::innermost()->getCatcherEnabled("cr_luggage_take"));
}

TEST_F(LastChaptersTest, birdSaysGoodbyeAlsoToOneWhoTurnsToHerUnderTheText) {
    options.storyJump = "CH40";
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("expect DLG_CH40_D01@END\nwait"));
    saveAsReached({"LIE_ENDING@CHOICE", "DLG_CH40_D04@END", "DLG_CH40_D05@END", "CARLAS_LUGGAGE@USED", "DLG_CH40_D06@END"});
    player().ignoring = {"texts"};
    ASSERT_TRUE(open("TERRACE", "CH40"));
    ASSERT_TRUE(did(player().await("the text", [] { return sight::hud()->getBlackBar() != nullptr; })));
    pass(1);
    ASSERT_TRUE(player().tapNode(*sight::find("CHAR_BIRD")));
    pass(1);
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("DLG_CH40_D07_B1@START"));
    player().ignoring.clear();
    EXPECT_TRUE(play("tap CHAR_KAT CHAR_Q\nexpect DLG_CH40_D08@END"));
}

// As the menu can, by way of the memories.
TEST_F(LastChaptersTest, geniesMachineIsStillThereForOneWhoLeftInTheMiddleOfItsText) {
    options.storyJump = "CH29";
    ASSERT_TRUE(start());
    saveAsReached({"CS_OUT_COLD@END"});
    ASSERT_TRUE(open("RAVODAVU_KEEP", "CH29"));
    ASSERT_TRUE(play("expect DLG_CH29_D03@END\ntap cr_cu_treat_machine cr_all"));
    ASSERT_TRUE(did(player().await("its text", [] { return sight::hud()->getBlackBar() != nullptr; })));
    GameDirector::getInstance().getGameScene()->closeCurrentSession();
    ASSERT_TRUE(open("RAVODAVU_KEEP", "CH29"));
    EXPECT_TRUE(play("tap cr_cu_treat_machine cr_all\nexpect BB_29_01@END"));
}

} // namespace
