#include "Classes/MiniGames/Arrangement/MGAntiqueBox.h"
#include "Classes/MiniGames/Arrangement/MGFamilyTree.h"
#include "Classes/MiniGames/Arrangement/MGMusicalVault.h"
#include "Classes/MiniGames/Arrangement/MGPhotoSlides.h"
#include "Classes/MiniGames/Circuits/MGNetworkLogIn.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

using engine::Vec2;

namespace {

class BoardPuzzles : public GameTest {
protected:
    template <class Game> static const Game& puzzle() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }
    static Vec2 at(const std::string& path) { return sight::middleOf(*walker::openPuzzle()->getNode(path)); }
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }

    void drag(std::initializer_list<Vec2> path, double rest = 1.2) {
        player().slide(path);
        pass(rest);
    }
    bool reopen(const std::string& scene) { return play("back\nexpect scene TEST_START\nwait") && open(scene); }
    void look(const std::string& name) {
        if (std::getenv("PICTURES")) picture(name);
    }
};

TEST_F(BoardPuzzles, onlyAFingerThatRestsOnTheScannerLogsInAndASpoiltSaveIsHarmless) {
    ASSERT_TRUE(start("MG_NETWORK_LOGIN"));
    const Vec2 beside = at("cr_fingerprint") + Vec2(600, 0);
    player().slide(std::array{beside, beside + Vec2(30, 0)}, 3);
    player().tapAt(at("cr_fingerprint"), 0.8);
    pass(3);
    EXPECT_EQ(profile().getSessionInt("NETWORK_STATE", 0), 0);

    ASSERT_TRUE(play("solve 1\nwait"));
    const SignalGrid built = puzzle<MGNetworkLogIn>().getGrid();
    for (int taps = 0; taps < 3; ++taps) player().tapAt(at("tpl_1/el_1_2"));
    pass(1);
    EXPECT_EQ(profile().getSessionInt("LEVEL_ONE_FINISH", 0), 1);
    const unsigned turned = puzzle<MGNetworkLogIn>().getGrid().pieces.at({2, 1}).mask;
    EXPECT_EQ(SignalGrid::circleShift4Bits(turned), built.pieces.at({2, 1}).mask);

    profile().setSessionString("STATE_tpl_1_row_0", "???????");
    ASSERT_TRUE(reopen("MG_NETWORK_LOGIN"));
    EXPECT_EQ(puzzle<MGNetworkLogIn>().getGrid().pieces.at({2, 1}).mask, turned);
    EXPECT_EQ(puzzle<MGNetworkLogIn>().getGrid().pieces.at({0, 1}).mask, built.pieces.at({0, 1}).mask);
}

TEST_F(BoardPuzzles, theSlideShowStopsAtTheFirstWrongPhoto) {
    ASSERT_TRUE(start("MG_PHOTO_SLIDES"));
    ASSERT_TRUE(play("solve 1\ntap btn_play_main\nwait\nexpect sight cells/2/wrong_halo"));
    look("slides-wrong");
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "MG_PHOTOSLIDES_CURRENT_LEVEL", 0), 0);
    ASSERT_TRUE(play("solve 2\nwait"));
    EXPECT_FALSE(sight::find("wrong_halo"));
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "MG_PHOTOSLIDES_CURRENT_LEVEL", 0), 1);
}

TEST_F(BoardPuzzles, aPinnedPhotoDoesNotGiveWay) {
    ASSERT_TRUE(start("MG_PHOTO_SLIDES"));
    ASSERT_TRUE(play("wait"));
    drag({at("cells/2"), at("cells/0") - Vec2(150, 0)});
    drag({at("cells/3"), at("cells/4") + Vec2(150, 0)});
    look("slides-pinned");
    std::vector<int> photos;
    for (const auto& cell : puzzle<MGPhotoSlides>().getCells()) photos.push_back(cell.frame->index);
    EXPECT_THAT(photos, testing::ElementsAre(0, 2, 3, 1, 4));
}

