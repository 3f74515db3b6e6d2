#include "Classes/Gui/GuiManager.h"
#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/skeleton/AnimationState.h"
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
    static void setEnergy(int amount) { InventorySystem::getInstance().setEnergy(amount, eEnergyOperationType::PAY_FOR_ENTER_HO); }
    static bool isHintLocked() {
        return !dynamic_cast<MainSessionGui&>(*GuiManager::getInstance().getMainGui()).getGuiElementLockNames(MGE_BTN_HINT).empty();
    }

    static std::string firstPropHinted() {
        HOSessionLogic::Hints hints;
        room().generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(hints);
        return hints.empty() ? "" : hints.front().node->getName();
    }
};

TEST_F(SearchProps, aPaidStepIsKeptWhenThePlayerLeavesInTheMiddleOfIt) {
    const struct { const char *scene, *steps, *usedUp; } cases[] = {
        {"HO_KITCHEN", "tap cr_waffle_iron\ndrag cr_mist to anim_wafle", "cr_waffle_iron"},
        {"HO_WORKSHOP", "drag cr_tv_controller to anim_tv", "cr_tv_controller"},
        {"HO_WORKSHOP", "drag cr_brain_dragger to anim_brain", "cr_brain_dragger"},
        {"HO_RAZORES_ROOM", "tap cr_cosmetic_bag", "cr_cosmetic_bag"},
        {"HO_RAZORES_ROOM", "drag cr_ballerina2 to anim_ballerina", "cr_ballerina2"},
        {"HO_WINE_CELLAR", "tap cr_small_stash\ndrag cr_crowbar_stash to small_stash", "cr_crowbar_stash"},
        {"HO_DINING_HALL", "tap cr_tray_closed", "cr_tray_closed"},
        {"HO_FOREST_SUITE", "drag cr_calendar_dragger to anim_calendar", "cr_calendar_dragger"},
        {"HO_CASTLE_SUITE", "drag cr_lever_arm_dragger to winch", "cr_lever_arm_dragger"},
        {"HO_DINING_HALL", "tap cr_cigarettes_closed", "cr_cigarettes_closed"},
        {"HO_DINING_HALL", "drag cr_jar to latte", "cr_jar"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.steps);
        ASSERT_TRUE(open(c.scene, "TPL_1"));
        const int before = energy();
        ASSERT_TRUE(play(c.steps));
        EXPECT_LT(energy(), before);
        EXPECT_FALSE(room().getCatcherEnabled(c.usedUp)) << "it could be paid for again";
        room().teleportToScene("TEST_START", "DEFAULT");
        ASSERT_TRUE(play("expect scene TEST_START"));
        ASSERT_TRUE(open(c.scene, "TPL_1"));
        EXPECT_FALSE(room().getCatcherEnabled(c.usedUp));
        ASSERT_TRUE(open("TEST_START"));
    }
}

TEST_F(SearchProps, whatAnotherTemplateHasSavedNeitherTouchesDecoysNorIsInTheWay) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    const auto reopen = [this](const char* scene, const char* id) { return open("TEST_START") && open(scene, id); };
    const struct { const char *scene, *id, *saved, *isSeen; } cases[] = {
        {"HO_FRIDGE", "TPL_2", "EGG_1_GATHERED", "egg_1"},
        {"HO_RAZORES_ROOM", "TPL_2", "BALLERINA_BUILT", "ballerina2"},
        {"HO_CASTLE_SUITE", "TPL_1", "JUG_GATHERED", "jug"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.scene);
        ASSERT_TRUE(open(c.scene, c.id));
        profile.setSessionBool(c.saved, true);
        ASSERT_TRUE(reopen(c.scene, c.id));
        EXPECT_TRUE(room().getNode(c.isSeen)->isVisible());
        EXPECT_TRUE(profile.getSessionBool(c.saved, false));
    }

    constexpr int taken = 6;
    ASSERT_TRUE(open("HO_RAVODAVU_KEEP", "TPL_3"));
    profile.setSessionInt("CARROT_PUZZLE_STATE", taken);
    ASSERT_TRUE(reopen("HO_RAVODAVU_KEEP", "TPL_3"));
    EXPECT_TRUE(room().isHOGatharable("carrot"));
}

