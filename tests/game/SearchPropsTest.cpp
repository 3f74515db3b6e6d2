#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

// What the props of the hidden-object rooms do when a player doesn't go the straight way.
class SearchProps : public GameTest {
protected:
    void SetUp() override {
        options.energy = 5'000;
        ASSERT_TRUE(start());
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
    }

    static HOSessionLogic& room() { return dynamic_cast<HOSessionLogic&>(*sight::session()->getSessionLogic()); }
    static int energy() { return InventorySystem::getInstance().getEnergy(); }

    static std::string firstPropHinted() {
        HOSessionLogic::Hints hints;
        room().generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(hints);
        return hints.empty() ? "" : hints.front().node->getName();
    }
};

TEST_F(SearchProps, aPaidStepIsKeptWhenThePlayerLeavesInTheMiddleOfIt) {
    const struct { const char *scene, *steps, *usedUp; } cases[] = {
        {"HO_KITCHEN", "tap cr_waffle_iron\ndrag cr_mist to anim_wafle", "cr_waffle_iron"},
        {"HO_DINING_HALL", "tap cr_tray_closed", "cr_tray_closed"},
        {"HO_DINING_HALL", "tap cr_cigarettes_closed", "cr_cigarettes_closed"},
        {"HO_DINING_HALL", "drag cr_jar to latte", "cr_jar"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.steps);
        ASSERT_TRUE(open(c.scene, "TPL_1"));
        const int before = energy();
        ASSERT_TRUE(play(c.steps));
        EXPECT_LT(energy(), before);
        room().teleportToScene("TEST_START", "DEFAULT");
        ASSERT_TRUE(play("expect scene TEST_START"));
        ASSERT_TRUE(open(c.scene, "TPL_1"));
        EXPECT_FALSE(room().getCatcherEnabled(c.usedUp));
        ASSERT_TRUE(open("TEST_START"));
    }
}

TEST_F(SearchProps, aHintPassesOverWhatIsDoneOrCannotBeDoneYet) {
    ASSERT_TRUE(open("HO_KITCHEN", "TPL_1"));
    EXPECT_EQ(firstPropHinted(), "cr_microvave_closed");
    ASSERT_TRUE(play("tap cr_microvave_closed\nwait 1"));
    EXPECT_EQ(firstPropHinted(), "burner");

    // Neither the fruit basket nor the green lamp is on the list yet.
    ASSERT_TRUE(open("HO_DINING_HALL", "TPL_1"));
    EXPECT_EQ(firstPropHinted(), "cr_cigarettes_closed");
    ASSERT_TRUE(open("PARLOR_HO", "TPL_1"));
    EXPECT_EQ(firstPropHinted(), "cr_door_left_closed");
}

TEST_F(SearchProps, withoutEnergyTheScrewdriverStaysInItsDrawer) {
    ASSERT_TRUE(open("PARLOR_HO", "TPL_2"));
    ASSERT_TRUE(play("tap cr_drawer_closed\nwait 1"));
    InventorySystem::getInstance().setEnergy(0, eEnergyOperationType::PAY_FOR_ENTER_HO);
    ASSERT_TRUE(play("drag cr_screwdriver to anim_dynamic\nwait 1"));
    EXPECT_FALSE(room().getNode("screwdriver_drag")->isVisible());
    EXPECT_FALSE(room().getCatcherEnabled("cr_cu_dynamic"));
}

TEST_F(SearchProps, theStudysLockKeepsItsBallsAndThePhotoIsPaidOnce) {
    ASSERT_TRUE(open("STUDY_HO", "TPL_1"));
    ASSERT_TRUE(play("tap cr_cu_magnetic\ntap cr_btn_3 cr_btn_1 cr_btn_2 cr_btn_2\nwait")); // the first is dark
    picture("study_lock");
    ASSERT_TRUE(open("TEST_START"));
    ASSERT_TRUE(open("STUDY_HO", "TPL_1"));
    ASSERT_TRUE(play("tap cr_cu_magnetic\ntap cr_btn_3 cr_btn_1 cr_btn_2 cr_btn_3 cr_btn_1"));
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("HIDDEN_STASH_UNLOCKED"));
    ASSERT_TRUE(play("tap cr_btn_2"));
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("HIDDEN_STASH_UNLOCKED"));
    pass(1);
    EXPECT_TRUE(sight::isInCloseup());
    EXPECT_TRUE(sight::session()->isLocksExists()) << "the balls have come to rest, but the closing text still shows";

    ASSERT_TRUE(play("tap cr_cu_hidden_stash\ndrag cr_photo_dragger to old_photo_2"));
    const int afterJoining = energy();
    room().closeCU();
    ASSERT_TRUE(play("tap cr_cu_hidden_stash\nwait 1"));
    picture("study_stash");
    EXPECT_TRUE(room().isHOGatharable("photo_whole"));
    EXPECT_EQ(energy(), afterJoining);
}

TEST_F(SearchProps, aTreasureIsTakenOnlyThroughTheLoupeWhichStaysWhereItIsLeft) {
    ASSERT_TRUE(open("STUDY_HO", "TPL_1"));
    ASSERT_TRUE(play("tap cr_cu_map\nwait\ntap cr_ship\nwait 1"));
    EXPECT_FALSE(room().isHOTaken("ship"));
    player().slide(std::array{sight::middleOf(*sight::find("loupe_eye")), sight::middleOf(*room().getCUNode("ship"))});
    ASSERT_TRUE(play("close\ntap cr_cu_map\nwait"));
    picture("study_chart");
    EXPECT_TRUE(play("find ship"));
}

} // namespace
