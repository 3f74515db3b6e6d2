#include "Classes/MiniGames/Arrangement/MGBurntPicture.h"
#include "Classes/MiniGames/Arrangement/MGWordDrops.h"
#include "Classes/MiniGames/Circuits/MGElectricPanel.h"
#include "Classes/MiniGames/Circuits/MGHatchLock.h"
#include "Classes/MiniGames/Circuits/MGUSBHack.h"
#include "Classes/MiniGames/Locks/MGMetalBoxLock.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

using engine::Vec2;

namespace {

// The wrong moves and detours that no solver takes.
class MachinePuzzles : public GameTest {
protected:
    template <class Game> static const Game& puzzle() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }
    static engine::Node& node(const std::string& path) { return *walker::openPuzzle()->getNode(path); }
    static Vec2 at(const std::string& path) { return sight::middleOf(node(path)); }

    void carry(const Vec2& from, const Vec2& to) {
        player().slide(std::array{from, to});
        pass(0.7);
    }

    // For what hangs up and to the left of the finger.
    void hang(const std::string& thing, const std::string& target) {
        const Vec2 half = node(thing).getContentSize().toVec() / 2;
        carry(at(thing), node(target).getParent()->convertToWorldSpace(node(target).getPosition() + Vec2(half.x, -half.y)));
    }

    void crank(float radians) {
        std::vector<Vec2> arc;
        for (float share = 0; share <= 1; share += 0.05f) arc.push_back(at("gear_85") + Vec2(std::cos(share * radians), std::sin(share * radians)) * 70);
        player().slide(arc, std::abs(radians) / 2);
    }

    [[nodiscard]] bool reopen(const std::string& scene) { return play("wait\nback\nexpect scene TEST_START\nwait") && open(scene); }
};

TEST_F(MachinePuzzles, aScrapDroppedBetweenTwoJoinsThemStraightAlsoAfterReopening) {
    ASSERT_TRUE(start("MG_BURNT_PICTURE"));
    const auto place = [](Vec2 point) { return node("assembled").convertToWorldSpace(point); };
    carry(at("assembled/piece_1"), place({1300, 768}));
    carry(at("assembled/piece_3"), place({1920, 790}));
    carry(at("assembled/piece_2"), place({1630, 760}));
    carry(at("assembled/piece_12"), place({200, 768}));
    EXPECT_GT(node("assembled/piece_12").getPositionX(), 500);
    EXPECT_EQ(Saved<int>{"CONNECT_COUNT"}.get(), 1);
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_EQ(puzzle<MGBurntPicture>().getParts().size(), 10u);
        const Vec2 first = node("assembled/piece_1").getPosition();
        EXPECT_LT(node("assembled/piece_2").getPosition().distance(first + Vec2(300, 0)), 1);
        EXPECT_LT(node("assembled/piece_3").getPosition().distance(first + Vec2(600, 0)), 1);
        EXPECT_LT(node("assembled/piece_2").getLocalZ(), 100);
        if (visit == 0) ASSERT_TRUE(reopen("MG_BURNT_PICTURE"));
    }
}

TEST_F(MachinePuzzles, aPlanSnapsOnlyOnceItWasTurned) {
    ASSERT_TRUE(start("MG_VENT_MAPS"));
    node("page_1").setRotation(33);
    for (const char* visit : {"the first", "the second"}) {
        SCOPED_TRACE(visit);
        carry(at("page_1"), at("page_1") + Vec2(100, 50));
        EXPECT_EQ(node("page_1").getRotation(), 33);
        ASSERT_TRUE(reopen("MG_VENT_MAPS"));
    }
    carry(at("page_1"), at("page_1") + Vec2(100, 50));
    carry(at("page_1/rotation_icon"), at("page_1/rotation_icon") - Vec2(0, 40));
    EXPECT_EQ(node("page_1").getRotation(), 90);
}

TEST_F(MachinePuzzles, aPlanThatStillTurnedAsTheGameWasStoppedSnapsNextTime) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start("MG_VENT_MAPS"));
        node("page_1").setRotation(33);
        carry(at("page_1"), at("page_1") + Vec2(100, 50));
        player().slide(std::array{at("page_1/rotation_icon"), at("page_1/rotation_icon") - Vec2(0, 40)});
    });
    ASSERT_TRUE(start("MG_VENT_MAPS"));
    EXPECT_NE(std::fmod(node("page_1").getRotation(), 90), 0);
    carry(at("page_1"), at("page_1") + Vec2(50, 0));
    EXPECT_EQ(std::fmod(node("page_1").getRotation(), 90), 0);
}

TEST_F(MachinePuzzles, aNoteThatWasLeftFinishedIsWonOnOpening) {
    ASSERT_TRUE(start("MG_WORD_DROPS"));
    for (const auto& tile : puzzle<MGWordDrops>().getTiles()) tile.node->setPosition(tile.finalPoint);
    ASSERT_TRUE(play("back\nexpect scene TEST_START\nwait"));
    ASSERT_TRUE(open("MG_WORD_DROPS"));
    EXPECT_TRUE(play("expect MG_WORD_DROPS@END\nexpect scene TEST_START"));
}

TEST_F(MachinePuzzles, adaptersSwapAndSparkAndASkipSortsThemOut) {
    ASSERT_TRUE(start("MG_ELECTRIC_PANEL"));
    const auto cellOf = [](int adapter) { return puzzle<MGElectricPanel>().getAdapters().at(adapter).cellId; };
    hang("adapter_1", "cell_2");
    hang("adapter_2", "cell_6");
    EXPECT_FALSE(Flag{"SPARK_INITED"});
    hang("adapter_4", "cell_6");
    EXPECT_LT(cellOf(2), 0);
    EXPECT_TRUE(Flag{"SPARK_INITED"});
    hang("adapter_3", "cell_10");
    hang("adapter_3", "cell_2");
    EXPECT_EQ(cellOf(1), 10);
    EXPECT_FALSE(node("wire_6_9_b/anim_sparkle").isVisible());
    hang("adapter_8", "cell_4");
    ASSERT_TRUE(play("tap cr_switcher\nwait"));
    EXPECT_FALSE(walker::openPuzzle()->isMGComplete());
    EXPECT_TRUE(play("skip"));
}

