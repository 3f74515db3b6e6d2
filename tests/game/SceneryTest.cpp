#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVMapLocationNode.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/SceneTools/BlurNode.h"
#include "Classes/SceneTools/ContainerNodeAssociator.h"
#include "Classes/SceneTools/RandomAnimalGenerator.h"
#include "Classes/SceneTools/RandomBirdsGenerator.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionAttentionPointer.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/SceneTools/SpotlightSubstrate.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/view/BGDManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"

using engine::Node;
using engine::TouchPhase;
using engine::Vec2;

namespace {

std::string heard; // by the scripts

template <class Logic> class Listening : public Logic {
protected:
    void onCatcherClickUp(QVCatcherNode* catcher, engine::Touch*, engine::Event*) override { heard += catcher->getName() + " "; }
    void onDraggerSuccessDragNodeToDest(Node*) override { heard += "hit "; }
    void onDraggerFailDragNodeToDest(Node*) override { heard += "miss "; }
    void onDraggerReturnDragNodeToOrigin(Node*) override { heard += "home "; }
};

class Quay : public Listening<LCSessionLogic> {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        for (const char* name : {"cr_middle", "cr_crate", "cr_cu_chest", "cr_hold"}) setCatcherEnabled(name, true);
    }
    void onCatcherClickDown(QVCatcherNode* catcher, engine::Touch* touch, engine::Event*) override {
        if (!catcher->checkCatcherName("cr_crate")) return;
        startDragNodeByDragger(touch->location, getSession()->getChildByName("crate"), catcher, "SHELF", eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
    }
    bool needToPayForCloseupFirstEnter(const std::string&) override { return false; }
};

class Hold : public Listening<SessionLogic> {
    void onSessionLogicOpened(const std::string&, const BValue::Map&, GameSession* session) override {
        session->createAndSetupSessionZoomerNode();
        session->createAndSetupSessionFreezer();
        session->getSessionFreezer()->setTouchRegistrarEnabled(true);
        setCatcherEnabled("cr_middle", true);
    }
    void onCatcherClickUp(QVCatcherNode* catcher, engine::Touch* touch, engine::Event* event) override {
        Listening::onCatcherClickUp(catcher, touch, event);
        showIdleBBT("BB_TEST_LIGHTHOUSE");
    }
};

const SceneLogic<Quay> quay{"TEST_QUAY", {"DEFAULT"}};
const SceneLogic<Hold> hold{"TEST_HOLD", {"DEFAULT"}};
const SceneLogic<LCSessionLogic> cellar{"TEST_CELLAR", {"DEFAULT"}}, farEnd{"TEST_FAR_END", {"DEFAULT"}};

class Scenery : public GameTest {
protected:
    static GameSession& room() { return *sight::session(); }
    static Node& thing(const std::string& name) { return *room().getChildByName(name); }
    static Vec2 placeOf(const std::string& name) { return sight::middleOf(thing(name)); }
    static Vec2 middle() { return SceneHelper::getScreenSize().toVec() / 2; }
    static bool reached(const std::string& point) { return StoryLine::getInstance().isPointReached(point); }
    static sBGDNodeInfo& described(const std::string& name) { return *BGameManager::getInstance()->getBGDManager()->getNodeInfo("TEST_QUAY", name, ""); }

    void slide(const Vec2& from, const Vec2& way) { player().slide(std::array{from, from + way}, 0.5); }
    void pinch(float from, float to) {
        auto& events = engine::Stage::get().events();
        const auto fingers = [&](TouchPhase phase, float spread) {
            for (const long side : {-1, 1}) events.touch(phase, side, middle() + Vec2(static_cast<float>(side) * spread, 0));
            game().step();
        };
        fingers(TouchPhase::Began, from);
        for (int i = 1; i <= 5; ++i) fingers(TouchPhase::Moved, std::lerp(from, to, static_cast<float>(i) / 5));
        fingers(TouchPhase::Ended, to);
        pass(0.5);
    }
    // What is made of drawn frames needs some.
    void look(int frames) {
        for (int i = 0; i < frames; ++i) engine::Stage::get().frame(walker::GameRun::frameTime);
    }
};

} // namespace

