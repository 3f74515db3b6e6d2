/*
 * Checks two puzzles: gears that drive one another, and a board on which a short program must lead
 * to a lock. The gear tests go from one pair of wheels to a whole train and then to the angle at
 * which a wheel comes to rest. The board test runs whole programs and looks only at whether they
 * win.
 */
#include "Classes/MiniGames/Circuits/GearTrain.h"
#include "Classes/MiniGames/Circuits/HackBoard.h"

#include <gtest/gtest.h>

namespace {

TEST(GearTrain, gripsOnlyBetweenTouchingAndOneToothDeep) {
    // The radii add up to 150 and a tooth is 20 deep, so gears mesh strictly between 130 and 150
    // and collide below 130; at exactly 130 they do neither.
    const struct { float distance; bool meshes, collides; } cases[] = {{151, false, false}, {150, false, false}, {140, true, false}, {130, false, false}, {129, false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.distance);
        const gears::Wheel large{{0, 0}, 100}, small{{c.distance, 0}, 50};
        EXPECT_EQ(gears::meshes(large, small, 20), c.meshes);
        EXPECT_EQ(gears::collides(large, small, 20), c.collides);
    }
}

TEST(GearTrain, turnsByTurnsAlongBranchesAndEndsAtALooseGear) {
    // Wheels in line are 90 apart and mesh. The one at {90, 90} touches just the second wheel, so
    // it turns like the third. The loose gear, marked false, gets 0 and passes nothing on to the
    // last.
    const gears::Wheel wheels[] = {{{0, 0}, 50}, {{90, 0}, 50}, {{180, 0}, 50}, {{90, 90}, 50}, {{270, 0}, 50, false}, {{360, 0}, 50}};
    EXPECT_EQ(gears::drive(wheels, 0, 20), (std::vector{1, -1, 1, 1, 0, 0}));
    EXPECT_EQ(gears::drive(wheels, 5, 20), (std::vector{0, 0, 0, 0, 0, 1}));
}

TEST(GearTrain, comesToRestAtTheNearestToothAndBackwardsOnATie) {
    // Rests lie at 9 + 18k: 25 goes forward 2 to 27, -100 goes forward 1 to -99, and 18, midway
    // between 9 and 27, goes back 9.
    for (const auto& [rotation, shift] : {std::pair{9.f, 0.f}, {12.f, -3.f}, {25.f, 2.f}, {18.f, -9.f}, {-100.f, 1.f}, {730.f, -1.f}})
        EXPECT_NEAR(gears::remainShift(rotation, 9, 18), shift, 1e-3) << rotation;
}

TEST(HackBoard, aProgramWinsOnlyByWaysThatExistAndEndingOnTheLock) {
    using namespace hack;
    // The start, a cell that points at a one-way dead end above it, and the lock.
    const Board board{{{{1, 2}, DIR_DOWN}, {{2, 1}, DIR_RIGHT, false, {{2, 2}}}, {{2, 2}, DIR_UP, false, {{1, 2}, {2, 1}, {2, 3}}}, {{2, 3}, DIR_NONE, true, {{2, 2}}}}, {2, 1}};
    constexpr auto mov = CMD_MOVE, twice = CMD_MOVE_TWICE, right = CMD_ROTATE_RIGHT, left = CMD_ROTATE_LEFT;
    // A rotation changes the arrow of the cell stood on. After one left the middle cell points
    // back to the start, whose own arrow leads into it again, so a double move from there returns
    // to the middle.
    const struct { const char* what; std::vector<eCmdType> program; bool wins; } cases[] = {
        {"the short way", {mov, right, mov}, true},
        {"three lefts are a right", {mov, left, left, CMD_NOP, left, mov}, true},
        {"a turn lasts for the second visit", {mov, left, mov, mov, right, right, mov}, true},
        {"a double move follows each arrow", {mov, left, twice, left, left, mov}, true},
        {"turning and unlocking on the lock do no harm", {mov, right, mov, right, CMD_UNLOCK}, true},
        {"short of the lock", {mov, right}, false},
        {"a double move past the lock", {mov, right, twice}, false},
        {"back along a one-way line", {twice, mov, right, mov}, false},
        {"unlocking too early", {mov, CMD_UNLOCK, right, mov}, false},
    };
    for (const auto& c : cases) EXPECT_EQ(preexecuteSequence(board, c.program), c.wins) << c.what;
}

} // namespace