TEST_F(MachinePuzzles, oneBoltAloneSlidesBackAndSoDoBothWhenTheChainIsBroken) {
    ASSERT_TRUE(start("MG_HATCH_LOCK"));
    const auto drawn = [](const std::string& bolt) { return 0.5f - node(bolt + "_lock_clip/" + bolt + "_lock").getAnchorPoint().x; };
    hang("gear_55_1", "gear_point_1");
    hang("gear_70_1", "gear_point_2");
    EXPECT_LT(at("gear_70_1").distance(at("gear_70_1_zero")), 1) << "it overlaps its neighbour";
    ASSERT_TRUE(play("solve 2\nwait"));
    crank(-0.5f);
    EXPECT_EQ(drawn("upper"), 0);
    pass(1);
    crank(1);
    EXPECT_GT(drawn("upper"), 0.001f);
    EXPECT_EQ(drawn("down"), 0);
    pass(1);
    EXPECT_NEAR(drawn("upper"), 0, 1e-5);
    crank(6);
    pass(1);
    EXPECT_FALSE(walker::openPuzzle()->isMGComplete());

    ASSERT_TRUE(play("solve 3\nwait"));
    crank(0.8f);
    ASSERT_TRUE(reopen("MG_HATCH_LOCK"));
    EXPECT_GT(drawn("down"), 0.02f);
    picture("hatch-half-open");
    hang("gear_55_1", "gear_point_8");
    EXPECT_NEAR(drawn("upper") + drawn("down"), 0, 1e-5);
    EXPECT_TRUE(play("skip"));
}

TEST_F(MachinePuzzles, eitherHeadLeadsBothLinesAndAResetSendsTheDotsHome) {
    ASSERT_TRUE(start("MG_METAL_BOX_LOCK"));
    const MirroredLines& lines = puzzle<MGMetalBoxLock>().getLines();
    const auto lead = [&](const std::string& head, std::initializer_list<MirroredLines::sLocation> points) {
        player().touch(engine::TouchPhase::Began, at(head));
        for (const auto& point : points) {
            player().touch(engine::TouchPhase::Moved, puzzle<MGMetalBoxLock>().toWorld(lines.positionOf(point)));
            pass(0.6);
        }
        player().touch(engine::TouchPhase::Ended, at(head));
    };
    const std::string exit = "zone/exit_g/";
    lead("zone/blink_g", {{4, 4}, {4, 2}, {2, 2}});
    EXPECT_EQ(lines.holderOf({2, 2}), MirroredLines::COLOR_GREEN);
    EXPECT_EQ(lines.holderOf({3, 3}), MirroredLines::COLOR_BLUE);
    EXPECT_TRUE(node(exit + "enter_g_core/dots/1/dot_1/dot_g").isVisible());
    ASSERT_TRUE(play("tap cr_reset\nwait"));
    EXPECT_FALSE(node(exit + "enter_g_core/dots/1/dot_1/dot_g").isVisible());

    lead("zone/blink_b", {{0, 4}, {-1, 4}});
    EXPECT_TRUE(node(exit + "enter_g_st_wrong").isVisible());
    lead("zone/blink_b", {{0, 3}});
    EXPECT_FALSE(node(exit + "enter_g_st_wrong").isVisible());
}

TEST_F(MachinePuzzles, theHackTeachesItsButtonAndSurvivesAStopAndAReset) {
    ASSERT_TRUE(start("MG_USB_HACK"));
    const auto& hack = puzzle<MGUSBHack>();
    const auto& slots = hack.getCurLevelInfo()->commandPanel.getAllCmds();
    const auto types = [&] {
        std::vector<hack::eCmdType> all;
        for (const auto& slot : slots) all.push_back(slot.type);
        return all;
    };
    const auto defaults = types();
    ASSERT_TRUE(play("tap cr_bbt"));
    pass(1.5);
    EXPECT_EQ(TutorialsSystem::getInstance().getRunningTutorialID(), "MG_USB_HACK");
    picture("usb-tutorial");
    player().tapAt(at("button_start"));
    pass(1.3);
    EXPECT_TRUE(hack.isRunning());
    EXPECT_EQ(TutorialsSystem::getInstance().getRunningTutorialID(), "");
    picture("usb-running");

    // Stopped while it shows its failure, and started again at once.
    ASSERT_TRUE(did(player().await("the failure", [&] { return slots[0].node->getColor().g < 200; })));
    player().tapAt(at("button_stop"));
    pass(0.4);
    EXPECT_FALSE(hack.isRunning());
    player().tapAt(at("button_start"));
    pass(1.5);
    EXPECT_TRUE(hack.isRunning());
    ASSERT_TRUE(did(player().await("its end", [&] { return !hack.isRunning(); })));
    ASSERT_TRUE(play("wait"));

    for (const auto& [from, to] : {std::pair{0u, 3u}, {1u, 6u}, {5u, 0u}, {7u, 4u}}) carry(sight::middleOf(*slots[from].node), sight::middleOf(*slots[to].node));
    EXPECT_EQ(Saved<int>{"CMD_SWAPS_1"}.get(), 4);
    ASSERT_TRUE(play("tap cr_reset\nwait"));
    EXPECT_EQ(types(), defaults);
}

} // namespace
