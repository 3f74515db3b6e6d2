// What the locations do in every mode, where no chapter's walkthrough goes.

#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "tests/game/GameTest.h"

namespace {

class LocationsTest : public GameTest {
protected:
    static SessionLogic& script() { return *sight::session()->getSessionLogic(); }
    static BSpineAnimation& skeleton(const ScriptWords::Thing& thing) { return dynamic_cast<BSpineAnimation&>(*script().nodeOf(thing)); }
    static std::string trackOf(const ScriptWords::Thing& thing) { return skeleton(thing).getCurTrackName(); }
    static bool isLive(const std::string& catcher) { return sight::innermost()->getCatcherEnabled(catcher); }
    static bool reached(const std::string& point) { return StoryLine::getInstance().isPointReached(point); }
    static void reach(const std::string& point) { StoryLine::getInstance().addStoryPoint(point); }
};

TEST_F(LocationsTest, aDoorOpensAtItsHandleAndItsSill) {
    ASSERT_TRUE(start());
    PlayerProfile::getInstance().setSceneUnlock("GAME_ROOM", true);
    for (const engine::Vec2 share : {engine::Vec2(0.95f, -0.32f), engine::Vec2(0.1f, -1.15f)}) {
        ASSERT_TRUE(open("PARLOR"));
        const auto* door = sight::session()->getTeleportsController()->getTeleportBySceneID("GAME_ROOM");
        const engine::Size& size = door->getContentSize();
        player().tapAt(door->convertToWorldSpace({size.width * share.x, size.height * share.y}));
        EXPECT_TRUE(play("expect scene GAME_ROOM")) << share.y;
    }
}

TEST_F(LocationsTest, aLockedWayShakesItsOwnDoorsWhichThenRest) {
    const struct { const char *scene, *mode, *leadsTo, *door, *before, *rest, *otherDoor; } cases[] = {
        {"COURTYARD", "EXPLORATION", "CASTLE_SUITE", "anim_door_castle_4", "", "idle_1", "anim_door_cave"},
        {"DINNING_HALL", "EXPLORATION", "GARDEN", "anim_door_right_2", "", "idle_1", "anim_door_left"},
        {"CORRIDOR", "EXPLORATION", "STUDY", "anim_door_r", "", "idle_1", "anim_door_l"},
        {"CORRIDOR", "EXPLORATION", "RAZORES_ROOM", "anim_door_l_1", "shake", "shake", "anim_door_r"},
        {"CORRIDOR", "CH3", "STUDY", "anim_door_r_1", "", "idle_2", "anim_door_l"},
        {"BASEMENT_HALL", "EXPLORATION", "SECURITY", "anim_door_right_5", "", "idle_1", "anim_door_left_1"},
        {"BASEMENT_HALL", "CH4", "SECURITY", "anim_door_right", "", "idle_1", "anim_door_left_1"},
    };
    ASSERT_TRUE(start());
    for (const auto& c : cases) {
        SCOPED_TRACE(c.scene);
        PlayerProfile::getInstance().setSceneUnlock(c.leadsTo, false);
        ASSERT_TRUE(open(c.scene, c.mode));
        script().loop(c.door, c.before);
        ASSERT_TRUE(did(player().tap(sight::session()->getTeleportsController()->getTeleportBySceneID(c.leadsTo)->getName())));
        EXPECT_EQ(trackOf(c.door), "shake");
        EXPECT_NE(trackOf(c.otherDoor), "shake");
        pass(1);
        EXPECT_EQ(trackOf(c.door), c.rest);
    }
}

TEST_F(LocationsTest, anActionThatWasLeftIsFinishedAtTheNextVisit) {
    const struct { const char *scene, *thing, *action; } cases[] = {
        {"FOYER", "cr_fish", "OBIE_FISH"},         {"CLUB_ROOM", "cr_billiards", "BILLIARD"},  {"PARLOR", "anim_piano_keys", "PIANO_KEYS"},
        {"TERRACE", "anim_telescope", "TELESCOPE"}, {"GREENHOUSE", "anim_leyka", "LEYKA"},     {"UNDERWATER", "anim_scary_fish", "SCARY_FISH"},
    };
    ASSERT_TRUE(start());
    reach("NECKLACE@USED");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.scene);
        ASSERT_TRUE(open(c.scene) && did(player().tap(c.thing)) && open("TEST_START"));
        EXPECT_TRUE(reached(c.action + std::string("_ACTION_START")));
        EXPECT_FALSE(reached(c.action + std::string("_ACTION_FINISH")));
        ASSERT_TRUE(open(c.scene, "NIGHT"));
        EXPECT_TRUE(reached(c.action + std::string("_ACTION_FINISH")));
    }
}

