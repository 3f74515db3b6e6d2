#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/MiniGames/Arcade/MGCardsPuzzle.h"
#include "Classes/MiniGames/Arcade/MGKatSuitcase.h"
#include "Classes/MiniGames/Arcade/MGPianoPuzzle.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/core/Random.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

namespace {

class Arcade : public GameTest {
protected:
    template <class Game> static const Game& the() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }

    void confirmSkip() {
        ASSERT_TRUE(play("mind WND_QUESTION_DIALOG\ntap btn_skip"));
        pass(1);
        ASSERT_TRUE(player().tapNode(*sight::find("btn_yes")));
        pass(1);
    }

    void leaveAndReturn() {
        const std::string scene = sight::sceneID();
        player().pressBackKey();
        ASSERT_TRUE(play("expect scene TEST_START\nwait"));
        ASSERT_TRUE(open(scene));
    }
};

TEST_F(Arcade, aSkipThatCantBePaidChangesNothingAndAWonGameTakesNeitherTapsNorSkip) {
    ASSERT_TRUE(start("MG_PIANO_PUZZLE"));
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
    inventory().setEnergy(0, eEnergyOperationType::NONE);
    confirmSkip();
    EXPECT_FALSE(walker::openPuzzle()->isMGComplete());
    ASSERT_TRUE(play("solve 1"));

    inventory().setEnergy(500, eEnergyOperationType::NONE);
    ASSERT_TRUE(play("solve\nwait"));
    ASSERT_TRUE(open("MG_PIANO_PUZZLE"));
    EXPECT_FALSE(player().tapNode(*sight::find("cr_3")));
    const int energy = inventory().getEnergy();
    confirmSkip();
    EXPECT_EQ(inventory().getEnergy(), energy);
    EXPECT_TRUE(play("back\nexpect scene TEST_START"));
}

TEST_F(Arcade, setPinsStayWhileThePlayerIsAwayAndFallWithAWrongOne) {
    ASSERT_TRUE(start("MG_KAT_SUITCASE"));
    ASSERT_TRUE(game().passUntil([] { return sight::find("help_1"); }, 3));
    pass(0.2);
    picture("suitcase");
    player().rolls = {15, 20}; // as a thumb does that taps
    ASSERT_TRUE(play("solve 4\nwait"));
    leaveAndReturn();
    EXPECT_EQ(the<MGKatSuitcase>().getSecretIndex(), 2u);
    EXPECT_TRUE(sight::find("pin_4/lamp"));

    // The pick has gone back under pin 1, which would be next.
    ASSERT_TRUE(play("slide lock 0.2,0.5 0.55,0.5\nslide lock 0.5,0.5 0.5,0.6\nwait 1"));
    EXPECT_EQ(the<MGKatSuitcase>().getSecretIndex(), 0u);
    EXPECT_FALSE(sight::find("lamp"));
    EXPECT_FLOAT_EQ(sight::find("pin_4")->getPositionY(), sight::find("pin_5")->getPositionY());
    EXPECT_TRUE(profile().getSessionBool("PINS_DROPPED", false));
}

// Its tip must rise straight, or slips off again.
TEST_F(Arcade, thePickLiftsAPinByEitherEdge) {
    ASSERT_TRUE(start("MG_KAT_SUITCASE"));
    engine::Node& pick = *sight::find("lockpick");
    for (size_t set = 0; const float toTheLeft : {70.0f, -50.0f}) {
        pick.setAnchorPoint({the<MGKatSuitcase>().getNextFixAnchor() + toTheLeft / pick.getContentSize().width, pick.getAnchorPoint().y});
        player().tapAt(sight::middleOf(*sight::find("lock")));
        ASSERT_TRUE(game().passUntil([] { return !the<MGKatSuitcase>().isTouchLocked(); }, 8));
        EXPECT_EQ(the<MGKatSuitcase>().getSecretIndex(), ++set);
    }
}

// The lock has yet to open, and the gift to show.
TEST_F(Arcade, theLastMoveBringsTheAchievementToo) {
    ASSERT_TRUE(start());
    for (const auto& [scene, achievement] : {std::pair("MG_KAT_SUITCASE", "ACH_LOCKPICKER"), {"MG_MEMORY", "ACH_SMRTR_THAN_MONKEY"}}) {
        ASSERT_TRUE(open(scene));
        player().isCalledAway = [] { return walker::openPuzzle() && walker::openPuzzle()->isMGComplete(); };
        (void)play("solve");
        player().isCalledAway = nullptr;
        ASSERT_TRUE(walker::openPuzzle() && walker::openPuzzle()->isMGComplete());
        EXPECT_EQ(dynamic_cast<HiddenAchievement&>(*AchievementsManager::getInstance().getAchievementObject(achievement)).getActualState(), ACH_FULFILLED) << scene;
        ASSERT_TRUE(play("expect scene TEST_START\nwait"));
    }
}

TEST_F(Arcade, aPaidSkipGoesOnAfterLeavingTheLock) {
    ASSERT_TRUE(start());
    ASSERT_TRUE(inventory().payForMiniGameSkip("MG_KAT_SUITCASE"));
    ASSERT_TRUE(open("MG_KAT_SUITCASE"));
    EXPECT_TRUE(play("expect MG_KAT_SUITCASE@END\nexpect scene TEST_START"));
}

