#include "Classes/Hud/MainSessionGui.h"
#include "Classes/MiniGames/Lab/MGCharcoalMixture.h"
#include "Classes/MiniGames/Lab/MGCheckInfection.h"
#include "Classes/MiniGames/Lab/MGSynthesizer.h"
#include "Classes/MiniGames/Lab/Rations.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/ui/ScrollView.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

using engine::Vec2;
using testing::ElementsAre;

namespace {

class LabPuzzles : public GameTest {
protected:
    template <class Game> static const Game& puzzle() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }
    static engine::Node& node(const std::string& path) { return *walker::openPuzzle()->getNode(path); }
    static Vec2 at(const std::string& path) { return sight::middleOf(node(path)); }

    // Sideways first, as a sample needs it.
    void carry(const std::string& from, const std::string& to) {
        player().slide(std::array{at(from), at(from) + Vec2(80, 0), at(to)});
        pass(0.8);
    }
};

TEST(Rations, areDealtAgainWhereTheFirstFitFailsAndNotAtAllWhereNothingFits) {
    const rations::Foods anything, noCheese(0b10);
    EXPECT_THAT(*rations::deal({0, 1, 2, 0}, std::array{anything, anything}, 2), ElementsAre(rations::Row{0, 1}, rations::Row{2, 0}));
    EXPECT_THAT(*rations::deal({0, 2, 1, 0}, std::array{anything, noCheese}, 2), ElementsAre(rations::Row{0, 1}, rations::Row{2, 0}));
    EXPECT_FALSE(rations::deal({0, 1, 1, 2}, std::array{anything, noCheese}, 2));
    EXPECT_FALSE(rations::deal({0, 1, 2}, std::array{anything, anything}, 2));
}

TEST_F(LabPuzzles, aSkipPoursTheExcessWhereThereIsRoom) {
    ASSERT_TRUE(start("MG_SYNTHESIZER"));
    ASSERT_TRUE(play("tap cr_arrow_right_to_left cr_arrow_left_to_center\nwait"));
    EXPECT_THAT(puzzle<MGSynthesizer>().getFlasks().levels, ElementsAre(3, 7, 0));
    picture("synthesizer-overfilled");
    EXPECT_TRUE(Flag{"CORRECT_VALUE_EXCEEDED"});
    EXPECT_EQ(Saved<int>{"INACTIVE_ARROWS_TAP_COUNT"}.get(), 1);

    // More water than the left flask holds.
    for (const auto& [key, level] : {std::pair("WATER_LEVEL_LEFT", 10), {"WATER_LEVEL_CENTER", 7}}) Saved<int>{key}.set(level);
    ASSERT_TRUE(play("back\nexpect scene TEST_START\nwait"));
    ASSERT_TRUE(open("MG_SYNTHESIZER"));
    player().isCalledAway = [] { return puzzle<MGSynthesizer>().getFlasks().levels[Flasks::Center] == 6; };
    EXPECT_FALSE(play("skip"));
    EXPECT_THAT(puzzle<MGSynthesizer>().getFlasks().levels, ElementsAre(10, 6, 1));
    player().isCalledAway = nullptr;
    EXPECT_TRUE(play("expect scene TEST_START"));
}

TEST_F(LabPuzzles, whoTapsTheSynthesizersRemarkAwayPoursNothing) {
    ASSERT_TRUE(start("MG_SYNTHESIZER"));
    ASSERT_TRUE(play("tap cr_arrow_center_to_left"));
    pass(0.5);
    player().tapAt(at("cr_arrow_left_to_right") - Vec2(0, 40)); // where it lies under one line already
    pass(0.5);
    EXPECT_EQ(sight::hud()->getRunningBBT(), "");
    EXPECT_THAT(puzzle<MGSynthesizer>().getFlasks().levels, ElementsAre(10, 0, 0));
}