TEST_F(LocationsTest, propsMoveBetweenTheirRestsAndOnlyTheWardrobeStays) {
    const struct { const char *scene, *there, *back, *prop, *atNextVisit; } cases[] = {
        {"AQUA_ROOM", "cr_wardrobe_door1", "cr_wardrobe_door2", "anim_wardrobe", "idle_2"},
        {"RAVODAVU_KEEP", "cr_door_closed", "cr_door_opened", "anim_doors", "idle_1"},
        {"ENTRANCE_HALL", "cr_anim_geometry_left", "cr_anim_geometry_left", "anim_geometry_left", "idle_1"},
    };
    ASSERT_TRUE(start());
    reach("DLG_CH26_D08@END");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.scene);
        ASSERT_TRUE(open(c.scene) && did(player().tap(c.there) && player().settle()));
        EXPECT_EQ(trackOf(c.prop), "idle_2");
        ASSERT_TRUE(did(player().tap(c.back) && player().settle()));
        EXPECT_EQ(trackOf(c.prop), "idle_1");
        ASSERT_TRUE(did(player().tap(c.there)) && open(c.scene, "EXPLORATION"));
        EXPECT_EQ(trackOf(c.prop), c.atNextVisit);
    }
}

TEST_F(LocationsTest, theMetronomeStopsAtTheEndOfItsSwing) {
    ASSERT_TRUE(start("PARLOR") && did(player().tap("cr_metronom")));
    EXPECT_TRUE(game().passUntil([] { return skeleton("anim_metronom").isAnimationPaused(); }, 2));
    ASSERT_TRUE(did(player().tap("cr_metronom")));
    pass(3);
    EXPECT_FALSE(skeleton("anim_metronom").isAnimationPaused());
}

TEST_F(LocationsTest, theSnakeStrikesOnceAndGivesTheHudBack) {
    ASSERT_TRUE(start());
    reach("BB_24_01@END");
    ASSERT_TRUE(open("JUNGLE") && did(player().tap("cr_snake")));
    ASSERT_TRUE(game().passUntil([] { return trackOf("anim_snake") == "action"; }));
    // As when the scene comes to rest a second time.
    dynamic_cast<SessionParallaxerNodeListener&>(script()).onSessionParallaxerFinishMove({});
    EXPECT_TRUE(play("expect SNAKE_END\n" "expect BB_24_14@END\n" "wait"));
    EXPECT_EQ(trackOf("anim_snake"), "idle_2");
}

TEST_F(LocationsTest, theCabinetIsSeenOpenInTheFoyerUntilThePlayerLeaves) {
    ASSERT_TRUE(start("FOYER"));
    ASSERT_TRUE(play("tap cr_cu_fire_extinguisher cr_door\n" "wait\n" "close\n" "expect sight door_2st_d_f\n"
                     "tap cr_cu_fire_extinguisher\n" "wait"));
    EXPECT_FALSE(isLive("cr_door"));
    ASSERT_TRUE(open("TEST_START") && open("FOYER"));
    EXPECT_FALSE(sight::find("door_2st_d_f"));
}

