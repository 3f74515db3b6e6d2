#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

namespace {

struct Puzzle {
    std::string scene, mode;
};

void PrintTo(const Puzzle& puzzle, std::ostream* out) { *out << puzzle.scene << "_" << puzzle.mode; }

// Whatever has a script is played: a new puzzle needs its set and its solver, and no line here.
std::vector<Puzzle> everyPuzzle() {
    std::vector<Puzzle> puzzles;
    for (const SceneLogicRegistration& script : SceneLogicRegistration::all())
        for (const std::string_view mode : script.modeIDs)
            if (script.sceneID.starts_with("MG_")) puzzles.push_back({std::string(script.sceneID), std::string(mode)});
    return puzzles;
}

// A room with a story hands it over; the tests' bare room leaves it waiting.
bool isAwarded(const std::string& item) {
    const InventorySystem& inventory = InventorySystem::getInstance();
    return inventory.getLastReceivedItemID() == item || inventory.getItemCount(item) > 0;
}

// Leaves pictures named SCENE_MODE-*.png where the environment has PICTURES.
class Puzzles : public GameTest, public testing::WithParamInterface<Puzzle> {
protected:
    const std::string &scene = GetParam().scene, &mode = GetParam().mode;

    void look(const std::string& moment) {
        if (std::getenv("PICTURES")) picture(scene + "_" + mode + "-" + moment);
    }
};

TEST_P(Puzzles, isWonByTouchesAfterLeavingHalfWay) {
    ASSERT_TRUE(start(scene, mode));
    look("start");
    ASSERT_TRUE(play("solve 2"));
    if (walker::openPuzzle()) {
        pass(1);
        look("middle");
        ASSERT_TRUE(play("back\nexpect scene TEST_START\nwait"));
        ASSERT_TRUE(open(scene, mode));
        ASSERT_TRUE(play("solve"));
    }
    EXPECT_FALSE(InventorySystem::getInstance().isMiniGameSkipPayed(scene));
    if (const std::string reward = DataManager::getInstance().getMinigameInfo(scene)->rewardItemID; !reward.empty()) EXPECT_TRUE(isAwarded(reward));
}

TEST_P(Puzzles, explainsItselfAndIsSkippedHalfWay) {
    options.window = {1024, 768};
    ASSERT_TRUE(start(scene, mode));
    ASSERT_TRUE(play("mind WND_MG_INFO\ntap btn_info\nexpect sight lbl_description"));
    pass(1);
    look("rules");
    ASSERT_TRUE(play("forget WND_MG_INFO\nsolve 1"));
    look("narrow");
    ASSERT_TRUE(play("skip"));
    EXPECT_TRUE(InventorySystem::getInstance().isMiniGameSkipPayed(scene));
}

INSTANTIATE_TEST_SUITE_P(Every, Puzzles, testing::ValuesIn(everyPuzzle()), testing::PrintToStringParamName());

class StuckPuzzle : public MGSessionLogic {
    float getLongestSkip() const override { return 3; }
};

const SceneLogic<StuckPuzzle> stuckPuzzle{"TEST_STUCK", {"DEFAULT"}};

using PuzzleFrame = GameTest;

TEST_F(PuzzleFrame, aPaidSkipLeavesWithItsRewardEvenWhereTheGameDoesNothing) {
    ASSERT_TRUE(start("TEST_STUCK"));
    ASSERT_TRUE(play("skip\nexpect TEST_STUCK@LEAVE_ON_FINISH"));
    EXPECT_TRUE(isAwarded("TEST_TROPHY"));
    EXPECT_THAT(takeErrors(), testing::ElementsAre(testing::HasSubstr("doesn't end")));
    EXPECT_TRUE(InventorySystem::getInstance().isCutSceneViewPayed("CS_TEST_OARS"));
    EXPECT_FALSE(InventorySystem::getInstance().isCutSceneViewPayed("CS_TIED_UP"));
}

} // namespace
