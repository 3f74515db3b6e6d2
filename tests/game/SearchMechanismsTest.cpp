#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/HiddenObjects/Ring.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/scene/Protocols.h"
#include "tests/game/GameTest.h"

namespace {

// Props of the hidden-object rooms that depend on one another, worked in another order than the hints'.
class SearchMechanisms : public GameTest {
protected:
    void SetUp() override {
        options.energy = 5'000;
        ASSERT_TRUE(start());
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
    }

    static HOSessionLogic& room() { return dynamic_cast<HOSessionLogic&>(*sight::session()->getSessionLogic()); }
    static int energy() { return InventorySystem::getInstance().getEnergy(); }
    static bool isWithinReach(const char* object) { return room().isHOGatharable(object); }
};

TEST_F(SearchMechanisms, theWardrobesDoorsAndDrawersAreInOneAnothersWay) {
    ASSERT_TRUE(open("HO_GOTHIC_SUITE", "TPL_1"));
    ASSERT_TRUE(play("tap cr_left_side_door\nwait"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_giftbox_dragger"));
    EXPECT_TRUE(isWithinReach("heart"));

    const int before = energy();
    ASSERT_TRUE(play("drag cr_giftbox_dragger to gift_box_box\nwait"));
    EXPECT_EQ(energy(), before) << "the box is behind a shut door";

    ASSERT_TRUE(play("tap cr_left_centr_door_op\nwait"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_giftbox_dragger"));
    EXPECT_FALSE(isWithinReach("heart"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_heart_bbt"));

    ASSERT_TRUE(open("TEST_START"));
    ASSERT_TRUE(open("HO_GOTHIC_SUITE", "TPL_2"));
    ASSERT_TRUE(play("tap cr_cu_jewelry_shelf\ntap cr_shelf_center_op\ntap cr_medallion\ntap cr_shelf_bot_op\ntap cr_tulip_bbt\nwait"));
    EXPECT_TRUE(isWithinReach("cat"));
    EXPECT_FALSE(isWithinReach("black_rose_2"));
    ASSERT_TRUE(play("tap cr_shelf_center_cl\nwait"));
    EXPECT_FALSE(isWithinReach("cat"));
    EXPECT_TRUE(isWithinReach("black_rose_2"));

    ASSERT_TRUE(open("HO_GOTHIC_SUITE", "TPL_3"));
    ASSERT_TRUE(play("tap cr_cu_jewelry_shelf\nfind gothic_key\nwait"));
    EXPECT_FALSE(isWithinReach("mandrake")) << "it lies behind the drawer";
}

TEST_F(SearchMechanisms, aRingOutOfTurnGoesBackForNothing) {
    ASSERT_TRUE(open("HO_RAVODAVU_KEEP", "TPL_1"));
    const int before = energy();
    ASSERT_TRUE(play("drag cr_piece_pink to anim_pyramid\nwait 2\nexpect sight pyramid_pink_part"));
    EXPECT_EQ(energy(), before);
    ASSERT_TRUE(play("drag cr_piece_green to anim_pyramid\ndrag cr_piece_pink to anim_pyramid\nwait"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_piece_pink"));
}

TEST_F(SearchMechanisms, thePrinterFillsTheRestOfItsBar) {
    const auto percent = [] { return std::stoi(dynamic_cast<engine::LabelProtocol&>(*room().getCUNode("screen/progress_bar_label")).getString()); };
    ASSERT_TRUE(open("HO_CREATIVE_HUB", "TPL_1"));
    ASSERT_TRUE(play("tap cr_cu_printer\nwait"));
    EXPECT_EQ(percent(), 70);
    ASSERT_TRUE(play("tap cr_play"));
    pass(0.25);
    EXPECT_THAT(percent(), testing::AllOf(testing::Gt(70), testing::Lt(100)));
    EXPECT_FALSE(isWithinReach("spaceship"));
    pass(1.5);
    EXPECT_EQ(percent(), 100);
    EXPECT_TRUE(isWithinReach("spaceship"));
}

TEST_F(SearchMechanisms, aHologramThatFadedWithItsProjectorComesBackWithIt) {
    ASSERT_TRUE(open("HO_CREATIVE_HUB", "TPL_1"));
    ASSERT_TRUE(play("tap cr_cu_pillows\ntap cr_button_on_off\nwait 1\ntap cr_button_on_off\nwait 1\ntap cr_button_on_off"));
    pass(0.6);
    const engine::Node* hologram = room().getCUNode("anim_clipper/castle");
    EXPECT_TRUE(hologram->isVisible());
    EXPECT_GT(hologram->getOpacity(), 180);
}

TEST_F(SearchMechanisms, theLaboratoryGetsOverHaste) {
    ASSERT_TRUE(open("HO_LABORATORY", "TPL_1"));
    ASSERT_TRUE(play("tap cr_box_with_balons\ndrag cr_balon_drag to anim_gas\nwait 1\ntap cr_gas_fire\nwait 1\ntap cr_gas_fire\nwait 1\ntap cr_gas_fire"));
    // While the burner lights again.
    player().slide(std::array{sight::middleOf(*sight::find("cr_water_drag")), sight::middleOf(*sight::find("anim_gas"))}, 0.15);
    pass(3);
    EXPECT_TRUE(isWithinReach("boiled_water"));

    ASSERT_TRUE(play("tap cr_cu_laptop\ndrag cr_cd_drag to anim_laptop"));
    room().teleportToScene("TEST_START", "DEFAULT");
    ASSERT_TRUE(play("expect scene TEST_START"));
    ASSERT_TRUE(open("HO_LABORATORY", "TPL_1"));
    EXPECT_TRUE(play("tap cr_cu_laptop\nexpect sight photo_1\ntap cr_left\nexpect sight photo_4"));
}

TEST_F(SearchMechanisms, theVaultsPyramidAndStrips) {
    ASSERT_TRUE(open("HO_VAULT", "TPL_2"));
    ASSERT_TRUE(play("tap cr_cu_overseers_statue\ntap cr_rag\ndrag cr_pyramid_drag to anim_pyramid\ntap cr_pyramid_base\nwait 1"));
    EXPECT_TRUE(isWithinReach("medusa"));

    ASSERT_TRUE(play("close\ntap cr_cu_ancient_writing\ntap cr_button_2 cr_button_3 cr_button_4\nwait 1\nexpect sight cr_sailing_ship_bbt"));
    EXPECT_FALSE(isWithinReach("sailing_ship"));
    ASSERT_TRUE(play("tap cr_button_3"));
    EXPECT_FALSE(isWithinReach("sailing_ship")) << "a strip still moves";
    pass(1);
    EXPECT_TRUE(isWithinReach("sailing_ship"));
}

class HintedSearch : public SearchMechanisms, public testing::WithParamInterface<std::pair<const char*, const char*>> {};

// Unlike the walker, this player takes even what is listed only where a hint points at it.
TEST_P(HintedSearch, isFinishedByDoingOnlyWhatIsPointedAt) {
    const auto [scene, mode] = GetParam();
    ASSERT_TRUE(open(scene, mode));
    for (int step = 0; step < 120 && sight::sceneID() == scene; ++step) {
        HOSessionLogic::Hints hints;
        room().generateHintsDataToVisualization(hints);
        const bool isDrag = hints.size() > 1 && dynamic_cast<QVCatcherNode*>(hints.front().node) && !hints.front().node->getName().starts_with("cr_button_");
        if (isDrag) player().slide(std::array{sight::placeToTouch(*hints.front().node), sight::middleOf(*hints.back().node)}, 0.4);
        else if (!hints.empty()) player().tapAt(sight::placeToTouch(*hints.front().node));
        else if (sight::isInCloseup()) player().pressBackKey();
        pass(1.5);
    }
    EXPECT_NE(sight::sceneID(), scene);
}

INSTANTIATE_TEST_SUITE_P(Story, HintedSearch,
                         testing::Values(std::pair("HO_GOTHIC_SUITE", "TPL_1"), std::pair("HO_RAVODAVU_KEEP", "TPL_1"), std::pair("HO_CREATIVE_HUB", "TPL_1"),
                                         std::pair("HO_LABORATORY", "TPL_1"), std::pair("HO_VAULT", "TPL_1"), std::pair("FOYER_SHELF_HO", "TPL_1")),
                         [](const auto& search) { return std::string(search.param.first); });

TEST(Ring, theShorterWayIsTakenAndATieGoesForward) {
    const struct { int from, to, count; bool forward; } cases[] = {{0, 1, 4, true}, {2, 1, 4, false}, {3, 1, 4, true}, {0, 3, 5, false}, {4, 1, 5, true}};
    for (const auto& c : cases) EXPECT_EQ(ring::isNearerForward(c.from, c.to, c.count), c.forward) << c.from << " to " << c.to;
    EXPECT_EQ(ring::step(0, -1, 0), 0);
}

} // namespace