TEST_F(BoardPuzzles, aResetPutsTheChipsBackAndKeepsTheLevelsCount) {
    ASSERT_TRUE(start("MG_MANUAL_LINKING"));
    ASSERT_TRUE(play("solve 3\ntap cr_reset\nwait"));
    EXPECT_EQ(profile().getSessionString("CHIP_bTPL_1", ""), "2_0");
    EXPECT_EQ(profile().getSessionInt("MG_MANUAL_1_MVS_R", -1), 0);
    EXPECT_EQ(profile().getSessionInt("MG_MANUAL_1_MVS_F", -1), 3);
    ASSERT_TRUE(play("solve 5\nexpect MG_MANUAL_LINKING1@END\nsolve 11"));
    look("linking-last");
}

TEST_F(BoardPuzzles, linkingGoesOnHoweverQuicklyAnArrowIsTappedAgain) {
    ASSERT_TRUE(start("MG_MANUAL_LINKING"));
    ASSERT_TRUE(play("wait"));
    for (int frames = 0; frames < 30; ++frames) {
        player().tapAt(at("cr_arrow_left"));
        game().pass(frames * walker::GameRun::frameTime);
    }
    EXPECT_TRUE(play("wait"));
}

TEST_F(BoardPuzzles, theFirstWrongNoteIsForgivenAndTheTilesKeepTheirPlaces) {
    ASSERT_TRUE(start("MG_MUSICAL_VAULT"));
    const auto misplace = [&](const std::string& note, int col) {
        const Vec2 cell = puzzle<MGMusicalVault>().getStavePosition({8, col});
        drag({at("monitor/monitor_1/" + note), walker::openPuzzle()->getNode("monitor/monitor_1")->convertToWorldSpace(cell - Vec2(0, 70))});
    };
    misplace("note_0", 1);
    EXPECT_FALSE(Flag{"DONE_MISTAKE_IN_FIRST"});
    misplace("note_2", 4);
    EXPECT_TRUE(Flag{"DONE_MISTAKE_IN_FIRST"});
    look("vault-wrong");

    ASSERT_TRUE(play("solve 8\nexpect MG_MUSIC_LOCK1@END\nwait"));
    const auto tiles = puzzle<MGMusicalVault>().getPicture().tiles;
    ASSERT_TRUE(reopen("MG_MUSICAL_VAULT"));
    EXPECT_EQ(puzzle<MGMusicalVault>().getPicture().tiles, tiles);
    look("vault-tiles");
    ASSERT_TRUE(play("skip"));
}

TEST_F(BoardPuzzles, noPlateIsLostAndATreeThatWasLeftWholeIsWon) {
    ASSERT_TRUE(start("MG_FAMILY_TREE"));
    pass(1);
    const auto inRolodex = [&] {
        std::ptrdiff_t count = 0;
        for (const Rolodex::Pair& pair : puzzle<MGFamilyTree>().getRolodex().getPairs()) count += 2 - std::ranges::count(pair, 0);
        return count;
    };
    // A top corner's plate can't lock, wherever it falls.
    while (std::ranges::count(puzzle<MGFamilyTree>().getRolodex().shown(), 7) == 0) ASSERT_TRUE(play("tap cr_left_arrow\nwait"));
    const Vec2 box = at(puzzle<MGFamilyTree>().getRolodex().shown()[0] == 7 ? "cr_left_box" : "cr_right_box");
    const auto& plate = puzzle<MGFamilyTree>().getStack().plates.at(7);
    drag({box, box + Vec2(0, 200), puzzle<MGFamilyTree>().getGrip(plate.targetCells)});
    const auto fallen = plate.currentCells;
    ASSERT_FALSE(fallen.empty());
    EXPECT_EQ(fallen.front().row, 0);

    // With both boxes full it flies back; the next plate that misses the frame goes back to its box.
    while (!puzzle<MGFamilyTree>().getRolodex().isShownPairFull()) ASSERT_TRUE(play("tap cr_left_arrow\nwait"));
    drag({puzzle<MGFamilyTree>().getGrip(fallen), box});
    EXPECT_EQ(plate.currentCells, fallen);
    look("tree-fallen");
    ASSERT_TRUE(play("wait"));
    drag({box, box + Vec2(0, 300)});
    EXPECT_EQ(inRolodex(), 7);
    ASSERT_TRUE(play("tap reset_btn\nwait"));
    EXPECT_EQ(inRolodex(), 8);

    for (const auto& [id, each] : puzzle<MGFamilyTree>().getStack().plates)
        for (const squares::Square cell : each.targetCells) profile().setSessionInt("NODE_NAME" + cell.name(), id);
    ASSERT_TRUE(reopen("MG_FAMILY_TREE"));
    ASSERT_TRUE(play("expect MG_FAMILY_TREE@END"));
}

