#include "Classes/MiniGames/Arcade/MGFourInARow.h"
#include "Classes/MiniGames/Arcade/MGFreddieGame.h"
#include "Classes/MiniGames/Arcade/MGMemory.h"
#include "Classes/MiniGames/Arcade/MGRadio.h"
#include "Classes/Story/StoryLine.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

#include <gmock/gmock.h>

#include <set>

using engine::Vec2;

namespace {

class ArcadePuzzles : public GameTest {
protected:
    template <class Game> static const Game& puzzle() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }
    static Vec2 middleOf(const std::string& node) { return sight::middleOf(*walker::openPuzzle()->getNode(node)); }
    bool reopen(const std::string& scene) { return play("back\nexpect scene TEST_START\nwait") && open(scene); }
    void look(const std::string& name) {
        if (std::getenv("PICTURES")) picture(name);
    }
};

TEST_F(ArcadePuzzles, theRadioKeepsItsFinderAndItsRoundOverARestart) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start("MG_RADIO"));
        ASSERT_TRUE(play("solve 4\nwait 3"));
    });
    ASSERT_TRUE(start("MG_RADIO"));
    EXPECT_EQ(puzzle<MGRadio>().getNodePos("signal"), Vec2(800 + 10 * 90, 400 + 6 * 90));
    EXPECT_EQ(puzzle<MGRadio>().getTarget(), Vec2(800 + 3 * 90, 400 + 8 * 90));
}

TEST_F(ArcadePuzzles, twoFingersHoldBothKnobsOfTheRadio) {
    using enum engine::TouchPhase;
    ASSERT_TRUE(start("MG_RADIO"));
    const Vec2 across = middleOf("h_round"), up = middleOf("v_round"), signal = puzzle<MGRadio>().getNodePos("signal");
    const struct { engine::TouchPhase phase; int finger; Vec2 place; } touches[] = {
        {Began, 0, across}, {Moved, 0, across + Vec2(180, 0)}, {Began, 1, up}, {Moved, 1, up + Vec2(0, 90)},
        {Ended, 0, across + Vec2(270, 0)}, {Ended, 1, up + Vec2(0, 180)},
    };
    for (const auto& touch : touches) {
        engine::Stage::get().events().touch(touch.phase, touch.finger, touch.place);
        pass(0.1);
    }
    EXPECT_EQ(puzzle<MGRadio>().getNodePos("signal"), signal + Vec2(270, 180));
}

// The last step sends two obstacles down the middle, the second together with the finish line.
TEST_F(ArcadePuzzles, aWreckOnTheFinishLineLosesOnceAndTheRoadMovesAgain) {
    ASSERT_TRUE(start("MG_FREDDIE_GAME"));
    Saved<int>{"MG_STEPS_COUNT"}.set(11);
    Saved<int>{"MG_HP_COUNT"}.set(2);
    ASSERT_TRUE(reopen("MG_FREDDIE_GAME"));
    const auto& race = puzzle<MGFreddieGame>();
    ASSERT_TRUE(play("tap start_btn_cr"));
    ASSERT_TRUE(game().passUntil([&] { return race.getHP() == 1; }));
    pass(0.5);
    look("race");
    if (race.getCarSide() != race.RS_MIDDLE) player().tapAt(middleOf("controls"));
    pass(10);
    EXPECT_EQ(race.getHP(), 0);
    EXPECT_FALSE(race.isMGComplete());
    EXPECT_TRUE(play("solve"));
}

TEST_F(ArcadePuzzles, aParkedNameCardIsStillInTheMiddleOnReturn) {
    ASSERT_TRUE(start("MG_TABLE_PLAN"));
    ASSERT_TRUE(play("drag cr_tokken_2 to cr_dest_center\ndrag cr_tokken_5 to cr_dest_center"));
    ASSERT_TRUE(reopen("MG_TABLE_PLAN"));
    for (const char* card : {"tokken_2", "tokken_5"}) EXPECT_LT(middleOf(card).distance(middleOf("cr_dest_center")), 1) << card;
    EXPECT_TRUE(play("skip"));
}