TEST_F(LocationsTest, theNapkinStaysUntiedAndBecomesTwoItems) {
    ASSERT_TRUE(start("FRIDGE"));
    InventorySystem& inventory = InventorySystem::getInstance();
    inventory.addItem("NAPKIN_WITH_RIBBON", {});
    const auto look = [] { return sight::session()->openInvItemCloseup("NAPKIN_WITH_RIBBON", "inv_cu_napkin", {}); };
    ASSERT_TRUE(look() && play("tap cr_unbound\n" "close\n" "wait"));
    ASSERT_TRUE(look() && play("expect sight ribbon\n" "tap cr_take_items\n" "wait 2"));
    EXPECT_FALSE(sight::isInCloseup());
    EXPECT_THAT(inventory.getItemsVec(), testing::IsSupersetOf({std::pair<std::string, int>("NAPKIN", 1), {"RIBBON", 1}}));
    EXPECT_EQ(inventory.getItemCount("NAPKIN_WITH_RIBBON"), 0);
}

TEST_F(LocationsTest, theNightstandsDoorsWaitForItsDrawer) {
    ASSERT_TRUE(start("FOREST", "EXPLORATION"));
    script().enable("cr_cu_forest_syrup");
    ASSERT_TRUE(play("tap cr_cu_forest_syrup\n" "swipe cr_up_box\n" "wait"));
    EXPECT_FALSE(isLive("cr_left_door") || isLive("cr_right_door"));
    ASSERT_TRUE(play("tap cr_up_box_op cr_right_door\n" "wait"));
    EXPECT_EQ(trackOf(ScriptWords::cu("anim_clipper/anim_door_right")), "idle_2");
    EXPECT_TRUE(script().getNode("nightstand3/right_door")->isVisible());
    EXPECT_FALSE(script().getNode("nightstand3/top_door")->isVisible());
}

TEST_F(LocationsTest, theProjectorGoesRoundItsSlides) {
    ASSERT_TRUE(start("CREATIVE_HUB", "EXPLORATION"));
    for (const char* slide : {"slides/slide_2", "slides/slide_3", "slides/slide_1", "slides/slide_2"}) {
        ASSERT_TRUE(did(player().tap("cr_projector") && player().settle()));
        EXPECT_EQ(script().getNode(slide)->getOpacity(), 255) << slide;
    }
}

TEST_F(LocationsTest, exploringBeginsOnTheTerraceAndPutsTheAnimalIntoItsTree) {
    ASSERT_TRUE(start("TERRACE", "EXPLORATION"));
    EXPECT_TRUE(reached("EXPLORATION_1@START") && reached("RUINS_ANIMAL_START"));
    ASSERT_TRUE(open("RUINS", "EXPLORATION"));
    EXPECT_TRUE(isLive("cr_animal_on_tree"));
    script().enable("cr_cu_animal_collectable");
    ASSERT_TRUE(play("tap cr_cu_animal_collectable cr_animal"));
    reach("RUINS_ANIMAL_FINISHED");
    ASSERT_TRUE(play("close\n" "wait"));
    EXPECT_FALSE(isLive("cr_animal_on_tree"));
    EXPECT_EQ(trackOf("anim_animal_2"), "idle_0");
}

TEST_F(LocationsTest, aTrackGivesItsLocksBackHoweverItEnds) {
    ASSERT_TRUE(start("RAVODAVU_KEEP"));
    const struct { const char *how, *track; std::function<void()> meanwhile; int sequels; } cases[] = {
        {"it completes", "action_1", [] {}, 1},
        {"it is missing", "action_9", [] {}, 1},
        {"another takes its place", "action_1", [] { script().loop("anim_doors", "idle_1"); }, 0},
        {"its node goes", "action_1", [] { script().removeNode("anim_doors"); }, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.how);
        int sequels = 0;
        const float seconds = script().play("anim_doors", c.track).locked().hudLocked().then([&] { ++sequels; }).seconds();
        pass(0.1);
        EXPECT_EQ(sight::locks().empty(), seconds == 0);
        c.meanwhile();
        pass(3);
        EXPECT_THAT(sight::locks(), testing::IsEmpty());
        EXPECT_EQ(sequels, c.sequels);
    }
}

} // namespace