TEST_F(Scenery, aRoomPansToItsEndWithNearLayersFasterAndTheDragTapsNothing) {
    ASSERT_TRUE(start("TEST_QUAY"));
    const Vec2 far = placeOf("far_buoy"), near = placeOf("near_post");
    slide(placeOf("cr_middle"), {100, 0});
    pass(3);
    const float panned = 1.1f * (100 - 0.02f * 1536); // the beginning only shows that it is no tap
    EXPECT_NEAR(placeOf("far_buoy").x - far.x, panned, 2);
    EXPECT_NEAR(placeOf("near_post").x - near.x, panned * 1.04f, 2);
    EXPECT_EQ(heard, "");

    slide({700, 1200}, {2000, 0});
    pass(3);
    EXPECT_NEAR(room().convertToWorldSpace({}).x, 0, 0.01);
    EXPECT_NEAR(thing("edge_fern").convertToWorldSpace({}).x, 0, 0.01);

    // A shaky tap is a tap, and doesn't keep a script from placing the room.
    slide(placeOf("cr_middle"), {25, 0});
    EXPECT_EQ(heard, "cr_middle ");
    room().getSessionParallaxer()->alignSession(1);
    EXPECT_NEAR(room().convertToWorldSpace({4200, 0}).x, 2 * middle().x, 0.01);
}

// The room has followed the finger, which still lies where it came down.
TEST_F(Scenery, aDragTapsNothingThoughTheStoryStopsTheCameraMeanwhile) {
    ASSERT_TRUE(start("TEST_QUAY"));
    const Vec2 place = placeOf("cr_middle");
    player().touch(TouchPhase::Began, place);
    for (int i = 1; i <= 10; ++i) {
        player().touch(TouchPhase::Moved, place + Vec2(static_cast<float>(i) * 20, 0));
        game().step();
    }
    pass(2);
    room().touchLock();
    player().touch(TouchPhase::Ended, placeOf("cr_middle"));
    pass(0.5);
    EXPECT_EQ(heard, "");
    room().touchUnlock(0);
    player().tapAt(placeOf("cr_middle"));
    EXPECT_EQ(heard, "cr_middle ");
}

TEST_F(Scenery, whoHasLookedAboutCanDragAnItemAtOnce) {
    ASSERT_TRUE(start("TEST_QUAY"));
    reach({"INVENTORY_BAR_UNLOCK"});
    InventorySystem::getInstance().addItem("LOCKER_KEY", middle());
    ASSERT_TRUE(play("wait 2"));
    const auto& bar = dynamic_cast<InventoryBar&>(*sight::hud()->getGuiElement(MGE_BAR_INVENTORY));
    slide({700, 1200}, {200, 0});
    const Vec2 cell = bar.getItemCellWorldPos("LOCKER_KEY");
    player().touch(TouchPhase::Began, cell);
    for (const float way : {60, 600}) {
        player().touch(TouchPhase::Moved, cell + Vec2(way, 0));
        pass(0.1);
    }
    pass(1); // an item that flies home is busy, too
    EXPECT_TRUE(bar.isBusy());
    player().touch(TouchPhase::Ended, cell);
}

TEST_F(Scenery, onASquareScreenAScriptedScrollTakesItsTimeAndCanFollowAnother) {
    options.window = {1024, 768};
    ASSERT_TRUE(start("TEST_QUAY"));
    struct Script : SessionParallaxerNodeListener {
        void onSessionParallaxerCustomScrollFinished(const std::string& name) override {
            heard += name + " ";
            if (name == "right") camera->runCustomSceneScrollWithAlignmentPercent("left", -1);
        }
        SessionParallaxerNode* camera = room().getSessionParallaxer();
    } script;
    script.camera->addSessionParallaxerNodeListener(&script);
    script.camera->runCustomSceneScrollWithAlignmentPercent("right", 1);
    script.camera->runCustomSceneScrollWithDelta("ignored", 300);
    pass(1.5); // of 1.8: 1076 points at 0.39 screen heights a second
    EXPECT_EQ(heard, "");
    pass(0.4);
    EXPECT_EQ(heard, "right ");
    pass(3.7);
    EXPECT_EQ(heard, "right left ");
    EXPECT_NEAR(room().convertToWorldSpace({}).x, 0, 0.01);
    script.camera->delSessionParallaxerNodeListener(&script);
}

