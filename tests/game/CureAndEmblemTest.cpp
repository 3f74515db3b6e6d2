// Faults of chapters 22 to 25 that a walkthrough meets only by chance.

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

struct CureAndEmblemTest : GameTest {
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }

    static void drainEnergy() {
        TutorialsSystem::getInstance().setTutorialCompleted("NO_ENERGY", true);
        InventorySystem::getInstance().setEnergy(0, eEnergyOperationType::SET_BY_DEBUG);
    }

    // A jump to the chapter, and on to one of its rooms.
    bool visit(const std::string& chapter, const std::string& scene) {
        options.storyJump = chapter;
        return start() && play("wait") && open(scene, chapter);
    }

    // Opens the room again as if it had been left with these points and this saved value.
    bool reenter(const std::string& scene, std::initializer_list<const char*> points, const char* name, int value) {
        reach(points);
        profile().setSessionInt(name, value);
        return open(scene, options.storyJump);
    }
};

TEST_F(CureAndEmblemTest, theMixtureIsRemarkedOnEvenIfTheTextAboutTheCapWasCutShort) {
    ASSERT_TRUE(visit("CH22", "RUINS"));
    ASSERT_TRUE(reenter("RUINS", {"BB_22_06@END", "SECOND_VIAL@TAKEN"}, "MIXTURE_STATE", 6));
    EXPECT_TRUE(play("expect item ANTIDOTE_MIXTURE\nexpect BB_22_34@END"));
}

TEST_F(CureAndEmblemTest, aCapThatIsNotPaidForLetsTheRuinsPanAgain) {
    ASSERT_TRUE(visit("CH22", "RUINS"));
    ASSERT_TRUE(reenter("RUINS", {"BB_22_06@END", "BB_22_20@END", "SECOND_VIAL@TAKEN"}, "MIXTURE_STATE", 2));
    ASSERT_TRUE(play("wait"));
    // Once more, now that the starting windows are past.
    ASSERT_TRUE(open("RUINS", "CH22"));
    EXPECT_EQ(sight::hud()->getCurrentMainGuiViewState(), MGVS_CUSTOM);
    drainEnergy();
    ASSERT_TRUE(play("tap cr_bottle_cap\nwait"));
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("THE_CAP_OF_VIAL_OPENED"));
    EXPECT_FALSE(sight::session()->getSessionParallaxer()->isLocked());
}

TEST_F(CureAndEmblemTest, theCuttingsAreNotEnteredUnpaid) {
    ASSERT_TRUE(visit("CH22", "AQUA_ROOM"));
    ASSERT_TRUE(reenter("AQUA_ROOM", {"BB_22_16@END"}, "ENVELOPE_STATE", 3));
    ASSERT_TRUE(play("expect BB_22_18@END\ntap cr_cu_anonymous_note"));
    drainEnergy();
    EXPECT_TRUE(play("expect BB_22_04@END\nwait\nexpect scene AQUA_ROOM"));
    EXPECT_TRUE(profile().isSceneUnlock("MG_WORD_DROPS"));
    InventorySystem::getInstance().setEnergy(100, eEnergyOperationType::SET_BY_DEBUG);
    EXPECT_TRUE(play("tap cr_mg\nexpect scene MG_WORD_DROPS"));
}

TEST_F(CureAndEmblemTest, closingTheDeskOverTheTextAboutTheDiaryStillSendsForItsKey) {
    ASSERT_TRUE(visit("CH23", "FOREST"));
    ASSERT_TRUE(reenter("FOREST", {"DLG_CH23_02@END", "BB_23_10@END"}, "UPPER_BOX", 6));
    ASSERT_TRUE(play("tap cr_cu_forest_drawer\nwait"));
    ASSERT_TRUE(play("tap cr_diary_lock"));
    sight::session()->getSessionLogic()->closeCU();
    ASSERT_TRUE(did(player().await("the close-up to close", [] { return !sight::isInCloseup(); })));
    ASSERT_FALSE(StoryLine::getInstance().isPointReached("BB_23_11@END"));
    EXPECT_TRUE(play("expect BB_23_14@END"));
}

TEST_F(CureAndEmblemTest, theGreenhouseLetsOutWhoStoppedJustAfterTheMessages) {
    options.storyJump = "CH24";
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("expect BB_24_01@END"));
    reach({"CRACK_PHONE", "BB_24_10@END", "ZIVUZ@BLOCK_ID11@END"});
    ASSERT_TRUE(open("GREENHOUSE", "CH24"));
    EXPECT_TRUE(play("go BACKYARD"));
}

TEST_F(CureAndEmblemTest, aChiselThatArrivedDuringAStopIsNoticed) {
    ASSERT_TRUE(visit("CH25", "WINE_CELLAR"));
    ASSERT_TRUE(reenter("WINE_CELLAR", {"DLG_CH25_11@END", "DLG_CH25_09@END", "HO_WINE_CELLAR@TPL_3@COMPLETE", "CHISEL@TAKEN"}, "STATE", 3));
    EXPECT_TRUE(play("expect DLG_CH25_10@END"));
}

} // namespace
