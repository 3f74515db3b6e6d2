#include "Classes/MiniGames/Arrangement/GlidingTiles.h"
#include "Classes/MiniGames/Arrangement/PlateStack.h"
#include "Classes/MiniGames/Arrangement/Rolodex.h"
#include "Classes/MiniGames/Arrangement/SlidingPicture.h"
#include "Classes/MiniGames/Circuits/ChipBoard.h"
#include "Classes/MiniGames/Circuits/SignalGrid.h"
#include "engine/core/Text.h"

#include <gmock/gmock.h>

using squares::Square;
using squares::Way;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST(SignalGrid, keysTakeTheSignalOnlyInOrderAndAlongTheirArrows) {
    using enum SignalGrid::Fault;
    const struct {
        const char *row, *colors; // "-" where the signal doesn't come
        std::optional<SignalGrid::Fault> fault;
        bool leaves;
    } cases[] = {
        {"i_m_0 k_yr0 i_m_2 k_br0 t_m_0 t_m_2 i_f_0", "gyybbbb", {}, true},
        {"i_m_0 k_br0 i_m_0 k_yr0 i_m_0 i_m_0 i_m_0", "g------", WrongColor, false},
        {"i_m_0 k_yr0 k_yr0 i_m_0 i_m_0 i_m_0 i_m_0", "gy-----", WrongColor, false},
        {"i_m_0 k_yl2 i_m_0 i_m_0 i_m_0 i_m_0 i_m_0", "g------", WrongDirection, false},
        {"i_m_0 i_m_0 t_m_1 i_m_0 i_m_0 i_m_0 i_m_0", "gg-----", {}, false},
        {"i_m_0 i_m_0 i_m_0 i_m_0 i_m_0 i_m_0 t_m_3", "ggggggg", {}, false},
        {"i_m_1 i_m_0 i_m_0 i_m_0 i_m_0 i_m_0 i_m_0", "-------", {}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.row);
        SignalGrid grid;
        for (int col = 0; const std::string& code : engine::split(c.row, ' '))
            grid.pieces[{2, col++}] = SignalGrid::pieceOf(code, code[0] == 't' ? SignalGrid::tee : SignalGrid::straight);
        const SignalGrid::Signal signal = grid.trace();
        std::string colors(7, '-');
        for (const auto& [place, color] : signal.lit) colors[static_cast<size_t>(place.second)] = "gyb"[color + 1];
        EXPECT_EQ(colors, c.colors);
        EXPECT_EQ(signal.refusals.empty() ? std::nullopt : std::optional(signal.refusals.begin()->second), c.fault);
        EXPECT_EQ(grid.leaves(signal), c.leaves);
        EXPECT_THAT(grid.trace(&SignalGrid::entrance).lit, IsEmpty());
    }
}

TEST(ChipBoard, aRowMovesAsAWholeOrNotAtAll) {
    ChipBoard board{2, 4};
    EXPECT_EQ(board.addWall({1, 2}, {1, 1}), Way::Left);
    for (const Square other : {Square{1, 2}, {1, 1}, {2, 1}}) EXPECT_FALSE(board.addWall({1, 1}, other));

    const struct {
        ChipBoard::Chips before;
        Way way;
        ChipBoard::Chips after;
    } cases[] = {
        {{{0, 0}, {0, 1}}, Way::Right, {{0, 1}, {0, 2}}}, {{{0, 1}, {0, 0}}, Way::Left, {{0, 1}, {0, 0}}},
        {{{1, 0}, {1, 1}}, Way::Right, {{1, 0}, {1, 1}}}, {{{1, 2}, {0, 2}}, Way::Left, {{1, 2}, {0, 1}}},
        {{{0, 3}, {1, 0}}, Way::Up, {{1, 3}, {1, 0}}},
    };
    for (const auto& c : cases) EXPECT_EQ(board.pushed(c.before, c.way), c.after) << &c - cases;
}