TEST_F(Scenery, aLockedWayRattlesThenOpensAndLeadsOn) {
    ASSERT_TRUE(start());
    PlayerProfile& profile = PlayerProfile::getInstance();
    for (const char* scene : {"TEST_HOLD", "TEST_FAR_END"}) profile.setSceneUnlock(scene, true);
    for (const char* scene : {"TEST_CELLAR", "TEST_FAR_END"}) profile.setSceneTeleportArrowVisible(scene, true);
    ASSERT_TRUE(open("TEST_QUAY"));
    QVSceneTeleport& way = *room().getTeleportByName("cr_to_cellar");
    player().tapAt(placeOf("cr_to_cellar"));
    pass(0.3);
    EXPECT_TRUE(sight::find("locked", &way));
    picture("scenery-ways");

    // It waits for the rattling, and starts over after something has covered it.
    ASSERT_TRUE(way.playUnlockAnimation());
    EXPECT_FALSE(sight::find("unlock", &way));
    pass(2);
    ASSERT_TRUE(sight::find("unlock", &way));
    way.deferTrigeredLockerAnimation();
    pass(3);
    EXPECT_FALSE(profile.isSceneUnlock("TEST_CELLAR"));
    way.renewTrigeredLockerAnimation();
    pass(2.2);
    EXPECT_TRUE(profile.isSceneUnlock("TEST_CELLAR"));

    way.runHighlight();
    BGameManager::getInstance()->getBGDManager()->playActionTrack(SceneHelper::createNodeWithInfo(described("zone_crate"), &room()).get(), "show");
    pass(0.3);
    look(6);
    picture("scenery-hints");

    // The way to a search scene sparkles. Without a padlock to show, it locks all the same.
    const auto* sparkles = dynamic_cast<BMagicParticle*>(thing("cr_hold").getChildren().front().get());
    ASSERT_TRUE(sparkles);
    EXPECT_TRUE(sparkles->isVisible());
    EXPECT_GT(sparkles->getDrawParticlesCount(), 0);
    EXPECT_FALSE(room().getTeleportByName("cr_hold")->playLockAnimation());
    EXPECT_FALSE(profile.isSceneUnlock("TEST_HOLD"));
    EXPECT_FALSE(sparkles->isVisible());

    // The room grows around the way, whatever that lies in.
    const auto group = Node::create();
    group->setPosition(700, -100);
    room().addChild(group, 10);
    SceneHelper::changeParentNodeWithPositionRecalc(&way, group.get());
    const Vec2 place = sight::middleOf(way);
    player().tapAt(place);
    pass(0.15);
    EXPECT_GT(room().getScale(), 1.1f);
    EXPECT_LT(sight::middleOf(way).distance(place), 1);
    EXPECT_TRUE(game().passUntil([] { return sight::sceneID() == "TEST_CELLAR"; }));
}

TEST_F(Scenery, anArrowPointsToAWayThatAScriptHasOpened) {
    ASSERT_TRUE(start());
    PlayerProfile& profile = PlayerProfile::getInstance();
    profile.setSceneTeleportArrowVisible("TEST_CELLAR", true);
    ASSERT_TRUE(open("TEST_QUAY"));
    const auto shownArrows = [&] {
        return std::ranges::count_if(thing("teleports_controller").getChildren(), [](const auto& sign) { return sign->getName() == "arrow" && sign->isVisible() && sign->getOpacity() > 0; });
    };
    EXPECT_EQ(shownArrows(), 0);
    profile.setSceneUnlock("TEST_CELLAR", true);
    pass(1);
    EXPECT_EQ(shownArrows(), 1);

    // Where its view shows the arrow, it also points to a way that is shut.
    const auto way = QVSceneTeleport::create();
    const auto arrow = engine::Sprite::create();
    way->setTeleportSceneID("TEST_CELLAR");
    way->addChild(arrow, 0, "arrow");
    way->onNodeSetup();
    thing("teleports_controller").addChild(way);
    for (const bool open : {false, true, false}) {
        way->setIsTeleportEnabled(open);
        pass(1);
        EXPECT_TRUE(arrow->isVisible() && arrow->getOpacity() == 255) << open;
    }
}