TEST_F(SearchProps, whatATemplateDoesWithoutIsLeftToTheOthersThatShareWhatIsSaved) {
    const struct { const char *scene, *id, *saved; } cases[] = {
        {"HO_WINE_CELLAR", "TPL_1", "CONE_MOVED"}, {"STUDY_HO", "TPL_4", "HEART_SHAPED_BOX_OPENED"}, {"STUDY_HO", "TPL_1", "PHOTO_MERGED"},
        {"HO_GOTHIC_SUITE", "MEM_DIRUZO", "MIRROR_ROTATED"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.saved);
        ASSERT_TRUE(open(c.scene, c.id));
        EXPECT_FALSE(PlayerProfile::getInstance().getSessionBool(c.saved, false));
        ASSERT_TRUE(open("TEST_START"));
    }
}

TEST_F(SearchProps, whatStandsOpenOrShutPlaysOnceAndWhatIdlesGoesOn) {
    const struct { const char *scene, *skeleton; bool looped; } cases[] = {
        {"PARLOR_HO", "anim_door_left", false},     {"PARLOR_HO", "anim_turntable", true}, {"RADOZ_BAGGAGE_HO", "anim_net_zip", false},
        {"FOYER_SHELF_HO", "anim_jar", false},      {"HO_KITCHEN", "anim_wafle", false},   {"HO_KITCHEN", "anim_door", true},
        {"HO_STARSHIP_SUITE", "anim_books", false}, {"HO_FRIDGE", "anim_egg", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.skeleton);
        ASSERT_TRUE(open(c.scene, "TPL_1"));
        const auto* skeleton = room().nodeOf<BSpineAnimation>(c.skeleton);
        ASSERT_TRUE(skeleton && skeleton->getCurrent(0));
        EXPECT_EQ(skeleton->getCurrent(0)->isLooped(), c.looped);
        ASSERT_TRUE(open("TEST_START"));
    }
}