TEST(GlidingTiles, stopOnlyBeforeWallsTilesAndTheRim) {
    const struct {
        char tile;
        Way way;
        const char* after;
    } cases[] = {
        {'1', Way::Right, "***1" "x***"}, {'x', Way::Right, "1***" "**x*"}, {'1', Way::Down, nullptr}, {'x', Way::Left, nullptr}, {'7', Way::Up, nullptr},
    };
    for (const auto& c : cases) {
        GlidingTiles board{4, "*o*o" "**x#", "1***" "x***"};
        EXPECT_EQ(board.glide(c.tile, c.way).has_value(), c.after != nullptr) << &c - cases;
        EXPECT_EQ(board.tiles, c.after ? c.after : "1***x***");
    }
    EXPECT_TRUE((GlidingTiles{3, "oxo", "*x2"}.isSolved()));
    EXPECT_FALSE((GlidingTiles{3, "oxo", "x2*"}.isSolved()));
}

TEST(SlidingPicture, aTilePushesThoseBeforeItIntoTheGap) {
    SlidingPicture picture{.rows = 3, .emptyTile = 9};
    for (int i = 0; i < 9; ++i) picture.tiles[{2 - i / 3, i % 3}] = i + 1;
    for (const auto& [cell, way] : {std::pair(Square{0, 0}, Way::Left), {{1, 0}, Way::Right}, {{0, 2}, Way::Left}}) EXPECT_THAT(picture.slide(cell, way), IsEmpty());
    EXPECT_TRUE(picture.isSolved());

    EXPECT_THAT(picture.slide({0, 0}, Way::Right), ElementsAre(Square{0, 2}, Square{0, 1}, Square{0, 0}));
    EXPECT_THAT((std::array{picture.tiles[{0, 0}], picture.tiles[{0, 1}], picture.tiles[{0, 2}]}), ElementsAre(9, 7, 8));
    EXPECT_FALSE(picture.isSolved());
}

TEST(PlateStack, overhangsFallWithWhatTheyRestOnAndLockOnlyOnALockedBase) {
    PlateStack stack;
    // A hook that reaches down beside a single square and over it; the scan from the bottom meets the hook first.
    stack.plates[1] = {{{0, 0}, {1, 0}, {1, 1}}, {{2, 0}, {3, 0}, {3, 1}}};
    stack.plates[2] = {{{0, 1}}, {{2, 1}}};
    stack.plates[3] = {{{2, 2}}, {}};
    stack.plates[4] = {{{1, 2}}, {}};
    EXPECT_THAT(stack.settle(), testing::UnorderedElementsAre(1, 2));
    EXPECT_THAT(stack.lockPlacedPlates(), ElementsAre(1, 2));

    stack.plates[3].currentCells = {{2, 2}};
    stack.plates[4].currentCells = {{1, 2}};
    stack.plates[5] = {{{0, 3}}, {{0, 2}}};
    EXPECT_THAT(stack.settle(), IsEmpty());
    EXPECT_THAT(stack.lockPlacedPlates(), IsEmpty());
    stack.plates[5].targetCells = {{0, 2}};
    EXPECT_THAT(stack.lockPlacedPlates(), ElementsAre(5, 4, 3));
    EXPECT_TRUE(stack.isSolved());
}

using Pairs = std::vector<Rolodex::Pair>;

TEST(Rolodex, closesItsGapsBeforeATurn) {
    const struct {
        Pairs before, after;
    } cases[] = {
        {{{1, 0}, {0, 2}, {0, 0}}, {{1, 2}, {0, 0}}},
        {{{1, 2}, {0, 0}, {0, 0}, {3, 4}, {0, 0}}, {{1, 2}, {0, 0}, {3, 4}, {0, 0}}},
    };
    for (const auto& c : cases) {
        Rolodex rolodex(c.before, 0);
        EXPECT_TRUE(rolodex.turn(Rolodex::Left));
        EXPECT_EQ(rolodex.getPairs(), c.after);
        EXPECT_EQ(&rolodex.shown(), &rolodex.getPairs().back());
    }
    EXPECT_FALSE(Rolodex({1}).turn(Rolodex::Right));
}

TEST(Rolodex, whatGoesToTheLastPageCanBeReachedAgain) {
    Rolodex rolodex({1, 2});
    EXPECT_FALSE(rolodex.putBack(3, Rolodex::Left).isShown);
    rolodex.checkRolodexEndEmptyPairs();
    rolodex.take(Rolodex::Left);
    ASSERT_TRUE(rolodex.turn(Rolodex::Right));
    EXPECT_EQ(rolodex.getPairs(), (Pairs{{3, 2}, {0, 0}}));
}

} // namespace