TEST_F(Scenery, aTapOnAnArrowAtTheEdgeTakesItsWayAndNotTheOneBeneath) {
    options.window = {1024, 768};
    ASSERT_TRUE(start());
    PlayerProfile& profile = PlayerProfile::getInstance();
    for (const char* scene : {"TEST_HOLD", "TEST_FAR_END"}) profile.setSceneUnlock(scene, true);
    profile.setSceneTeleportArrowVisible("TEST_FAR_END", true);
    ASSERT_TRUE(open("TEST_QUAY"));
    pass(1);
    QVSceneTeleport& way = *room().getTeleportByName("cr_to_far_end");
    const auto& signs = thing("teleports_controller").getChildren();
    const engine::RefPtr<Node> arrow = *std::ranges::find_if(signs, [](const auto& sign) { return sign->getName() == "arrow" && sign->isVisible() && sign->getOpacity() > 0; });
    const auto placeOfArrow = [&] { return arrow->convertToWorldSpaceFromAnchor({}); };
    const auto taker = [&] {
        player().touch(TouchPhase::Began, placeOfArrow());
        const std::vector<Node*> takers = engine::Stage::get().events().getTouchedNodes();
        player().touch(TouchPhase::Cancelled, placeOfArrow());
        return takers.empty() ? "nobody" : takers.front()->getName();
    };

    // Over its own exit it leaves the tap to that.
    room().getSessionParallaxer()->alignSession(1);
    EXPECT_EQ(taker(), "cr_to_far_end");
    room().getSessionParallaxer()->alignSession(-0.38f);
    picture("arrow-at-the-edge");
    EXPECT_EQ(taker(), "teleports_controller");

    const struct { const char* what; std::function<void(bool)> set; } reasons[] = {
        {"the way is shut", [&](bool on) { way.setIsTeleportEnabled(on); }},
        {"a lesson holds the exit", [&](bool on) { way.setIsTouchEnabled(on); }},
        {"the story hides the arrow", [&](bool on) { way.setArrowAndNameEnable(on); }},
        {"it has faded for a talk", [&](bool on) { on ? way.showTeleportArrow() : way.hideTeleportArrowAndName(); }},
        {"the phone lies over the room", [&](bool on) { thing("teleports_controller").setVisible(on); }},
    };
    for (const auto& reason : reasons) {
        SCOPED_TRACE(reason.what);
        reason.set(false);
        pass(1);
        EXPECT_EQ(taker(), "cr_hold");
        reason.set(true);
        pass(1);
        EXPECT_EQ(taker(), "teleports_controller");
    }

    // What the room lays over the exit answers in its place, and nothing that lies over the room there.
    const auto hudElement = engine::TouchListener::create();
    hudElement->setSwallowing(true);
    hudElement->onBegan = [&](engine::Touch& touch, engine::Event&) { return touch.location.distance(placeOfArrow()) > 50; };
    engine::Stage::get().events().add(hudElement, -1);
    room().setCatcherEnabled("cr_far_end_blocker", true);
    heard.clear();
    player().tapAt(placeOfArrow());
    pass(0.5);
    EXPECT_EQ(heard, "cr_far_end_blocker ");
    EXPECT_EQ(sight::sceneID(), "TEST_QUAY");
    room().setCatcherEnabled("cr_far_end_blocker", false);
    engine::Stage::get().events().remove(hudElement.get());

    const float before = room().getPositionX();
    slide(placeOfArrow(), {200, 0});
    pass(2);
    EXPECT_GT(room().getPositionX(), before + 100);
    EXPECT_EQ(sight::sceneID(), "TEST_QUAY");
    // Its outline may leave out its middle.
    way.setDrawType(DNT_POLY);
    way.setDrawInfo(BValue::Vector{0, 0, 360, 0, 360, 360, 300, 360, 300, 60, 60, 60, 60, 360, 0, 360});
    player().tapAt(placeOfArrow());
    EXPECT_TRUE(game().passUntil([] { return sight::sceneID() == "TEST_FAR_END"; }));
}

TEST_F(Scenery, aCloseupsThingsAreFoundUntilItsFramesButtonClosesIt) {
    ASSERT_TRUE(start("TEST_QUAY"));
    ASSERT_TRUE(did(player().tap("cr_cu_chest") && player().settle()));
    picture("scenery-close-up");
    ContainerNodeAssociator pearl;
    pearl.setContainerNodeName("cu_chest");
    pearl.setAssociatedNodeParents({"pearl"});
    EXPECT_EQ(pearl.getAssociatedNode(), sight::find("pearl"));
    ASSERT_TRUE(did(player().tap("cu_frame/btn_close") && player().settle()));
    EXPECT_FALSE(sight::isInCloseup());
    EXPECT_EQ(pearl.getAssociatedNode(), nullptr);
}