TEST_F(LabPuzzles, charcoalIsWeighedInOrderAndAStepThatWasLeftIsFinished) {
    ASSERT_TRUE(start("MG_CHARCOAL_MIXTURE"));
    carry("coal_1_cr", "mortar");
    EXPECT_TRUE(node("coal_1").isVisible()) << "it isn't weighed yet";
    carry("coal_2_cr", "left_bowl");
    carry("coal_1_cr", "right_bowl");
    carry("weight_30_cr", "right_bowl");
    EXPECT_FALSE(node("red_lm").isVisible());
    EXPECT_EQ(puzzle<MGCharcoalMixture>().countDetectedWeights(), 0);

    while (!Flag{"RED_BAG_EMPTY_STARTED"}) ASSERT_TRUE(play("solve 1"));
    ASSERT_FALSE(Flag{"PUT_PESTLE_FINISHED"});
    ASSERT_TRUE(play("back\nexpect scene TEST_START\nwait"));
    ASSERT_TRUE(open("MG_CHARCOAL_MIXTURE"));
    picture("charcoal-mortar");
    EXPECT_TRUE(play("tap mortar_tap\ndrag mortar_cr to table\ndrag mortar_cr to glass\ntap glass_tap\nexpect item CHARCOAL_MIXTURE"));
}

TEST_F(LabPuzzles, samplesAreShownHowToMoveAndChangePlaces) {
    const auto saved = [] { return std::array{Saved<int>{"MRG_1"}.get(), Saved<int>{"MRG_2"}.get()}; };
    ASSERT_TRUE(start("MG_FOOD_SAMPLES"));
    ASSERT_TRUE(play("expect sight tutorial_layer/sample"));
    pass(0.9);
    picture("samples-tutorial");
    ASSERT_TRUE(play("wait"));
    player().tapAt(at("pattern"));
    EXPECT_GT(sight::find("tutorial_layer/sample")->getNumberOfRunningActions(), 0u) << "a tap beside the things shows it again";
    ASSERT_TRUE(play("wait"));
    player().tapAt(at("cr_arrow_top"));
    EXPECT_EQ(sight::find("tutorial_layer/sample")->getNumberOfRunningActions(), 0u) << "the list is at its top, but its arrow isn't beside the things";

    carry("samples_panel/sample_1", "merge_point_1");
    pass(1);
    EXPECT_TRUE(TutorialsSystem::getInstance().isTutorialCompleted("MG_FOOD_SAMPLES"));
    carry("samples_panel/sample_2", "merge_point_2");
    carry("merge_point_1", "merge_point_2");
    EXPECT_THAT(saved(), ElementsAre(2, 1));
    carry("samples_panel/sample_3", "merge_point_1");
    EXPECT_THAT(saved(), ElementsAre(3, 1));
    EXPECT_GT(at("samples_panel/sample_2").y, at("samples_panel/sample_4").y) << "it takes the other's place";
    carry("merge_point_1", "pattern");
    carry("merge_point_2", "samples_panel/sample_2");
    EXPECT_THAT(saved(), ElementsAre(3, 0));
    EXPECT_FALSE(node("samples_panel/holder").isVisible());

    ASSERT_TRUE(play("hold cr_arrow_bot 2\nwait"));
    EXPECT_NEAR(dynamic_cast<engine::ScrollView&>(node("samples_panel")).getScrolledPercent().y, 100, 0.1);
}

TEST_F(LabPuzzles, theMicroscopeIsAsItWasLeftAfterARestart) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start("MG_CHECK_INFECTION"));
        picture("microscope-blurred");
        const float scrolled = node("items_screen/container").getPositionY();
        ASSERT_TRUE(play("slide cr_items_screen 0.5,0.9 0.5,0.1\nwait"));
        EXPECT_LT(node("items_screen/container").getPositionY(), scrolled);
        EXPECT_FLOAT_EQ(node("items_screen/container").getPositionY(), node("items_screen").getContentSize().height);
        while (puzzle<MGCheckInfection>().getCurrentLevel() == 0) ASSERT_TRUE(play("solve 1"));
        EXPECT_EQ(node("btn_1").getColor(), engine::Color3()) << "nothing is left there";
        EXPECT_EQ(node("btn_2").getColor(), (engine::Color3{0, 255, 0}));
        ASSERT_TRUE(play("back\nexpect scene TEST_START\nwait 5"));
    });
    ASSERT_TRUE(start("MG_CHECK_INFECTION"));
    const auto& microscope = puzzle<MGCheckInfection>();
    EXPECT_EQ(microscope.getCurrentLevel(), 1);
    EXPECT_TRUE(microscope.isInFocus());
    EXPECT_EQ(node("items_screen/container").getChildren().size(), 4u);
    EXPECT_LT(node("frame_back").getAnchorPoint().x, 0.49f);
}

} // namespace
