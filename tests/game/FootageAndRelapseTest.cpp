// What the walkthroughs of chapters 4 and 5 are too quick or too well off to meet.

#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

class FootageAndRelapseTest : public GameTest {
protected:
    static void setEnergy(int energy) {
        TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
        InventorySystem::getInstance().setEnergy(energy, eEnergyOperationType::SET_FROM_POINT);
    }
};

TEST_F(FootageAndRelapseTest, theWardrobeMayBeClosedWhileTheJacketIsRemarkedOn) {
    options.storyJump = "CH4";
    ASSERT_TRUE(start("CAVE_ROOM", "CH4"));
    ASSERT_TRUE(play("tap cr_cu_cupboard cr_cu_cupboard cr_move_sport cr_move_jaket"));
    pass(1.5);
    player().pressBackKey();
    pass(0.5);
    ASSERT_FALSE(sight::isInCloseup());
    EXPECT_TRUE(play("wait 8\ntap cr_cu_cupboard cr_check_jaket\nexpect BB_4_5@END"));
}

TEST_F(FootageAndRelapseTest, theStudyWaitsUnlockedForAComicThatCantBePaid) {
    options.storyJump = "CH4";
    ASSERT_TRUE(start());
    reach({"NEED_CODE@CHOICE"});
    ASSERT_TRUE(open("STUDY", "CH4"));
    ASSERT_TRUE(open("CORRIDOR"));
    reach({"STUDY_HO@TPL_1@COMPLETE", "SECURITY_CODE@TAKEN"});
    setEnergy(0);
    player().ignoring.insert("interruptions");
    ASSERT_TRUE(open("STUDY", "CH4"));
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("CS_RAZORE_CONFRONT@START"));

    setEnergy(100);
    player().ignoring.clear();
    EXPECT_TRUE(play("expect BB_4_50@END\ngo CORRIDOR"));
}

TEST_F(FootageAndRelapseTest, aHesitantPlayerIsShownTheWayToAnswerZivuz) {
    TutorialsSystem& tutorials = TutorialsSystem::getInstance();
    options.storyJump = "CH5";
    launch();
    player().ignoring = {"messages", "phone"};
    ASSERT_TRUE(did(player().await("the tutorial", [&] { return tutorials.getRunningTutorialID() == "PHONE_MESSAGES"; })));

    const auto follow = [&](const char* hand, const char* target) {
        pass(6.5);
        picture(hand);
        const engine::Node* shown = sight::find(hand);
        ASSERT_TRUE(shown && shown->getOpacity() > 0) << hand;
        ASSERT_TRUE(sight::find(target)) << target;
        ASSERT_TRUE(player().tapNode(*sight::find(target))) << target;
    };
    follow("hand_anim_chats", "ZIVUZ");
    follow("hand_anim_type", "text_field");
    player().ignoring.clear();
    ASSERT_TRUE(play("expect BB_5_09@END"));
    EXPECT_TRUE(tutorials.isTutorialCompleted("PHONE_MESSAGES"));
}

TEST_F(FootageAndRelapseTest, aColourLockOpenedBeforeTheMessagesStaysOpen) {
    options.storyJump = "CH5";
    ASSERT_TRUE(start());
    reach({"ZIVUZ_MESSAGES_DLG_FINISHED", "CH5_COLOR_LOCK_CU_ENDED"});
    PlayerProfile::getInstance().setSceneUnlock("MASTER_SUITE", true);
    ASSERT_TRUE(open("STUDY", "CH5"));
    EXPECT_TRUE(PlayerProfile::getInstance().isSceneUnlock("MASTER_SUITE"));
}

TEST_F(FootageAndRelapseTest, aWrongColourEndsTheHint) {
    options.storyJump = "CH5";
    ASSERT_TRUE(start());
    reach({"ZIVUZ_MESSAGES_DLG_FINISHED"});
    ASSERT_TRUE(open("STUDY", "CH5"));
    ASSERT_TRUE(play("tap cr_cu_color_lock cr_s1 cr_s2\nhint 4_btn"));
    pass(1);
    player().tap("cr_s5");
    const engine::Node* ring = sight::find("hint_4_btn");
    EXPECT_TRUE(!ring || !ring->isVisible());
}

TEST_F(FootageAndRelapseTest, whoCannotAnswerZivuzIsStillOfferedTheEnergyBank) {
    options.storyJump = "CH5";
    launch();
    player().ignoring = {"messages", "phone", "WND_NO_ENERGY", "WND_ENERGY_BANK_INTRO"};
    ASSERT_TRUE(play("tap chats_list/ZIVUZ\nwait"));
    setEnergy(1);
    ASSERT_TRUE(play("tap text_field\nwait\nhold variant_tmp_btn 0.5\nwait\nback\ntap btn_exit\ngo STUDY"));
    setEnergy(100);
    ASSERT_TRUE(play("tap cr_cu_color_lock cr_s4 cr_s1 cr_s3"));
    EXPECT_TRUE(did(player().await("the bank", [] { return GuiManager::getInstance().isWindowOpen("WND_ENERGY_BANK_INTRO"); })));
}

} // namespace