TEST_F(Scenery, aDraggedThingFliesHomeAfterAMissAndStaysAfterAHit) {
    ASSERT_TRUE(start("TEST_QUAY"));
    const engine::RefPtr<Node> crate = &thing("crate");
    const Vec2 home = crate->getPosition(), start = placeOf("crate");
    slide(start, {0, 600});
    EXPECT_FALSE(sight::locks().empty());
    pass(0.5);
    EXPECT_EQ(heard, "miss home ");
    EXPECT_EQ(crate->getPosition(), home);
    EXPECT_THAT(sight::locks(), testing::IsEmpty());

    // Stopped on its way home, it is home for good.
    slide(start, {0, 600});
    room().stopDragNodeByDragger();
    pass(0.5);
    EXPECT_EQ(crate->getPosition(), home);

    // The finger goes too low, but the crate stays within its bounds.
    heard.clear();
    slide(start, {600, -300});
    pass(0.5);
    EXPECT_EQ(heard, "hit ");
    EXPECT_EQ(crate->getParent(), &room());
    EXPECT_LT(crate->getPosition().distance(home + Vec2(600, -150 + 96)), 1);
    EXPECT_EQ(crate->getScale(), 1.5f);
}

TEST_F(Scenery, aLockingTrackLetsGoWhenItEndsAndWhenItsNodeIsTakenAway) {
    ASSERT_TRUE(start("TEST_QUAY"));
    const engine::RefPtr<Node> winch = &thing("winch");
    for (const bool takenAway : {false, true}) {
        heard.clear();
        room().getSessionLogic()->playNodeActionTrack("winch", "turn");
        pass(1);
        player().tapAt(placeOf("cr_middle"));
        EXPECT_EQ(heard, "");
        if (takenAway) winch->removeFromParent();
        pass(takenAway ? 0.1 : 1.2);
        player().tapAt(placeOf("cr_middle"));
        EXPECT_EQ(heard, "cr_middle ");
    }
}

TEST_F(Scenery, aSkeletonsListedAnimationHoldsOnlyTheHintButton) {
    ASSERT_TRUE(start("TEST_QUAY"));
    auto& hermit = dynamic_cast<BSpineAnimation&>(thing("hermit"));
    EXPECT_EQ(hermit.getCurrent(1)->getAnimation().name, "idle_2");
    const LockersTracker& hintButton = *sight::hud()->getHintButtonLockersTracker();
    room().getSessionLogic()->runSpineAnimation(&hermit, "action_1");
    pass(0.2);
    EXPECT_TRUE(hintButton.isLocked());
    EXPECT_FALSE(room().isLocked());
    pass(0.5);
    EXPECT_FALSE(hintButton.isLocked());
}

TEST_F(Scenery, anAttentionPointScrollsZoomsTellsAndIsNotShownAgain) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start("TEST_QUAY"));
        StoryLine::getInstance().notifyStoryPointReached("TEST_LIGHT_OUT");
        ASSERT_TRUE(game().passUntil([] { return reached("BB_TEST_LIGHTHOUSE@START"); }));
        EXPECT_NEAR(room().getScale(), 1.4, 0.001);
        EXPECT_LT(placeOf("lighthouse").x, 2 * middle().x + 30);
        pass(1);
        picture("scenery-attention");
        ASSERT_TRUE(game().passUntil([] { return !room().getSessionAttentionPointer()->isShowingPoint(); }));
        EXPECT_NEAR(room().getScale(), 1, 0.001);
        EXPECT_NEAR(room().getPositionY(), middle().y, 0.1);
        EXPECT_TRUE(did(player().tap("cr_middle")));
    });
    ASSERT_TRUE(start("TEST_QUAY"));
    ASSERT_TRUE(reached("TEST_LIGHT_OUT"));
    EXPECT_FALSE(room().getSessionAttentionPointer()->isShowingPoint());

    // One that falls due while the HUD switches, has no zoom factor, and names a dialog that is missing.
    sight::hud()->switchGuiViewToCustomState({});
    ASSERT_TRUE(sight::hud()->isMainGuiSwitchingViewState());
    StoryLine::getInstance().notifyStoryPointReached("TEST_CARELESS");
    pass(1);
    EXPECT_FALSE(room().getSessionAttentionPointer()->isShowingPoint());
    sight::hud()->switchGuiViewFromCustomState();
    ASSERT_TRUE(game().passUntil([] { return room().getSessionAttentionPointer()->isShowingPoint(); }, 5));
    pass(1.4);
    EXPECT_NEAR(room().getScale(), 1, 0.001);
    EXPECT_TRUE(did(player().settle() && player().tap("cr_middle")));
    EXPECT_THAT(takeErrors(), testing::ElementsAre(testing::HasSubstr("DLG_TEST_NOWHERE")));
}