TEST_F(SearchProps, whatCoversSomethingIsLeftToTheView) {
    ASSERT_TRUE(open("HO_RAZORES_ROOM", "TPL_2"));
    ASSERT_TRUE(play("tap cr_door_left_close\nwait"));
    EXPECT_TRUE(room().getNode("first_aid_kit_open")->isVisible()) << "the shut door covers it";

    // There the hoodie on the bag is a decoy, which nobody can take away.
    ASSERT_TRUE(open("HO_SECURITY", "TPL_3"));
    room().setCatcherEnabled("cr_bag_open", true);
    ASSERT_TRUE(open("TEST_START") && open("HO_SECURITY", "TPL_3"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_bag_open"));
}

TEST_F(SearchProps, aSecondTapOnThePurseIsFreeAndDoesNotGetThroughToWhatIsInIt) {
    ASSERT_TRUE(open("RADOZ_BAGGAGE_HO", "TPL_2"));
    ASSERT_TRUE(play("find photo sunglasses\ntap cr_purse_closed"));
    const int before = energy();
    ASSERT_TRUE(play("tap cr_purse_closed"));
    EXPECT_FALSE(room().getCU());
    EXPECT_EQ(energy(), before);
    EXPECT_TRUE(play("wait 1\ntap cr_cu_purse"));
}

TEST_F(SearchProps, anEmptyBoxHasNoKeyToLift) {
    ASSERT_TRUE(open("HO_CAVERN", "TPL_1"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_key_dragger"));
    ASSERT_TRUE(open("HO_CAVERN", "TPL_2"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_key_dragger"));
}

TEST_F(SearchProps, theCastlesGateKeepsThingsFromTheFireUntilItIsRaised) {
    ASSERT_TRUE(open("HO_CASTLE_SUITE", "TPL_2"));
    const int before = energy();
    ASSERT_TRUE(play("drag cr_shovel_1_dragger to fireplace\nwait\ndrag cr_letter_dragger to fireplace\nwait"));
    EXPECT_EQ(energy(), before);
    ASSERT_TRUE(play("drag cr_letter_dragger to candle\nwait 2"));
    EXPECT_TRUE(room().isHOGatharable("secret_letter"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_castle_gate_opened"));

    ASSERT_TRUE(play("tap cr_castle_gate_closed\nwait 1\ndrag cr_shovel_1_dragger to fireplace\nwait 1\ntap cr_castle_gate_opened\nwait 1"));
    EXPECT_FALSE(room().isHOGatharable("angel")) << "the shovel is in the gate's way";
    EXPECT_EQ(firstPropHinted(), "cr_shovel_2_dragger");

    ASSERT_TRUE(open("HO_CASTLE_SUITE", "TPL_4"));
    ASSERT_TRUE(play("drag cr_letter_dragger to fireplace\nwait 2"));
    EXPECT_TRUE(room().isHOGatharable("secret_letter"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_castle_gate_opened"));
}

TEST_F(SearchProps, theOverlookAsksForLightFirstAndNothingSticksWithoutEnergy) {
    ASSERT_TRUE(open("HO_OVERLOOK", "TPL_1"));
    HOSessionLogic::Hints hints;
    room().generateHintsDataToVisualization(hints);
    ASSERT_EQ(hints.size(), 1u);
    EXPECT_EQ(hints.front().node->getName(), "cr_light_turn_on");

    ASSERT_TRUE(open("HO_OVERLOOK", "TPL_2"));
    const int before = energy();
    ASSERT_TRUE(play("tap cr_cu_wood_box\ndrag cr_key_heart_1 to cr_lock_bbt\nwait 2"));
    EXPECT_EQ(energy(), before);
    EXPECT_TRUE(room().getCUNode("key_heart_1")->isVisible());
    EXPECT_FALSE(room().isHOGatharable("wheel"));

    setEnergy(0);
    ASSERT_TRUE(play("drag cr_key_club_3 to cr_lock_bbt\nwait 1"));
    EXPECT_TRUE(room().getCUNode("key_club_3")->isVisible());
    ASSERT_TRUE(play("tap cr_cu_rotating_organizer\ntap cr_rag_on\nwait 1"));
    EXPECT_FALSE(room().isHOGatharable("scissors"));
    EXPECT_TRUE(play("tap cr_rotate_up\nwait 1"));
    EXPECT_TRUE(room().isHOGatharable("eraser"));
}

TEST_F(SearchProps, theForestsTwoBooksAreApartAndItsCapIsPaidOnce) {
    ASSERT_TRUE(open("HO_FOREST_SUITE", "TPL_1"));
    ASSERT_TRUE(play("tap cr_book_pulled_out\nwait 1\ntap cr_cu_book\nwait"));
    EXPECT_FALSE(room().isHOGatharable("flamingo"));
    ASSERT_TRUE(play("tap cr_book_closed"));
    EXPECT_TRUE(isHintLocked());
    room().teleportToScene("TEST_START", "DEFAULT");
    ASSERT_TRUE(play("expect scene TEST_START"));
    EXPECT_FALSE(isHintLocked());

    ASSERT_TRUE(open("HO_FOREST_SUITE", "TPL_3"));
    const int before = energy();
    ASSERT_TRUE(play("tap cr_cu_balls\nslide cr_cap_swipe 0.17,0.75 0.5,0.75\nwait"));
    const int afterFirstMove = energy();
    EXPECT_LT(afterFirstMove, before);
    // The butterfly is blocked, and the snake steps aside.
    ASSERT_TRUE(play("slide cr_cap_swipe 0.83,0.75 0.5,0.75\nwait\nslide cr_cap_swipe 0.5,0.75 0.5,0.25\nwait\nclose\ntap cr_cu_balls\nwait"));
    EXPECT_EQ(room().getCUNodePos("loc2_b"), engine::Vec2(860, 700));
    EXPECT_EQ(room().getCUNodePos("loc1_s"), engine::Vec2(560, 400));
    EXPECT_EQ(energy(), afterFirstMove);
}

TEST_F(SearchProps, theGeneratorTakesItsStepsInOrderAndFreesTheHintButton) {
    ASSERT_TRUE(open("HO_LIGHTHOUSE", "TPL_2"));
    const int before = energy();
    ASSERT_TRUE(play("drag cr_can_dragger to anim_oil_can\nwait\ntap cr_cu_generator\ntap cr_ignition\nwait 1"));
    EXPECT_EQ(energy(), before);
    ASSERT_TRUE(play("drag cr_funnel_dragger to anim_oil_can\nwait 1\ndrag cr_can_dragger to anim_oil_can\nwait 1\ntap cr_cu_generator\ntap cr_ignition"));
    EXPECT_TRUE(isHintLocked());
    room().closeCU();
    pass(2);
    EXPECT_FALSE(isHintLocked());
    ASSERT_TRUE(play("tap cr_cu_generator\nexpect BB_16_HO_05@END\nfind 110"));

    ASSERT_TRUE(open("HO_LIGHTHOUSE", "TPL_4"));
    EXPECT_FALSE(room().isHOGatharable("fan"));
    ASSERT_TRUE(play("tap cr_flashlight"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_flashlight")) << "it would be paid again while the dark fades";
    EXPECT_TRUE(room().isHOGatharable("fan"));
    EXPECT_FALSE(room().isHOGatharable("green_house"));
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
    setEnergy(0);
    ASSERT_TRUE(play("drag cr_screwdriver to anim_dynamic\nwait 1"));
    EXPECT_FALSE(room().getNode("screwdriver_drag")->isVisible());
    EXPECT_FALSE(room().getCatcherEnabled("cr_cu_dynamic"));
}

TEST_F(SearchProps, theTabletIsUnlockedOnceAndTheHintGoesOnToTheDrawer) {
    ASSERT_TRUE(open("HO_SECURITY", "TPL_3"));
    ASSERT_TRUE(play("tap cr_laptop_open cr_laptop_unlock"));
    ASSERT_TRUE(open("TEST_START"));
    ASSERT_TRUE(open("HO_SECURITY", "TPL_3"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_laptop_unlock"));
    EXPECT_EQ(firstPropHinted(), "cr_under_open");
}

TEST_F(SearchProps, withoutEnergyTheFreeDoorsOfTheDressingTableStillOpen) {
    ASSERT_TRUE(open("HO_RAZORES_ROOM", "TPL_1"));
    InventorySystem::getInstance().setEnergy(0, eEnergyOperationType::PAY_FOR_ENTER_HO);
    ASSERT_TRUE(play("tap cr_door_right\nwait 1"));
    EXPECT_TRUE(room().isHOGatharable("curling_iron"));
    EXPECT_EQ(firstPropHinted(), "cr_mirror");
    ASSERT_TRUE(play("drag cr_ballerina2 to anim_ballerina\nwait 1"));
    EXPECT_FALSE(room().isHOGatharable("ballerina"));
    EXPECT_TRUE(room().getNode("ballerina2")->isVisible());
}

TEST_F(SearchProps, theWrecksDisplayCountsTheSpigotsThatAreRight) {
    ASSERT_TRUE(open("HO_UNDERWATER", "TPL_1"));
    ASSERT_TRUE(play("tap cr_crab\nwait 1\ntap cr_tech_open cr_cu_technical_comp\nwait"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_shell"));
    picture("wreck_spigots");
    const std::pair<std::string, const char*> turns[] = {{"3", "0"}, {"3", "1"}, {"0", "2"}, {"1", "3"}, {"2", "four"}, {"0", "3"}};
    for (const auto& [spigot, shown] : turns) {
        ASSERT_TRUE(play("tap cr_spigot_" + spigot + "\nwait"));
        for (const std::string reading : {"0", "1", "2", "3", "four"}) EXPECT_EQ(room().getCUNode(reading)->isVisible(), reading == shown) << reading;
    }
    EXPECT_FALSE(room().isHOGatharable("four"));
}

TEST_F(SearchProps, theTurtleComesBackToItsFossil) {
    ASSERT_TRUE(open("HO_BEACH", "TPL_3"));
    ASSERT_TRUE(play("tap cr_cu_cave cr_turtle_outside\nwait 1"));
    EXPECT_TRUE(room().isHOGatharable("fossil"));
    picture("beach_cave");
    pass(7);
    EXPECT_FALSE(room().isHOGatharable("fossil"));
    ASSERT_TRUE(play("tap cr_turtle_outside\nclose\ntap cr_cu_cave\nwait 1"));
    EXPECT_FALSE(room().isHOGatharable("fossil"));
}

TEST_F(SearchProps, aShapeFitsOnlyItsOwnLockAndTheLoupeFollowsItsCloseup) {
    ASSERT_TRUE(open("HO_SAFARI", "TPL_1"));
    const int before = energy();
    ASSERT_TRUE(play("drag cr_blue_drag to anim_square\nwait 1"));
    EXPECT_EQ(energy(), before);
    EXPECT_TRUE(room().getNode("blue_balloon")->isVisible());

    ASSERT_TRUE(open("HO_SAFARI", "TPL_3"));
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(play("tap cr_cu_organizer\nwait"));
        EXPECT_FALSE(room().isHOGatharable("flower_2"));
        ASSERT_TRUE(play("drag cr_magnifier_drag to amber\nwait 1"));
        EXPECT_TRUE(room().isHOGatharable("flower_2"));
        const engine::Node* enlarged = room().getCUNode("magnifier_drag/clipping/background/amber");
        EXPECT_LT(sight::middleOf(*enlarged).distance(sight::middleOf(*room().getCUNode("amber"))), 2);
        picture("safari_loupe");
        ASSERT_TRUE(play("close"));
    }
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
