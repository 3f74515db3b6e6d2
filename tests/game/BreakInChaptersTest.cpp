// Chapters 29 and 31, where the player does what no walkthrough does.

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

class BreakInChaptersTest : public GameTest {
protected:
    using Names = std::initializer_list<const char*>;

    // Jumps to the chapter, and opens the room as if the game had stopped there with these flags saved and these points reached.
    [[nodiscard]] bool resume(const std::string& chapter, const std::string& scene, Names flags, Names points) {
        options.storyJump = chapter;
        if (!start() || !did(player().settle()) || !open(scene, chapter) || !did(player().settle())) return false;
        for (const char* flag : flags) PlayerProfile::getInstance().setSessionBool(flag, true);
        reach(points);
        return open(scene, chapter);
    }

    static bool isReached(const char* point) { return StoryLine::getInstance().isPointReached(point); }

    static void setEnergy(int energy) {
        TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
        InventorySystem::getInstance().setEnergy(energy, eEnergyOperationType::SET_FROM_POINT);
    }
};

TEST_F(BreakInChaptersTest, theScanStopsWhenTheFingerSlipsOff) {
    ASSERT_TRUE(resume("CH29", "CONTROL_ROOM", {}, {"DLG_CH29_D12@END"}));
    ASSERT_TRUE(play("tap cr_cu_touchpad\nslide cr_hand_scanner 0.5,0.5 1.4,0.5"));
    pass(5);
    EXPECT_FALSE(isReached("CU_TOUCHPAD@END"));
    EXPECT_TRUE(play("hold cr_hand_scanner 3.5\nexpect DLG_CH29_D14@END"));
}

// The items for him are used where he stands.
TEST_F(BreakInChaptersTest, zivuzIsInWhicheverRoomRadozGoesOnWith) {
    ASSERT_TRUE(resume("CH29", "HALLWAY", {}, {"CS_OUT_COLD@END", "CS_SYSTEM_GOES_BEEP@END"}));
    for (const char* scene : {"LABORATORY", "RAVODAVU_KEEP", "LABORATORY", "RAVODAVU_KEEP"}) {
        ASSERT_TRUE(open(scene, "CH29") && did(player().settle()));
        EXPECT_TRUE(CharactersManager::getInstance().checkCharState("CHAR_ZIVUZ", scene, "CH29", "State1")) << scene;
    }
}

TEST_F(BreakInChaptersTest, theBinLetsGoOfThePlayerWhoCantPayForItsPhoto) {
    ASSERT_TRUE(resume("CH29", "LIVING_QUARTERS", {}, {"DLG_CH29_D20@END"}));
    ASSERT_TRUE(play("tap cr_cu_trash_bin cr_lid"));
    setEnergy(0);
    ASSERT_TRUE(play("expect BB_29_14@END"));
    pass(3);
    ASSERT_FALSE(isReached("CAMERA@TRASH_BIN_WITH_CHLOROFORM@END"));
    setEnergy(100);
    EXPECT_TRUE(play("close\ntap cr_cu_trash_bin\nexpect BB_29_15@END"));
}

TEST_F(BreakInChaptersTest, birdDoesntLeaveBehindAnotherCurtain) {
    ASSERT_TRUE(resume("CH29", "LIVING_QUARTERS", {}, {}));
    sessions::hud()->runSceneCurtain({"ANOTHER", 0.1f, 0, 0.1f});
    pass(2);
    EXPECT_FALSE(isReached("CH29_ZIVUZ_AND_BIRD_GONE"));
}

TEST_F(BreakInChaptersTest, theClothMayBeLeftWhileItsTextShows) {
    ASSERT_TRUE(resume("CH31", "LIBRARY", {"cr_cu_family_tree_E"}, {}));
    EXPECT_TRUE(play("tap cr_cu_family_tree cr_tablecloth\nexpect BB_31_07@START\nmind texts\nclose\nforget texts\nexpect BB_31_08@END"));
}

// The comic on the way to the next chapter's first room made it the room to go on in, before the last one had been left.
TEST_F(BreakInChaptersTest, theChapterChangesAlsoIfTheGameStoppedAsItsLastRoomFadedOut) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(resume("CH29", "HALLWAY", {}, {"DLG_CH29_D06@END", "DLG_CH29_D14@END", "CH29_ZIVUZ_AND_BIRD_GONE", "BB_29_09@END", "DLG_CH29_D21@END",
                                                    "CHLOROFORM@USED", "DLG_CH29_D22@END"}));
        TranstionCSManager::getInstance().addTransitionCS("ENTRANCE_HALL", "CH30", "CS_THE_VAULT", TranstionCSManager::TT_OPTIONAL);
        GameDirector::getInstance().openGameScene("ENTRANCE_HALL", "CH30", true);
        pass(0.1);
    });
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("go ENTRANCE_HALL\nexpect scene ENTRANCE_HALL"));
    EXPECT_EQ(PlayerProfile::getInstance().getCurrentChapterID(), "CH30");
}

} // namespace
