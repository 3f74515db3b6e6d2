#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Hud/Buttons/InfoBadge.h"
#include "Classes/Hud/Buttons/TimeBoostButton.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Story/StoryLine.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"

#include <rapidjson/document.h>

namespace {

class HudButtonsTest : public GameTest {
protected:
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static GuiManager& gui() { return GuiManager::getInstance(); }
    template <class Class = engine::Node> static Class& element(eMainGuiElementID id) { return dynamic_cast<Class&>(*sight::hud()->getGuiElement(id)); }
    static std::string text(eMainGuiElementID id, const char* path) { return NodeHelper::getChild<engine::Label>(path, &element(id))->getString(); }
    static std::string hintCount() { return text(MGE_BTN_HINT, "hint_count|lbl_hint_count"); }

    [[nodiscard]] bool startWithHints() {
        if (!start()) return false;
        StoryLine::getInstance().notifyStoryPointReached("HINT_BTN_UNLOCK");
        return did(player().settle());
    }
    bool awaitWindow(const std::string& id, bool open) {
        return game().passUntil([&] { return gui().isWindowOpen(id) == open && !gui().isWindowActionRunning(); }, 3);
    }
};

TEST_F(HudButtonsTest, theHintButtonCountsAndTakesNoPressWhileItReloads) {
    ASSERT_TRUE(startWithHints());
    struct Presses : MainSessionGuiListener {
        void onHintButtonPressed() override { ++count; }
        int count = 0;
    } presses;
    sight::hud()->addMainGuiListener(&presses);
    const engine::Vec2 button = sight::hud()->getHintBtnWorldPos();

    ASSERT_TRUE(inventory().useHint());
    EXPECT_EQ(hintCount(), "2");
    pass(12);
    picture("hint-reloading");
    player().tapAt(button);
    EXPECT_FALSE(inventory().useHint());
    pass(8.3);
    picture("hint-shining");
    player().tapAt(button);
    EXPECT_EQ(presses.count, 0);
    pass(2);
    player().tapAt(button);
    EXPECT_EQ(presses.count, 1);
    EXPECT_TRUE(inventory().useHint()) << "there was nothing to point at, so that press has begun no reload";
    inventory().setHintTutorialEnabled(true);
    pass(2);
    player().tapAt(button);
    EXPECT_EQ(presses.count, 2) << "a lesson that shows the button doesn't wait for it";
    inventory().setHintTutorialEnabled(false);
    sight::hud()->delMainGuiListener(&presses);

    inventory().addHints(150, eHintsOperationType::SET_BY_DEBUG);
    pass(0.1);
    EXPECT_THAT(std::stoi(hintCount()), testing::AllOf(testing::Gt(3), testing::Lt(99)));
    pass(0.5);
    EXPECT_EQ(hintCount(), "99+");
}

TEST_F(HudButtonsTest, countsOfOneLabelMergeAndEndOnTheirSum) {
    launch();
    const auto label = engine::Label::create();
    const struct { int first, second; double between; const char* end; } cases[] = {{5, 20, 0.2, "35"}, {5, -5, 0, "10"}, {-5, 0, 0.1, "5"}};
    for (const auto& c : cases) {
        PointsLblAnimator animator;
        animator.countPointsFromTo(label.get(), 10, c.first);
        pass(c.between);
        animator.countPointsFromTo(label.get(), 999, c.second);
        pass(1);
        EXPECT_EQ(label->getString(), c.end);
    }
}

TEST_F(HudButtonsTest, everyFlightEndsOnceAndUnlocksTheHud) {
    ASSERT_TRUE(startWithHints());
    struct Flights : ResourceAnimationListener {
        void onResAnimStarted(eGivenResourceType) override { log += "("; }
        void onResAnimFinished(eGivenResourceType) override { log += ")"; }
        std::string log;
    } flights;
    ResourceAnimator& animator = *sight::hud()->getResourceAnimator();
    for (int number = 0; number <= static_cast<int>(eGivenResourceType::KEY); ++number) {
        for (const auto& [fly, single, stopped] : {std::tuple(true, false, false), {true, true, false}, {true, false, true}, {false, false, true}, {false, false, false}}) {
            SCOPED_TRACE(testing::Message() << "kind " << number << ", fly " << fly << ", single " << single << ", stopped " << stopped);
            flights.log.clear();
            animator.runAnimation(&flights, fly, static_cast<eGivenResourceType>(number), single, {1500, 700}, {2500, 1300});
            pass(0.2);
            if (stopped) animator.stopAllRunningAnimations();
            ASSERT_TRUE(game().passUntil([&] { return !animator.hasRunningAnimations(); }, 4));
            pass(0.2);
            EXPECT_EQ(flights.log, "()");
            EXPECT_FALSE(sight::hud()->isMainGuiLocked());
            EXPECT_TRUE(animator.getChildren().empty());
        }
    }

    // The counter waits for the first icon, but not for one that never comes.
    animator.runAnimation(nullptr, true, eGivenResourceType::HINTS_LEVEL, false, {1500, 700}, {});
    animator.runAnimation(nullptr, true, eGivenResourceType::ENERGY_BURST, false, {1200, 800}, {});
    inventory().addHints(4, eHintsOperationType::SET_BY_DEBUG);
    pass(0.55);
    picture("flights");
    EXPECT_EQ(hintCount(), "3");
    animator.stopAllRunningAnimations();
    pass(1);
    EXPECT_EQ(hintCount(), "7");
}

TEST_F(HudButtonsTest, theMemoriesButtonsShowTheirAmountsAndABoosterReloads) {
    ASSERT_TRUE(start());
    rapidjson::Document settings;
    inventory().updateTicketsInfo(settings.Parse(R"({"max_free_tickets": 5, "restore_time": 600})"));
    for (const eMainGuiElementID id : {MGE_BTN_TIME_BOOST, MGE_BTN_TICKET, MGE_BTN_SHARDS}) { // the HUD waits for a memory to be open
        element(id).setVisible(true);
        element(id).setOpacity(255);
        element(id).setAnchorPoint({0.5f, 0.5f});
        sight::hud()->unlockGuiElement(id);
    }
    inventory().addTimeBooster(3, eTimeBoosterOperationType::MEMORIES_INITIAL_REWARD);
    inventory().addShards(120, eShardsOperationType::MEMORIES_INITIAL_REWARD);
    inventory().setMemoryTickets(5, eMemoryTicketOperationType::MEMORIES_INITIAL_REWARD);
    inventory().addMemoryTickets(-1, eMemoryTicketOperationType::ENTER_HO);
    pass(1.5);
    EXPECT_EQ(text(MGE_BTN_TICKET, "ticket_count|lbl_hint_count"), "4");
    EXPECT_THAT(text(MGE_BTN_TICKET, "ticket_timer|lbl_time"), testing::HasSubstr("9:5"));

    for (const double wait : {3.0, 4.0, 0.1}) { // the second press falls into the reload
        player().tapAt(sight::hud()->getTimeBoosterBtnWorldPos());
        pass(wait);
        if (wait == 3) picture("memories-buttons");
    }
    EXPECT_EQ(inventory().getTimeBoosters(), 1);
    EXPECT_EQ(text(MGE_BTN_TIME_BOOST, "boost_count|lbl_hint_count"), "1");
}

TEST_F(HudButtonsTest, badgesLeaveTogetherEvenOneThatFoundNoSlot) {
    ASSERT_TRUE(start());
    auto& panel = element<InfoBadge>(MGE_INFO_BADGE);
    const sCollectibleInfo shell;
    for (const auto subtype : {HAS_LOCATION, HAS_MINIGAME, HAS_MEMORY, HAS_CHOICE}) {
        const HiddenAchievement achievement("ACH_TEST", subtype);
        panel.showAchievementBadge(&achievement);
    }
    pass(2);
    picture("badges");
    panel.showCollectibleBadge(&shell);
    const auto shown = [&] { return std::ranges::count_if(panel.getChildren(), [](const auto& badge) { return badge->getOpacity() == 255; }); };
    pass(2.5);
    EXPECT_EQ(shown(), 4);
    pass(2);
    EXPECT_EQ(shown(), 0);
    EXPECT_FALSE(panel.isCollectibleBadgeShowing());
}

TEST_F(HudButtonsTest, aBadgeTakesNoTapThatWasMeantForWhatLiesBelow) {
    ASSERT_TRUE(start());
    player().ignoring = {"badges", "windows"};
    auto& panel = element<InfoBadge>(MGE_INFO_BADGE);
    const HiddenAchievement achievement("ACH_TEST", HAS_LOCATION);
    panel.showAchievementBadge(&achievement);
    const engine::Vec2 place = panel.convertToWorldSpace(panel.getChildByName("ach_badge_1")->getPosition()) + engine::Vec2(300, 0);
    for (const bool isSeen : {false, true}) {
        pass(isSeen ? 0.5 : 0.3);
        player().tapAt(place);
        EXPECT_TRUE(awaitWindow("WND_ACHIEVEMENTS", isSeen));
    }
}

TEST_F(HudButtonsTest, theWindowsOfMissingResourcesCloseByButtonAndBesideTheirPanel) {
    ASSERT_TRUE(start());
    inventory().setHintsAmount(0, eHintsOperationType::SET_BY_DEBUG);
    const std::pair<std::string, std::function<bool()>> cases[] = {
        {"WND_NO_HINT", [] { return inventory().useHint(); }},
        {"WND_NO_SHARDS", [] { return inventory().purchaseMemoryAct("MEM_NONE", "ACT_1", false); }},
        {"WND_NO_TIME_BOOSTER", [] { return inventory().useTimeBooster(false); }},
    };
    for (const auto& [id, spend] : cases) {
        SCOPED_TRACE(id);
        ASSERT_TRUE(!spend() && awaitWindow(id, true));
        picture(id);
        BaseWindow& window = *gui().getWindow(id);
        const engine::Vec2 middle = sight::middleOf(*window.findPart("background"));
        if (id == "WND_NO_SHARDS") SceneHelper::changeParentNodeWithPositionRecalc(window.getContent(), &window); // a view may build it there
        player().tapAt(middle);
        EXPECT_TRUE(awaitWindow(id, true));
        player().tapAt(middle - engine::Vec2(1000, 0));
        EXPECT_TRUE(awaitWindow(id, false));

        ASSERT_TRUE(!spend() && awaitWindow(id, true));
        ASSERT_TRUE(did(player().tapNode(*sight::find("btn_close", gui().getWindow(id)))));
        EXPECT_TRUE(awaitWindow(id, false));
    }
}

class PauseWindowTest : public HudButtonsTest, public testing::WithParamInterface<engine::Size> {};

TEST_P(PauseWindowTest, opensFromTheMenuButtonFollowsItsTabsAndResumes) {
    options.window = GetParam();
    ASSERT_TRUE(start() && did(player().tap("btn_menu")) && awaitWindow("WND_PAUSE", true));
    pass(0.5);
    picture("pause-" + std::to_string(static_cast<int>(GetParam().width)));
    auto& pause = *gui().getWindowAs<PauseWindow>("WND_PAUSE");
    EXPECT_FALSE(sight::find("btn_exit", &pause));
    EXPECT_NEAR(sight::middleOf(*sight::find("btn_play", &pause)).y, 1536 - 135, 1);

    pause.onWindowStartOpen("WND_SUPPORT");
    EXPECT_TRUE(sight::find("btn_settings_light", &pause) && !sight::find("btn_settings", &pause) && !pause.isLabelsLayerVisible());
    pause.onWindowStartClose("WND_SUPPORT");
    EXPECT_TRUE(sight::find("btn_settings", &pause) && pause.isLabelsLayerVisible());

    // From a page of the settings it leads back to them.
    for (const auto& [button, window] : {std::pair("btn_settings", "WND_SETTINGS"), {"btn_about", "WND_INFO"}})
        ASSERT_TRUE(did(player().tapNode(*sight::find(button))) && awaitWindow(window, true));
    gui().getWindow("WND_INFO")->setVisible(false); // it may leave the tabs free
    ASSERT_TRUE(did(player().tapNode(*sight::find("btn_play", &pause))) && awaitWindow("WND_SETTINGS", true));

    ASSERT_TRUE(did(player().tapNode(*sight::find("btn_play", &pause))) && awaitWindow("WND_PAUSE", false));
    EXPECT_TRUE(sight::hud()->getPauseReasons().empty());
}

INSTANTIATE_TEST_SUITE_P(Screens, PauseWindowTest, testing::Values(engine::Size(1280, 591), engine::Size(1024, 768)));

} // namespace
