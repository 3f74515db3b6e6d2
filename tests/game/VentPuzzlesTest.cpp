#include "Classes/Gui/GuiManager.h"
#include "Classes/MiniGames/Vents/MGGenie.h"
#include "Classes/MiniGames/Vents/MGVentNavigation.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/host/Application.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

namespace {

class VentPuzzles : public GameTest {
protected:
    template <class Game> const Game& puzzle() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }
    void tapOn(const char* name) { player().tapAt(sight::middleOf(*sight::find(name))); }
    void look(const std::string& name) {
        if (std::getenv("PICTURES")) picture(name);
    }
};

TEST_F(VentPuzzles, theTutorialKeepsStrayTapsFromTheFansAndOpposedFansHoldTheMonkey) {
    ASSERT_TRUE(start());
    player().ignoring.insert("first fan");
    ASSERT_TRUE(open("MG_GENIE"));
    const TutorialsSystem& tutorials = TutorialsSystem::getInstance();
    const auto reachesStep = [&](int step) {
        return game().passUntil([&] { return tutorials.getRunningTutorial() && tutorials.getRunningTutorial()->getCurrentStep() == step; }, 6);
    };
    const VentNetwork& network = puzzle<MGGenie>().getNetwork();
    ASSERT_TRUE(reachesStep(1));
    pass(0.5);
    tapOn("cr_vent_1");
    ASSERT_TRUE(reachesStep(2));
    EXPECT_FALSE(network.fan(1).isOn);
    pass(1);
    look("genie-tutorial");
    ASSERT_TRUE(reachesStep(1));
    pass(0.5);
    tapOn("cr_vent_0");
    ASSERT_TRUE(play("tap cr_dc_1\ntap cr_dc_2\ntap cr_vent_3\ntap cr_vent_2\ntap cr_vent_1\nwait 3"));
    look("genie-stuck");
    EXPECT_TRUE(tutorials.isTutorialCompleted("MG_GENIE"));
    EXPECT_EQ(network.monkey.curGraphNode, 7);
    EXPECT_TRUE(PlayerProfile::getInstance().getSessionBool("ACHIEVEMENT_CONDITION_EXECUTED", false));
}

// The lesson lies over it, and would keep it from being closed.
TEST_F(VentPuzzles, aWindowThatIsDueWaitsForTheEndOfTheTutorial) {
    ASSERT_TRUE(start());
    player().ignoring = {"first fan", "WND_STORE"};
    ASSERT_TRUE(open("MG_GENIE"));
    ASSERT_TRUE(game().passUntil([] { return TutorialsSystem::getInstance().getRunningTutorialID() == "MG_GENIE"; }, 6));
    pass(1);
    game().application().onDeepLink("tollmere://shop");
    AdsManager::getInstance().onAfterGainFocus();
    pass(5);
    EXPECT_FALSE(GuiManager::getInstance().isWindowOpen("WND_STORE"));
    tapOn("cr_vent_0");
    EXPECT_TRUE(game().passUntil([] { return GuiManager::getInstance().isWindowOpen("WND_STORE"); }, 6));
}

TEST_F(VentPuzzles, theFirstSwitchWaitsForItsGateAndTheExitEndsTheChapter) {
    ASSERT_TRUE(start("MG_VENT_NAVIGATION"));
    const auto crawl = [this](std::initializer_list<std::string> arrows) {
        return std::ranges::all_of(arrows, [this](const std::string& arrow) { return player().tap("cr_arrow_" + arrow); }) && player().settle();
    };
    const MGVentNavigation& vents = puzzle<MGVentNavigation>();
    ASSERT_TRUE(did(crawl({"top", "top", "left", "bottom", "right", "top", "right"})));
    look("crawl-switch");
    EXPECT_EQ(vents.getCurrentCell()->type, VentGrid::GATE_SWITCH); // the first turn settled the layout
    EXPECT_FALSE(vents.getCatcherEnabled("cr_gate_switch"));

    ASSERT_TRUE(did(crawl({"bottom", "bottom", "bottom", "left", "top", "right", "top"})));
    look("crawl-gate");
    EXPECT_EQ(vents.getCurrentCell()->type, VentGrid::GATE);
    EXPECT_FALSE(vents.getCatcherEnabled("cr_arrow_top"));
    ASSERT_TRUE(play("solve\nexpect chapter CH38\nexpect scene DOCKS"));
}

} // namespace