TEST_F(Scenery, onASquareScreenARoomTurnsToWhatIsSpokenOf) {
    options.window = {1024, 768};
    ASSERT_TRUE(start("POOL_PATIO", "CH22"));
    room().getSessionParallaxer()->alignSession(-1);
    reach({"BB_22_14@END"});
    ASSERT_TRUE(game().passUntil([] { return reached("BB_22_15@START"); }));
    pass(1);
    picture("scenery-notice");
    EXPECT_LT(placeOf("envelope").x, 2 * middle().x - 300);
}

TEST_F(Scenery, aTapShortensANarrationOnlyWhileItIsFullyShown) {
    options.window = {1024, 768};
    ASSERT_TRUE(start("TEST_QUAY"));
    const Vec2 onBar(middle().x, 120), onUpperLine(middle().x, 270);
    EXPECT_NEAR(sight::hud()->showBlackBar("BB_TEST_LIGHTHOUSE", 0.1f, true), 8.6, 0.1) << "it takes so long to read";
    player().tapAt(onBar);
    pass(1);
    EXPECT_FALSE(reached("BB_TEST_LIGHTHOUSE@END"));
    picture("scenery-narration");
    player().tapAt(onUpperLine);
    pass(0.5);
    EXPECT_TRUE(reached("BB_TEST_LIGHTHOUSE@END"));

    sight::hud()->showBlackBar("BB_TEST_TIDE", 0, false);
    pass(3);
    EXPECT_FALSE(sight::hud()->getBlackBar());
    EXPECT_FALSE(reached("BB_TEST_TIDE@START"));

    sight::hud()->runSceneCurtain({.curtainID = "LATER", .textID = "TT_TEST_LATER"});
    pass(1);
    picture("scenery-curtain");
    EXPECT_EQ(sight::hud()->getSessionSceneCurtain()->getChildren().size(), 1u);
}

TEST_F(Scenery, aTapEndsATextAndReachesTheBoardBelowAndWhereAllIsLockedAnyTapDoes) {
    ASSERT_TRUE(start("TEST_HOLD"));
    const Vec2 onText(middle().x, 380), elsewhere(300, 1200);
    const auto isEndedBy = [&](const Vec2& tap) {
        sight::hud()->showBlackBar("BB_TEST_LIGHTHOUSE", 0, false);
        pass(0.5);
        player().tapAt(tap);
        pass(0.5);
        return !sight::hud()->getBlackBar();
    };
    EXPECT_TRUE(isEndedBy(onText));
    thing("cr_middle").setPosition(room().convertToNodeSpace(onText));
    EXPECT_TRUE(isEndedBy(onText)) << "though the board answers with the same text";
    EXPECT_EQ(heard, "cr_middle ");
    EXPECT_FALSE(isEndedBy(elsewhere)) << "play goes on while it is read";

    room().touchLock();
    EXPECT_TRUE(isEndedBy(elsewhere));
    room().touchUnlock(0);
    MSGTouchesLockProvider busy;
    busy.lockMainGui();
    EXPECT_TRUE(isEndedBy(elsewhere));
}

TEST_F(Scenery, aSearchSceneIsPinchedPannedAndPinchedBack) {
    options.window = {1280, 720};
    ASSERT_TRUE(start("TEST_HOLD"));
    const SessionZoomerNode& zoomer = *room().getSessionZoomerNode();
    slide(middle(), {100, 0});
    EXPECT_EQ(room().getPosition(), middle());
    EXPECT_EQ(std::exchange(heard, ""), "cr_middle ");

    pinch(50, 200);
    EXPECT_NEAR(room().getScale(), 1.55, 0.001);
    EXPECT_TRUE(zoomer.isSessionZoomed());
    for (int i = 0; i < 2; ++i) slide(middle(), {1000, 500});
    pass(2);
    EXPECT_LT(room().getPosition().distance(middle() * 1.55f), 0.1) << "it doesn't stop at the corner of what was seen before";
    EXPECT_FALSE(zoomer.isInAction());

    pinch(200, 50);
    EXPECT_NEAR(room().getScale(), 1, 0.001);
    EXPECT_LT(room().getPosition().distance(middle()), 0.1);
    EXPECT_FALSE(zoomer.isSessionZoomed());
    EXPECT_EQ(heard, "");
    EXPECT_THAT(sight::locks(), testing::IsEmpty());
}

