// Dead ends of chapters 6 to 9 that only a hasty player meets.

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"

namespace {

class SecondDayTest : public GameTest {
protected:
    [[nodiscard]] bool startIn(const char* chapter, const char* scene, std::initializer_list<const char*> points) {
        options.storyJump = chapter;
        if (!start()) return false;
        reach(points);
        return open(scene, chapter) && play("wait");
    }

    // Shuts the close-up while the next text is still showing.
    testing::AssertionResult closeWhileReading() {
        player().ignoring.insert("texts");
        const bool closed = player().await("a text", [] { return sight::hud()->getBlackBar(); }) && player().closeCloseup();
        player().ignoring.erase("texts");
        return did(closed && player().settle());
    }
};

TEST_F(SecondDayTest, lucasCanBeExaminedByOneWhoShutsTheCloseupAtEveryText) {
    ASSERT_TRUE(startIn("CH6", "FRIDGE", {"DLG_CH6_D02@END", "DLG_CH6_D03@END", "FOOD_SAMPLES@TAKEN"}));
    ASSERT_TRUE(play("tap cr_door_freezer cr_cu_lukas_clothes"));
    ASSERT_TRUE(closeWhileReading());
    ASSERT_TRUE(play("tap cr_cu_lukas_clothes cr_hand_left cr_hand_right"));
    ASSERT_TRUE(play("tap cr_napkin"));
    ASSERT_TRUE(closeWhileReading());
    EXPECT_TRUE(play("expect DLG_CH6_D05@END"));
}

TEST_F(SecondDayTest, lucassHandsAreOfferedThoughTheSecondTextEndedOutsideTheCloseup) {
    ASSERT_TRUE(startIn("CH6", "FRIDGE", {"DLG_CH6_D02@END", "DLG_CH6_D03@END", "FOOD_SAMPLES@TAKEN"}));
    ASSERT_TRUE(play("tap cr_door_freezer cr_cu_lukas_clothes"));
    ASSERT_TRUE(did(player().await("the first text to go", [] {
        return StoryLine::getInstance().isPointReached("BB_6_27@END") && !sight::hud()->getBlackBar();
    })));
    ASSERT_TRUE(closeWhileReading());
    EXPECT_TRUE(play("tap cr_cu_lukas_clothes cr_hand_left\nexpect BB_6_04@END"));
}

TEST_F(SecondDayTest, theGuardsCornerClosesOnceItIsSearched) {
    ASSERT_TRUE(startIn("CH7", "SECURITY", {"DLG_CH7_D11@END"}));
    ASSERT_TRUE(play("tap cr_folding_screen\nsearch HO_SECURITY\nexpect item BLACKJACK_CLUB"));
    EXPECT_FALSE(PlayerProfile::getInstance().isSceneUnlock("HO_SECURITY"));
    EXPECT_FALSE(sight::find("cr_ho_security"));
}

TEST_F(SecondDayTest, razoreHasGoneAheadThoughTheGameStoppedAsSheWasLeaving) {
    inAnEarlierLife([this] {
        ASSERT_TRUE(startIn("CH9", "MASTER_SUITE", {"DLG_CH9_D01@START", "SYRINGE@TAKEN", "DLG_CH9_D02@START", "DLG_CH9_D03@START", "CH9_RUB_BED_TCHD"}));
        player().answers.insert("RAZORE_FIRST");
        ASSERT_TRUE(did(player().await("the talk", [] { return StoryLine::getInstance().isPointReached("DLG_CH9_D04@END"); })));
        ASSERT_FALSE(StoryLine::getInstance().isPointReached("CH9_TO_DINING_HALL"));
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("CH9_TO_DINING_HALL"));
    EXPECT_FALSE(sight::find("c_razore_s1"));
}

TEST_F(SecondDayTest, theFirstMemoryOpensThoughThePhoneWasOutAsItsTimeCame) {
    options.data = "data"; // where the memories are the story's own
    options.storyJump = "CH9";
    ASSERT_TRUE(start());
    reach({"Q_FIRST@CHOICE", "SKETCHBOOK@TAKEN", "DLG_CH9_D06@END", "SKETCHBOOK@USED", "MIRACULUS_SKETCH@TAKEN", "DLG_CH9_D07@END"});
    ASSERT_TRUE(open("GREENHOUSE", "CH9"));
    player().ignoring.insert("phone");
    ASSERT_TRUE(did(player().await("a text", [] { return sight::hud()->getBlackBar(); }) && player().tapNode(*sight::find("btn_phone"))));
    ASSERT_TRUE(did(player().await("the last text to go", [] { return StoryLine::getInstance().isPointReached("BB_9_03@END"); })));
    game().pass(5);
    player().ignoring.erase("phone");
    EXPECT_TRUE(play("go BACKYARD"));
}

TEST_F(SecondDayTest, thePanelNamesQsErrandThoughDinnerIsStillToCome) {
    options.storyJump = "CH9";
    ASSERT_TRUE(start());
    reach({"CH9_RUB_BED_TCHD", "RAZORE_FIRST@CHOICE", "DLG_CH9_D04@END", "DLG_CH9_D10@END", "DLG_CH9_D05@END", "SKETCHBOOK@TAKEN", "BB_9_04@END"});
    EXPECT_THAT(QuestsManager::getInstance().getActiveContent().objectives, testing::ElementsAre("OBJECTIVE_9_2_7"));
}

TEST_F(SecondDayTest, nobodyGoesOutAfterDinnerAndWhoIsOutComesBack) {
    ASSERT_TRUE(startIn("CH9", "BACKYARD", {"RAZORE_FIRST@CHOICE", "BB_9_05@END", "BB_9_07@END", "YELLOW_TABLECLOTH@TAKEN", "CS_DINNER_PARTY_YELLOW@END",
                                            "DLG_CH9_D11@START", "DLG_CH9_D11@END", "DLG_CH9_D11_01@START", "DLG_CH9_D11_01@END"}));
    // A game of the time when the garden was shut then.
    PlayerProfile::getInstance().setSceneUnlock("GARDEN", false);
    PlayerProfile::getInstance().setSceneTeleportArrowVisible("GARDEN", false);
    ASSERT_TRUE(open("BACKYARD", "CH9") && play("wait"));
    EXPECT_TRUE(PlayerProfile::getInstance().isSceneTeleportArrowVisible("GARDEN"));

    ASSERT_TRUE(play("go GARDEN\ngo DINNING_HALL\nwait"));
    player().tapNode(*sight::session()->getTeleportsController()->getTeleportBySceneID("GARDEN"));
    pass(3);
    EXPECT_EQ(sight::sceneID(), "DINNING_HALL");
}

TEST_F(SecondDayTest, theTaskOfATalkThatBeginsAsOneComesInIsAnnounced) {
    ASSERT_TRUE(startIn("CH7", "CASTLE_SUITE", {"BB_7_08@END", "DLG_CH7_D01@END", "BB_7_03@START", "ICE_BAG_WITH_ICE@TAKEN", "DLG_CH7_D03@END"}));
    ASSERT_TRUE(play("go FOYER\nexpect DLG_CH7_D04@END"));
    EXPECT_TRUE(did(player().await("the task", [] {
        return sight::hud()->getElement<QuestsVisualisationOrderController>(MGE_QUESTS)->isAutoUpdateActive();
    })));
}

} // namespace
