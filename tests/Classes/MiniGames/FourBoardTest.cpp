/*
 * Checks how the computer judges lines in a game of four in a row and where it drops its pieces.
 * Positions are drawn as text, and boardOf turns them into a board on which row runs from left to
 * right and cell from the top down. Computed choices are compared with a fixed row, while random
 * ones are repeated and collected in a set.
 */
#include "Classes/MiniGames/Arcade/FourBoard.h"

#include <gmock/gmock.h>

#include <set>

namespace {

// The lowest lines of a board of 7 x 6, as they are seen: X is the computer, O the player.
FourBoard boardOf(const std::vector<std::string>& lines) {
    FourBoard board(7, 6);
    // The drawn lines are pushed to the bottom: two lines fill cells 4 and 5 of 0 to 5, and the
    // cells above stay empty.
    int cell = 6 - static_cast<int>(lines.size());
    for (const std::string& line : lines) {
        for (int row = 0; row < 7; ++row)
            if (const char piece = line[static_cast<size_t>(row)]; piece != '.') board.setOwner({row, cell}, piece == 'X' ? FourBoard::AI : FourBoard::RADOZ);
        ++cell;
    }
    return board;
}

TEST(FourBoard, theBestLineIsTheLongestThatCanStillBecomeFour) {
    // The size counts pieces in a row, maxSize adds the free cells on both sides: O..XX.. gives 2
    // and 2 + 2 + 2 = 6. The capped column can't grow beyond 3, so the pair with three free cells
    // before it wins with 2 and 5.
    const struct { const char* what; std::vector<std::string> lines; int size, maxSize; } cases[] = {
        {"single pieces", {"X.X.X.X"}, 0, 0},
        {"open at both ends", {"O..XX.."}, 2, 6},
        {"a capped three loses to a pair", {"O......", "X......", "X......", "X...XXO"}, 2, 5},
        {"five", {".XXXXXO"}, 5, 6},
        {"rising", {"...X...", "..XO...", ".XOO...", "XOOO..."}, 4, 6},
        {"falling, at the edge", {"...X...", "...OX..", "...OOX.", "...OOOX"}, 4, 6},
    };
    for (const auto& c : cases) {
        const auto line = boardOf(c.lines).getBestCombination(FourBoard::AI);
        EXPECT_EQ(std::pair(line.size, line.maxSize), std::pair(c.size, c.maxSize)) << c.what;
    }
}

TEST(FourBoard, theComputerWinsOrBlocksOrBuilds) {
    // In the last case the three Os have free cells at both ends, but nothing lies beneath those,
    // so no piece can come to rest there yet.
    const struct { const char* what; std::vector<std::string> lines; int row; } cases[] = {
        {"the lower of two winning rows", {"..XXX.."}, 1},
        {"a win before a block", {"O.....X", "O.....X", "O.....X"}, 6},
        {"the lower of two threats", {"...XX..", "..OOO.."}, 1},
        {"a threat with a gap", {"X...X..", "XO.OO.."}, 2},
        {"no block of a cell that can't be reached", {".OOO...", ".XOX..."}, 4},
    };
    for (const auto& c : cases) EXPECT_EQ(boardOf(c.lines).getCellForAIPieceDrop(0).value().row, c.row) << c.what;
    EXPECT_EQ(boardOf({"O......"}).getCellForAIFirstTurn().value().row, 3);
    EXPECT_EQ(boardOf({"...O..."}).getCellForAIFirstTurn().value().row, 2);
}

TEST(FourBoard, randomMovesKeepToFreeRowsAndEndOnAFullBoard) {
    FourBoard board = boardOf({"XO.OX.X", "XOXOXOX", "OXOXOXO", "OXOXOXO", "XOXOXOX", "XOXOXOX"});
    std::set<int> rows;
    // Two rows have a free top cell. Sixty draws make it practically certain that both turn up,
    // and a full row among them would break the comparison below.
    for (int i = 0; i < 60; ++i) rows.insert(board.getCellForAIPieceDrop(1).value().row);
    EXPECT_THAT(rows, testing::ElementsAre(2, 5));
    for (const int row : rows) board.setOwner({row, 0}, FourBoard::AI);
    EXPECT_TRUE(board.checkForDraw());
    // A full board yields an empty result, so callers must test it before they read a row.
    EXPECT_FALSE(board.getCellForAIPieceDrop(1));
}

} // namespace