TEST_F(Scenery, aMirroredThingStaysSoWhileItIsDraggedInASearch) {
    ASSERT_TRUE(start("TEST_HOLD"));
    const engine::RefPtr<Node> shell = &thing("shell");
    room().startDragNodeByDragger(middle(), shell.get(), dynamic_cast<QVCatcherNode*>(&thing("cr_middle")), "", eDragTrackingType::TOUCH_POINT);
    EXPECT_NE(shell->getParent(), &room());
    EXPECT_FLOAT_EQ(shell->getScaleX(), -1);
    EXPECT_FLOAT_EQ(shell->getScaleY(), 1);
}

TEST_F(Scenery, threeBlindTapsInQuickSuccessionFreezeTheSceneForAWhile) {
    options.window = {1024, 768};
    ASSERT_TRUE(start("TEST_HOLD"));
    const SessionFreezer& freezer = *room().getSessionFreezer();
    const auto tapBlindly = [&](double pause) {
        for (int i = 0; i < 3; ++i) {
            player().tapAt(middle() + Vec2(-600, 0));
            pass(pause);
        }
    };
    tapBlindly(3.1);
    EXPECT_FALSE(freezer.isFrozen());

    // It thaws whether or not its blur was ever drawn.
    for (const bool drawn : {false, true}) {
        heard.clear();
        const int energy = InventorySystem::getInstance().getEnergy();
        tapBlindly(0);
        ASSERT_TRUE(freezer.isFrozen());
        EXPECT_NEAR(freezer.convertToWorldSpace(freezer.getChildByName("reason")->getPosition()).x, middle().x, 1);
        EXPECT_LT(InventorySystem::getInstance().getEnergy(), energy);
        if (drawn) look(6);
        pass(1);
        if (drawn) sight::hud()->showBlackBar("BB_TEST_TIDE", 0, false);
        pass(0.5);
        if (drawn) picture("scenery-frost");
        player().tapAt(middle());
        EXPECT_EQ(heard, "");
        pass(1.7);
        player().tapAt(middle());
        EXPECT_EQ(heard, "cr_middle ");
    }
}

// The second tap may come while the text fades already.
TEST_F(Scenery, aTapOnATextIsNoBlindOne) {
    ASSERT_TRUE(start("TEST_HOLD"));
    sight::hud()->showBlackBar("BB_TEST_LIGHTHOUSE", 0, false);
    pass(0.5);
    const Vec2 onText(middle().x, 380), onNothing(300, 1200);
    for (const Vec2& place : {onNothing, onNothing, onText, onText}) player().tapAt(place);
    EXPECT_FALSE(room().getSessionFreezer()->isFrozen());
    pass(0.5);
    player().tapAt(onText);
    EXPECT_TRUE(room().getSessionFreezer()->isFrozen()) << "now it is gone";
}

TEST_F(Scenery, effectsFollowEachOtherAlsoAfterOneThatWasNeverDrawn) {
    ASSERT_TRUE(start("TEST_QUAY"));
    SessionVisualModifier& effects = *room().getSessionVisualModifier();
    effects.runDynamicBlurEffect();
    effects.stopDynamicBlurEffect();
    effects.hideBlurEffect(0.1f);
    pass(0.3);
    for (int i = 0; i < 2; ++i) {
        GuiManager::getInstance().addOpenWndAction("WND_PAUSE");
        look(8);
        pass(1);
        EXPECT_EQ(effects.getChildren().size(), 1u);
        if (i == 1) picture("scenery-pause");
        player().pressBackKey();
        pass(1);
        EXPECT_TRUE(effects.getChildren().empty());
    }

    effects.runFishEyeEffect();
    look(1);
    pass(0.3);
    picture("scenery-fish-eye");
    effects.stopFishEyeEffect();
    EXPECT_TRUE(effects.getChildren().empty());

    const auto blur = BlurNode::create(&thing("far_buoy"));
    blur->blur(3, 0.01f, 0, true);
    look(6);
    EXPECT_TRUE(blur->getChildren().back()->getProgramState());
    picture("scenery-blurred-boat");
}