TEST_F(ArcadePuzzles, pairsAreDealtAnewWhenTheMovesRunOut) {
    ASSERT_TRUE(start("MG_MEMORY"));
    const auto& cells = puzzle<MGMemory>().getCells();
    const auto awaitTurn = [&] { return player().await("a turn", [&] { return puzzle<MGMemory>().isAwaitingTap(); }); };
    const auto removedCount = [&] { return std::ranges::count(cells, MGMemory::removed, &MGMemory::sCell::picture); };
    std::set<const void*> faces;
    for (const auto& cell : cells) faces.insert(static_cast<engine::Sprite*>(cell.tile->getChildByName("icon"))->getTexture());
    EXPECT_EQ(faces.size(), 9u);
    ASSERT_TRUE(play("solve 2"));
    // Neighbours never match.
    size_t left = 0;
    ASSERT_TRUE(awaitTurn());
    while (left % 6 == 5 || cells[left].picture == MGMemory::removed || cells[left + 1].picture == MGMemory::removed) ++left;
    for (int move = 1; move < 27; ++move) {
        EXPECT_EQ(removedCount(), 2);
        for (const size_t cell : {left, left + 1}) player().tapAt(sight::middleOf(*cells[cell].tile));
        if (move == 1) look("pairs");
        ASSERT_TRUE(awaitTurn());
    }
    EXPECT_EQ(removedCount(), 0);
    EXPECT_TRUE(play("solve"));
}

TEST_F(ArcadePuzzles, aLostMatchEndsTheGameAndTheNextBeginsAfresh) {
    ASSERT_TRUE(start("MG_FOUR_IN_A_ROW"));
    const auto dropAtTheEdge = [&, turn = 0]() mutable {
        if (!walker::openPuzzle() || walker::openPuzzle()->isMGComplete()) return true;
        if (puzzle<MGFourInARow>().isPlayersTurn())
            player().slide(std::array{middleOf("cr_tile_drag"), middleOf(++turn % 4 < 2 ? "field/1/0" : "field/5/0")});
        return false;
    };
    ASSERT_TRUE(game().passUntil(dropAtTheEdge, 300));
    look("four");
    ASSERT_TRUE(play("expect scene TEST_START\nexpect MG_FOUR_IN_A_ROW@END\nwait"));
    EXPECT_FALSE(ScriptWords::after("MG_FOUR_IN_A_ROW_WIN"));

    StoryLine::getInstance().resetStoryPoint("MG_FOUR_IN_A_ROW@END");
    ASSERT_TRUE(open("MG_FOUR_IN_A_ROW"));
    EXPECT_TRUE(play("solve\nexpect MG_FOUR_IN_A_ROW_WIN"));
}

// One cell is left, and no four of either side stand in a line.
TEST_F(ArcadePuzzles, aFullBoardGivesNobodyTheRoundAndTheOtherSideOpensTheNext) {
    ASSERT_TRUE(start("MG_FOUR_IN_A_ROW"));
    StoryLine::getInstance().notifyStoryPointReached("BLUE_GAME@CHOICE");
    for (int row = 0; row < 7; ++row)
        for (int cell = 0; cell < 6; ++cell)
            Saved<int>{(std::to_string(row) + "_" + std::to_string(cell)).c_str()}.set((cell / 2 + row) % 2 ? FourBoard::RADOZ : FourBoard::AI);
    Saved<int>{"3_0"}.set(FourBoard::NONE);
    Saved<int>{"RADOZ_TURNS"}.set(20);
    Saved<int>{"AI_TURNS"}.set(21);
    ASSERT_TRUE(reopen("MG_FOUR_IN_A_ROW"));
    look("full");
    ASSERT_TRUE(play("solve 1"));
    const auto& match = puzzle<MGFourInARow>();
    ASSERT_TRUE(game().passUntil([&] { return match.isPlayersTurn(); }));
    pass(1);
    look("next");
    EXPECT_EQ(match.getBoard().getLowestEmptyCell(3)->cell, 5);
    EXPECT_EQ(Saved<int>{"CURRENT_ROUND"}, 2);
    EXPECT_EQ(Saved<int>{"RADOZ_VICTORIES"} + Saved<int>{"AI_VICTORIES"}, 0);
    EXPECT_TRUE(play("solve"));
}

TEST(Pairs, theGridFitsAndNoPairLiesSideBySide) {
    const struct { int pairs, mostInRow, columns; } cases[] = {{8, 4, 4}, {6, 6, 6}, {9, 8, 6}, {2, 9, 2}, {2, 1, 1}, {1, 4, 0}, {4, 0, 0}};
    for (const auto& c : cases) {
        ASSERT_EQ(MGMemory::columnsFor(c.pairs, c.mostInRow), c.columns) << c.pairs << " pairs";
        for (int round = 0; round < 20 && c.columns > 0; ++round) {
            const std::vector<int> tiles = MGMemory::deal(c.pairs, c.columns);
            for (int picture = 0; picture < c.pairs; ++picture) {
                ASSERT_EQ(std::ranges::count(tiles, picture), 2);
                const auto first = std::ranges::find(tiles, picture), second = std::find(first + 1, tiles.end(), picture);
                const auto a = first - tiles.begin(), b = second - tiles.begin();
                EXPECT_GT(b / c.columns - a / c.columns + std::abs(b % c.columns - a % c.columns), 1);
            }
        }
    }
}

} // namespace