TEST_F(BoardPuzzles, aBlockedSwipeTeachesTheBoxAndAResetStopsWhatGlides) {
    ASSERT_TRUE(start("MG_ANTIQUE_BOX"));
    ASSERT_TRUE(game().passUntil([&] { return puzzle<MGAntiqueBox>().isTakingTouches(); }, 10));
    const auto tile = [&](char id) { return sight::middleOf(*puzzle<MGAntiqueBox>().getTileNode(id)); };
    const std::string laidOut = puzzle<MGAntiqueBox>().getBoard().tiles;
    const Vec2 home = tile('x');

    drag({tile('1'), tile('1') - Vec2(200, 0)}, 2);
    EXPECT_EQ(TutorialsSystem::getInstance().getRunningTutorialID(), "MG_ANTIQUE_BOX");
    look("box-tutorial");
    drag({tile('x'), tile('x') + Vec2(200, 0)});
    EXPECT_EQ(puzzle<MGAntiqueBox>().getBoard().tiles, laidOut);
    drag({tile('2'), tile('2') - Vec2(0, 200)}, 2);
    EXPECT_EQ(TutorialsSystem::getInstance().getRunningTutorialID(), "");

    drag({tile('x'), tile('x') + Vec2(200, 0)}, 0);
    player().tapAt(at("cr_reset"));
    pass(4);
    EXPECT_EQ(puzzle<MGAntiqueBox>().getBoard().tiles, laidOut);
    EXPECT_NEAR(tile('x').distance(home), 0, 1);
}

// The player left, or the game ended, while the last move still showed.
TEST_F(BoardPuzzles, aLevelThatIsFoundSolvedIsWon) {
    ASSERT_TRUE(start("MG_MANUAL_LINKING"));
    profile().setSessionString("CHIP_aTPL_1", "1_1");
    profile().setSessionString("CHIP_bTPL_1", "1_2");
    ASSERT_TRUE(reopen("MG_MANUAL_LINKING"));
    EXPECT_TRUE(play("expect MG_MANUAL_LINKING1@END"));

    ASSERT_TRUE(reopen("MG_NETWORK_LOGIN"));
    const auto level = [] { return profile().getSessionInt("NETWORK_STATE", 0); };
    while (level() < 2) ASSERT_TRUE(play("solve 1"));
    ASSERT_TRUE(play("wait"));
    profile().setSessionInt("NETWORK_STATE", 1);
    ASSERT_TRUE(reopen("MG_NETWORK_LOGIN"));
    EXPECT_TRUE(game().passUntil([&] { return level() == 2; }, 3));
    EXPECT_TRUE(play("solve"));
}

// A game that stops while the question closes would otherwise leave the player in a chapter with no way out.
TEST_F(BoardPuzzles, aPaidSkipEndsTheChapterAtOnce) {
    for (const auto& [scene, chapter] : {std::pair("MG_ANTIQUE_BOX", "CH33"), {"MG_OVERSEERS_BOOK_LOCK", "CH34"}}) {
        SCOPED_TRACE(scene);
        ASSERT_TRUE(start(scene));
        ASSERT_TRUE(play("mind WND_QUESTION_DIALOG\ntap btn_skip"));
        pass(1);
        player().touch(engine::TouchPhase::Began, sight::middleOf(*sight::find("btn_yes")));
        player().touch(engine::TouchPhase::Ended, sight::middleOf(*sight::find("btn_yes")));
        ASSERT_TRUE(game().passUntil([] { return walker::openPuzzle()->isMGComplete(); }, 2));
        EXPECT_EQ(profile().getCurrentChapterID(), chapter);
        ASSERT_TRUE(game().passUntil([] { return !walker::openPuzzle(); }));
        ASSERT_TRUE(play("forget WND_QUESTION_DIALOG\nwait"));
    }
}

} // namespace