TEST_F(Scenery, aSpotlightOpensTheDarknessAsFarAsItIsOpaque) {
    ASSERT_TRUE(start("TEST_QUAY"));
    const auto darkness = SpotlightSubstrate::create(static_cast<int>(middle().x * 2), static_cast<int>(middle().y * 2));
    const auto view = ViewsLoader::getInstance().createView("TEST_SPOTLIT", "");
    Node& light = *view->getChildByName("light");
    darkness->addChild(view);
    darkness->setPosition(middle());
    darkness->setOpacity(180);
    sight::hud()->addChild(darkness, 1000);
    const auto densityAt = [&](int fromMiddle) {
        look(1);
        return darkness->newImage().pixel(static_cast<int>(middle().x) + fromMiddle, static_cast<int>(middle().y))[3];
    };
    EXPECT_EQ(densityAt(0), 0);
    EXPECT_NEAR(densityAt(348), 180, 3);
    picture("scenery-spotlight");
    light.setOpacity(128);
    darkness->turnOnRenderOnceMode(1);
    EXPECT_NEAR(densityAt(0), 90, 2);
    light.setOpacity(0);
    EXPECT_NEAR(densityAt(0), 90, 2);
    darkness->turnOffRenderOnceMode();
    EXPECT_NEAR(densityAt(0), 180, 2);
}

TEST_F(Scenery, anAnimalStirsWhereItSitsAndABirdThatIsGoneTakesNoTaps) {
    ASSERT_TRUE(start("TEST_QUAY"));
    room().getSessionParallaxer()->alignSession(-0.5f);
    RandomAnimalGenerator animals;
    animals.init(&room(), {{described("crab"), {{"anim_type", "INFINITE_DOUBLE"}}}}, {{"delay_between_animations", 1.0f}});
    animals.startLogic();
    auto& crab = dynamic_cast<BSpineAnimation&>(thing("crab"));
    EXPECT_NEAR(crab.getPositionX() - 1250, thing("near_post").getPositionX() - 2500, 0.1) << "the room has panned with its layer";
    const auto poseAfterTapAt = [&](float x) {
        player().tapAt(crab.convertToWorldSpace({x, 100}));
        pass(0.8);
        return crab.getCurTrackName();
    };
    EXPECT_EQ(poseAfterTapAt(100), "idle_2");
    EXPECT_EQ(poseAfterTapAt(300), "idle_2") << "it rests first";
    EXPECT_EQ(poseAfterTapAt(100), "idle_2") << "it has moved away from there";
    EXPECT_EQ(poseAfterTapAt(300), "idle_1");

    RandomBirdsGenerator birds;
    birds.init(&room(), {{described("gull"), {}}}, {{"max_cycles_count", 2}, {"spawn_delay", 1.0f}});
    birds.startLogic();
    for (const char* tapped : {"", "cr_middle ", "", "cr_middle ", "cr_middle ", "cr_middle "}) {
        pass(0.2);
        player().tapAt(placeOf("cr_middle"));
        EXPECT_EQ(std::exchange(heard, ""), tapped);
        pass(0.5);
    }
}

TEST_F(Scenery, aPlaceOnTheMapShowsItsNameOnceTheStoryHasReachedIt) {
    ASSERT_TRUE(start("TEST_CELLAR"));
    const auto map = ViewsLoader::getInstance().createView("TEST_CHART", "");
    auto& place = dynamic_cast<QVMapLocationNode&>(*map->getChildByName("cellar"));
    auto& name = dynamic_cast<engine::Label&>(*place.getChildByName("loc_name"));
    for (const bool known : {false, true}) {
        if (known) StoryLine::getInstance().notifyStoryPointReached("TEST_CELLAR_SEEN");
        place.updateLocationView();
        EXPECT_EQ(name.isVisible(), known);
        EXPECT_EQ(place.getChildByName("lock")->isVisible(), !known);
        EXPECT_EQ(map->getChildByName("position_point")->isVisible(), known);
    }
    EXPECT_EQ(name.getString(), "The Cellar");
    EXPECT_EQ(map->getChildByName("position_point")->getPosition(), Vec2(550, 550));
    EXPECT_EQ(place.getDistToLocationFromPos({550, 550}), 0);
    EXPECT_FLOAT_EQ(place.getDistToLocationFromPos({485, 550}), 20);

    const auto& yard = dynamic_cast<QVMapLocationNode&>(*map->getChildByName("yard"));
    EXPECT_EQ(yard.getDistToLocationFromPos(yard.getChildByName("background")->convertToWorldSpace({390, 90})), 0) << "a plain rectangle counts as a whole";
}