TEST_F(Arcade, aWrongNoteRepeatsTheRoundButAPressThatIsIgnoredDoesnt) {
    ASSERT_TRUE(start("MG_PIANO_PUZZLE"));
    const auto awaitTurn = [&] { return did(player().await("the turn", [] { return the<MGPianoPuzzle>().getAwaitedKey() != 0; })); };
    ASSERT_TRUE(game().passUntil([] { return the<MGPianoPuzzle>().isKeyPressed(8); }));
    pass(0.15);
    picture("piano");
    ASSERT_TRUE(play("solve 1\nwait"));

    // The second note, struck again before its key is up.
    const engine::Vec2 second = sight::middleOf(*sight::find("cr_5"));
    for (int taps = 0; taps < 2; ++taps)
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) player().touch(phase, second);
    pass(1);
    EXPECT_EQ(the<MGPianoPuzzle>().getAwaitedKey(), 8);

    for (int mistakes = 0; mistakes < 2; ++mistakes) {
        ASSERT_TRUE(play("tap cr_1"));
        EXPECT_EQ(the<MGPianoPuzzle>().getAwaitedKey(), 0);
        ASSERT_TRUE(awaitTurn());
        EXPECT_EQ(the<MGPianoPuzzle>().getAwaitedKey(), 3);
    }
    EXPECT_TRUE(profile().getSessionBool("INCORRECT_KEY", false));
}

TEST_F(Arcade, thePianosReminderLeavesTheKeysFree) {
    ASSERT_TRUE(start("MG_PIANO_PUZZLE"));
    ASSERT_TRUE(game().passUntil([] { return sight::hud()->getRunningBBT() == "BB_2_MG_03"; }, 60));
    pass(0.5);
    picture("piano-reminder");
    const float x = sight::middleOf(*sight::find("cr_3")).x;
    player().tapAt({x, 400});
    pass(0.5);
    EXPECT_EQ(the<MGPianoPuzzle>().getAwaitedKey(), 5);
    EXPECT_EQ(sight::hud()->getRunningBBT(), "BB_2_MG_03");
    player().tapAt({x, 370});
    pass(0.5);
    EXPECT_EQ(sight::hud()->getRunningBBT(), "");
    EXPECT_EQ(the<MGPianoPuzzle>().getAwaitedKey(), 5);
}

TEST_F(Arcade, pairsThatNoLongerFitTheirSettingsAreDealtAnew) {
    ASSERT_TRUE(start("MG_MEMORY"));
    ASSERT_TRUE(game().passUntil([] { return profile().getSessionBool("GAME_INITED", false); }, 60));
    for (int cell = 0; cell < 100; ++cell) profile().setSessionInt("CELL" + std::to_string(cell / 10) + std::to_string(cell % 10), cell < 2 ? cell : -1000);
    pass(3);
    leaveAndReturn();
    EXPECT_TRUE(play("solve\nexpect scene TEST_START"));
}

int chipsInSight() {
    int chips = (sight::find("chips_1") != nullptr) + (sight::find("chips_2") != nullptr);
    for (const char* side : {"admiral", "radoz"})
        for (int place = 1; place <= 8; ++place) chips += sight::find(side + ("_chips_" + std::to_string(place))) != nullptr;
    return chips;
}

TEST_F(Arcade, theCardsGoOnFromEveryPhaseOfARound) {
    ASSERT_TRUE(start("MG_CARDS_PUZZLE"));
    engine::seedRandom(3);
    for (const int state : {102, 103, 104, 105, 106, 107, 101}) {
        SCOPED_TRACE(state);
        ASSERT_TRUE(game().passUntil([&] {
            if (profile().getSessionInt("GAME_STATE", 0) == state) return true;
            if (the<MGCardsPuzzle>().isAwaitingPlayer()) player().tapNode(*sight::find("cr_stand"));
            return false;
        }, 60));
        if (state == 102) pass(0.8);
        if (state == 104) pass(0.3);
        if (state == 104 || state == 106) picture("cards-" + std::to_string(state));
        leaveAndReturn();
        // For one frame, a stake and the chip that it leaves may both be seen.
        EXPECT_TRUE(game().passUntil([] { return chipsInSight() == 8; }, 0.04)) << chipsInSight();
    }
    EXPECT_TRUE(play("solve 1"));
}

TEST_F(Arcade, aSkipWhileTheTableIsClearedMakesNoChips) {
    ASSERT_TRUE(start("MG_CARDS_PUZZLE"));
    ASSERT_TRUE(game().passUntil([&] {
        if (the<MGCardsPuzzle>().isAwaitingPlayer()) player().tapNode(*sight::find("cr_stand"));
        return profile().getSessionInt("GAME_STATE", 0) == 107;
    }));
    // No finger is that quick.
    auto& cards = const_cast<MGSessionLogic&>(*walker::openPuzzle());
    cards.onBtnMGSkipConfirmClicked();
    cards.onIsSkipMGQuestionDialogFinishClosing();
    pass(0.9);
    EXPECT_EQ(chipsInSight(), 8);
    EXPECT_TRUE(sight::find("radoz_chips_8"));
    EXPECT_TRUE(play("expect scene TEST_START"));
}

} // namespace
