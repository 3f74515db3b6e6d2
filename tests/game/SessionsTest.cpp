#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/QAAChessBoard.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"

using engine::Vec2;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// What the scripts have been told since this was last asked.
std::vector<std::string> notes;
std::vector<std::string> heard() { return std::exchange(notes, {}); }
void note(const std::string& what, const std::string& of = {}) { notes.push_back(of.empty() ? what : what + " " + of); }

class Study : public LCSessionLogic {
public:
    int steps = 0;

private:
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        setCUStateFunc("cu_desk", [this] { setCUAllCatchersEnabled(true); });
        continueStory();
    }
    void updateSceneDynamicState() override {
        const StoryLine& story = StoryLine::getInstance();
        for (const std::string text : {"TEXT_1", "TEXT_2", "TEXT_3"})
            if (story.isPointReached("STUDY_TEXTS_DUE") && !story.isPointReached(text + "@END")) return showStoryBBT(text);
        ++steps;
    }

    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override { note("tap", catcher->getName()); }
    void onCatcherGestureCompleted(QVCatcherNode*, eQVCatcherType, const std::string& gesture, Touch*, Event*) override { note("gesture", gesture); }
    void onCloseupCatcherClickUp(const std::string& name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override {
        note("tap in " + name, catcher->getName());
    }
    void onCloseupCatcherClickDown(const std::string&, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        if (catcher->getName() == "cr_pen") startDragNodeByDragger(touch->location, getCUNode("blotter"), catcher, "DEST", eDragTrackingType::TOUCH_POINT);
    }
    void onDraggerSuccessDragNodeToDest(Node* node) override { note("arrived", node->getName()); }
    void onDraggerReturnDragNodeToOrigin(Node* node) override { note("returned", node->getName()); }
    void onInvItemConsumed(const std::string& item, const Vec2&) override { note("used", item); }
    void onWrongInvItemDrop(QVCatcherNode* catcher, const std::string& expected, const std::string& item, const Vec2& point) override {
        LCSessionLogic::onWrongInvItemDrop(catcher, expected, item, point);
        note(item + " instead of", expected);
    }
    void onBlackBarStart(const std::string& textID) override { note("text", textID); }
    void onDialogCreate(const std::string& dialogID) override {
        LCSessionLogic::onDialogCreate(dialogID);
        note("dialog", dialogID);
    }
    void onCloseupOpened(const std::string& name, GameCloseup*) override { note("opened", name); }
    void onCloseupClosed(const std::string& name, GameCloseup*) override { note("closed", name); }
    void onSpineAnimTrackComplete(const std::string& node, const std::string& track) override {
        if (track != "idle") note(node + " completed", track);
    }
    void onSpineAnimTrackEvent(const std::string& node, const std::string&, const std::string& event) override { note(node + " says", event); }
    void onNodeActionTrackCompleted(Node* node, const std::string& track) override { note(node->getName() + " completed", track); }
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override { note("locked", teleport->getName()); }
    void onLeaveCurrentScene(const std::string& next) override { PlayerProfile::getInstance().setSessionString("LEFT_FOR", next); }
};

class Drawer : public CloseupLogic {
    void onCULogicOpened(GameCloseup*) override { setAllCatchersEnabled(true); }
    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override { note("the drawer's own tap", catcher->getName()); }
};

const SceneLogic<Study> studyScript{"TEST_STUDY", {"DEFAULT"}};
const SceneLogic<LCSessionLogic> porchScript{"TEST_PORCH", {"DEFAULT"}};
const SceneLogic<SessionLogic> dresserScript{"TEST_DRESSER", {"DEFAULT"}};
const CloseupScript<Drawer> drawerScript{"TEST_STUDY", "cu_drawer", "DRAWER"};

PlayerProfile& profile() { return PlayerProfile::getInstance(); }
InventorySystem& inventory() { return InventorySystem::getInstance(); }
bool isReached(const std::string& point) { return StoryLine::getInstance().isPointReached(point); }
GameSession& session() { return *GameSession::getCurrent(); }
Study& room() { return dynamic_cast<Study&>(*session().getSessionLogic()); }
Vec2 screenMiddle() { return engine::Stage::get().screen().getDesignSize().toVec() / 2; }
std::vector<std::string> panningLocks() { return session().getSessionParallaxer()->getLockNames(); }

class SessionsTest : public GameTest {
protected:
    bool startInStudy() {
        if (!start("TEST_STUDY")) return false;
        room().setAllCatchersEnabled(true);
        heard();
        return true;
    }
    testing::AssertionResult tapAll(std::initializer_list<const char*> names) {
        return did(std::ranges::all_of(names, [&](const char* name) { return player().tap(name); }) && player().settle());
    }
    void expectAtRest() {
        EXPECT_THAT(sight::locks(), IsEmpty());
        EXPECT_THAT(panningLocks(), IsEmpty());
        EXPECT_FALSE(session().getNextContainer());
    }
};

TEST_F(SessionsTest, eachKindOfCatcherDoesItsJob) {
    ASSERT_TRUE(start("TEST_STUDY"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_bell"));
    EXPECT_TRUE(room().getCatcherEnabled("to_porch"));
    room().setAllCatchersEnabled(true);
    reach({"INVENTORY_BAR_UNLOCK"});
    picture("study");

    ASSERT_TRUE(tapAll({"cr_bell", "cr_clock", "cr_parrot", "cr_coin"}));
    ASSERT_TRUE(did(player().swipe("cr_rope") && player().use("STUDY_COIN", "cr_scales")));
    EXPECT_THAT(heard(), ElementsAre("tap cr_bell", "text BB_STUDY_CLOCK", "dialog DLG_STUDY_PARROT", "gesture GE_PULL", "used STUDY_COIN"));
    EXPECT_FALSE(room().isItemUsed("STUDY_COIN"));

    room().takeItemToInventory("STUDY_CORK", Vec2());
    ASSERT_TRUE(did(player().use("STUDY_CORK", "cr_pig") && player().use("STUDY_COIN", "cr_pig") && player().settle()));
    EXPECT_THAT(heard(), testing::UnorderedElementsAre("STUDY_CORK instead of STUDY_BUTTON", "text BB_STUDY_NO", "used STUDY_COIN"));
    EXPECT_TRUE(room().isItemUsed("STUDY_COIN"));

    ASSERT_TRUE(open("TEST_PORCH") && open("TEST_STUDY"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_bell"));
    EXPECT_FALSE(room().getCatcherEnabled("cr_coin"));
}

TEST_F(SessionsTest, anItemThatCannotBePaidForStaysWhereItIs) {
    ASSERT_TRUE(startInStudy());
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
    inventory().setEnergy(0, eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION);
    player().tapAt(sight::middleOf(*room().getNode("cr_coin")));
    EXPECT_FALSE(room().isItemTaken("STUDY_COIN"));
    EXPECT_TRUE(room().getCatcherEnabled("cr_coin"));
}

TEST_F(SessionsTest, closeupsNestAndGoToTheNearestScript) {
    ASSERT_TRUE(startInStudy());
    session().getSessionParallaxer()->alignSession(1);
    const Vec2 resting = session().getPosition();

    ASSERT_TRUE(tapAll({"cr_cu_desk", "cr_wax"}));
    picture("study-desk");
    EXPECT_LT(room().getCU()->getPosition().distance(screenMiddle()), 1);
    ASSERT_TRUE(tapAll({"cr_cu_drawer", "cr_latch", "cr_button"}));
    picture("study-drawer");
    EXPECT_LT(room().getCU()->getPosition().distance(screenMiddle()), 1);
    EXPECT_THAT(heard(), ElementsAre("opened cu_desk", "tap in cu_desk cr_wax", "the drawer's own tap cr_latch"));
    EXPECT_TRUE(profile().getBoolFromTag("SESSION", "DRAWER|cr_latch_E", false));

    ASSERT_TRUE(tapAll({"cu_drawer/btn_close"}));
    EXPECT_TRUE(room().checkCUName("cu_desk"));
    EXPECT_TRUE(profile().getSessionBool("cr_bell_E", false)) << "the room's own values are back";
    player().pressBackKey();
    pass(1);
    EXPECT_THAT(heard(), ElementsAre("closed cu_drawer", "closed cu_desk"));
    EXPECT_LT(session().getPosition().distance(resting), 0.1);
    EXPECT_NEAR(session().getScale(), 1, 1e-4);
    expectAtRest();

    ASSERT_TRUE(tapAll({"cr_cu_note"}));
    picture("study-note");
    player().tapAt(screenMiddle() + Vec2(700, 500));
    pass(1);
    expectAtRest();
}

TEST_F(SessionsTest, theHistoryTakesThePlaceOfNestedCloseupsForAWhile) {
    ASSERT_TRUE(startInStudy());
    player().ignoring.insert("history");
    ASSERT_TRUE(tapAll({"cr_cu_desk", "cr_cu_drawer", "btn_dialog_history"}));
    const DialogHistoryViewer& history = *session().getDialogElementsContainer()->getDialogHistoryViewer();
    EXPECT_EQ(history.getViewerState(), DHVS_OPENED);
    player().pressBackKey();
    pass(1.5);
    EXPECT_EQ(history.getViewerState(), DHVS_CLOSED);
    EXPECT_TRUE(room().checkCUName("cu_desk"));
}

TEST_F(SessionsTest, noWayOfClosingLeavesALockOrALinkBehind) {
    ASSERT_TRUE(startInStudy());
    const auto openBoth = [&] {
        room().openCloseup("cu_desk", {});
        pass(0.5);
        room().getCU()->openCloseup("cu_drawer", {});
        pass(0.5);
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"all, one after another", [&] { openBoth(), room().closeAllCU(); }},
        {"the outer one first", [&] { openBoth(), session().closeOpenedCloseup(); }},
        {"while it is still opening", [&] { room().openCloseup("cu_desk", {}), pass(0.1), room().closeCU(); }},
        {"hurried", [&] { room().openCloseup("cu_desk", {}), pass(0.5), room().closeCU(), pass(0.05), session().closeOpenedCloseupFast(); }},
        {"later", [&] { room().openCloseup("cu_desk", {}), room().closeCU(0.7f); }},
        {"in the middle of a locked track", [&] { room().openCloseup("cu_desk", {}), room().playCUNodeActionTrack("blotter", "slide", true), room().closeCU(); }},
        {"an item's", [&] { EXPECT_TRUE(session().openInvItemCloseup("STUDY_COIN", "", {})); pass(0.5), room().closeCU(); }},
        {"an item's again", [&] { EXPECT_TRUE(session().openInvItemCloseup("STUDY_COIN", "", {})); pass(0.5), player().pressBackKey(); }},
    };
    const Vec2 resting = session().getPosition();
    for (const auto& [name, way] : ways) {
        SCOPED_TRACE(name);
        way();
        ASSERT_TRUE(session().isCloseupOpened());
        pass(2);
        expectAtRest();
        EXPECT_THAT(sight::hud()->getOpenCloseups(), IsEmpty());
        EXPECT_LT(session().getPosition().distance(resting), 0.1);
        EXPECT_NEAR(session().getScale(), 1, 1e-4);
    }

    sBGDNodeInfo plain;
    plain.name = "cu_plain";
    plain.typeId = plain.intTypeId = NT_NODE;
    const size_t children = session().getChildren().size();
    EXPECT_FALSE(session().openCloseupWithInfo(plain, {}, false));
    EXPECT_EQ(session().getChildren().size(), children);
    EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr("cu_plain")));

    openBoth();
    room().getCU()->touchLock();
    ASSERT_TRUE(open("TEST_PORCH"));
    expectAtRest();
    EXPECT_EQ(profile().getStringFromTag("SESSION", "STUDY|LEFT_FOR", ""), "TEST_PORCH");
    profile().setSessionBool("HERE", true);
    EXPECT_TRUE(profile().getBoolFromTag("SESSION", "PORCH|HERE", false));
}

TEST_F(SessionsTest, whatACloseupBroughtIsForgottenWithIt) {
    ASSERT_TRUE(startInStudy());
    room().openCloseup("cu_hatch", {});
    EXPECT_TRUE(session().getTeleportByName("to_start"));
    ASSERT_TRUE(did(player().closeCloseup() && player().settle()));
    EXPECT_FALSE(session().getTeleportByName("to_start"));
    // Panning and cutscenes go through all exits and all idle life.
    session().getSessionParallaxer()->alignSession(1);
    room().runCSPlayer("CS_STUDY");
    ASSERT_TRUE(did(player().settle()));
    expectAtRest();
}

TEST_F(SessionsTest, aRoomThatCannotBeLeftStillPans) {
    ASSERT_TRUE(startInStudy());
    room().teleportToScene("TEST_PORCH", "NO_SUCH_MODE");
    EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr("NO_SUCH_MODE")));
    pass(2);
    ASSERT_EQ(sight::sceneID(), "TEST_STUDY");
    expectAtRest();
}

TEST_F(SessionsTest, aTracksLockGoesHoweverTheTrackEnds) {
    ASSERT_TRUE(startInStudy());
    const engine::RefPtr<engine::Node> lamp(room().getNode("anim_lamp"));
    EXPECT_EQ(room().runSpineAnimation(lamp.get(), "no_such_track", false, true), 0);
    EXPECT_FALSE(session().isLocksExists());

    const std::pair<const char*, std::function<void()>> ends[] = {
        {"it completes", [&] { pass(1); }},
        {"another takes its place", [&] { room().runSpineAnimation(lamp.get(), "idle", true); }},
        {"its node is removed", [&] { room().removeNode("anim_lamp"); }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        EXPECT_EQ(room().runSpineAnimation(lamp.get(), "wobble", false, true), 1);
        EXPECT_THAT(session().getTouchLocker().getLockNames(), ElementsAre("anim_lamp_wobble_LOCK"));
        player().tapAt(sight::middleOf(*room().getNode("cr_bell")));
        end();
        pass(0.1);
        expectAtRest();
    }
    EXPECT_THAT(heard(), ElementsAre("anim_lamp says clink", "anim_lamp completed wobble"));

    ASSERT_TRUE(tapAll({"cr_cu_desk"}));
    room().playCUNodeActionTrack("blotter", "no_such_track", true);
    EXPECT_FALSE(room().getCU()->isLocksExists());
    const std::function<void()> actionEnds[] = {[&] { pass(1); }, [&] { room().stopCUNodeActionTrack("blotter", "slide"); },
                                                [&] { room().getCUNode("blotter")->stopAllActions(); }};
    for (const auto& end : actionEnds) {
        room().playCUNodeActionTrack("blotter", "slide", true);
        EXPECT_TRUE(room().getCU()->isLocksExists());
        end();
        pass(0.1);
        EXPECT_FALSE(room().getCU()->isLocksExists());
    }
    EXPECT_THAT(heard(), ElementsAre("opened cu_desk", "blotter completed slide"));
}

TEST_F(SessionsTest, eachVisitOfACloseupCanDrag) {
    ASSERT_TRUE(startInStudy());
    for (const auto& [way, outcome] : {std::pair{Vec2(0, 300), "returned blotter"}, {Vec2(400, 0), "arrived blotter"}}) {
        ASSERT_TRUE(tapAll({"cr_cu_desk"}));
        room().getCU()->setScale(0.8f);
        const Vec2 pen = sight::middleOf(*room().getCUNode("cr_pen"));
        const engine::Node& blotter = *room().getCUNode("blotter");
        player().touch(engine::TouchPhase::Began, pen);
        EXPECT_FALSE(room().isDraggerEmpty());
        EXPECT_NEAR(blotter.convertToWorldSpace({100, 0}).distance(blotter.convertToWorldSpace({})), 64, 0.1) << "the close-up's scale counts twice";
        player().touch(engine::TouchPhase::Moved, pen + way);
        player().touch(engine::TouchPhase::Ended, pen + way);
        ASSERT_TRUE(did(player().settle() && player().closeCloseup() && player().settle()));
        EXPECT_THAT(heard(), Contains(outcome));
        EXPECT_TRUE(room().isDraggerEmpty());
        expectAtRest();
    }
}

TEST_F(SessionsTest, lightsThatTheStoryAllowsPlayAndOnlyTheFirstIsHeard) {
    ASSERT_TRUE(start());
    reach({"STUDY_DUSK"});
    ASSERT_TRUE(open("TEST_STUDY"));
    const auto tracksOf = [](const char* light) { return room().getNode(light)->getNumberOfRunningActions(); };
    EXPECT_EQ(tracksOf("light_1"), 2u);
    EXPECT_EQ(tracksOf("light_2"), 1u);
    EXPECT_EQ(tracksOf("light_3"), 0u);
}

TEST_F(SessionsTest, lockingAgainCallsOffAPendingUnlock) {
    ASSERT_TRUE(startInStudy());
    room().lockTouches();
    room().unlockTouches(0.5f);
    pass(0.3);
    room().lockTouches();
    pass(1);
    EXPECT_TRUE(session().isLocksExists());
    EXPECT_THAT(panningLocks(), Not(IsEmpty()));
    room().unlockTouches();
    expectAtRest();
}

TEST_F(SessionsTest, theViewIsBuiltWithItsLanguageAndItsCachedNodes) {
    ASSERT_TRUE(startInStudy());
    EXPECT_EQ(room().getSessionParam("draught").getInt(), 3);
    EXPECT_EQ(room().getSessionParam("floor").getInt(), 2);
    ASSERT_TRUE(room().getNode("sign"));
    EXPECT_LT(room().getNodePos("sign").distance({3600 * 0.3f + 10, 1536 * 0.9f + 20}), 0.1);
    EXPECT_FALSE(room().getNode("signs"));

    engine::Node *globe = room().getNode("globe"), *plaque = room().getNode("plaque");
    ASSERT_TRUE(globe && plaque);
    EXPECT_FALSE(room().getNode("plaques"));
    for (const float side : {1.0f, -1.0f}) {
        session().getSessionParallaxer()->alignSession(side);
        session().pauseSession();
        EXPECT_FALSE(room().getNode("anim_lamp")->isActive());
        session().resumeSession();
        EXPECT_TRUE(room().getNode("anim_lamp")->isActive());
        EXPECT_FALSE(globe->isActive() || globe->isVisible() || plaque->isVisible());

        ASSERT_TRUE(tapAll({"cr_cu_desk"}));
        EXPECT_EQ(room().getCUNode("globe"), globe);
        EXPECT_EQ(room().getCUNode("plaque"), plaque);
        EXPECT_TRUE(plaque->isVisible());
        EXPECT_TRUE(globe->isActive() && globe->isVisible());
        EXPECT_LT(globe->getPosition().distance({1200, 250}), 0.1);
        ASSERT_TRUE(did(player().closeCloseup() && player().settle()));
    }
}

TEST_F(SessionsTest, aNarrowScreenShowsMoreBackgroundAroundASmallerScene) {
    options.window = {1024, 768};
    ASSERT_TRUE(start("TEST_DRESSER"));
    picture("dresser");
    EXPECT_NEAR(session().getScale(), 0.7496, 1e-3);
    EXPECT_NEAR(session().getChildByName("ceiling")->getBoundingBox().minY(), 1536, 0.1);
    EXPECT_NEAR(session().getChildByName("floor")->getBoundingBox().maxY(), 0, 0.1);
    EXPECT_EQ(std::ranges::count(session().getChildren(), "floor", &engine::Node::getName), 1);
}

TEST_F(SessionsTest, theRoomOpensWhereTheStoryLooks) {
    options.window = {1280, 720};
    ASSERT_TRUE(start());
    const float overhang = 1800 - screenMiddle().x;
    for (const auto& [point, shift] : {std::pair{"STUDY_DAWN", overhang}, {"STUDY_DUSK", -overhang}}) {
        reach({point});
        ASSERT_TRUE(open("TEST_STUDY"));
        EXPECT_NEAR(session().getPositionX(), screenMiddle().x + shift, 1) << point;
    }
}

TEST_F(SessionsTest, theStoryOpensAnExitAndThePlayerWalksThrough) {
    ASSERT_TRUE(startInStudy());
    ASSERT_TRUE(tapAll({"to_porch"}));
    EXPECT_THAT(heard(), ElementsAre("locked to_porch"));

    reach({"PORCH_KEY_FOUND"});
    ASSERT_TRUE(game().passUntil([] { return profile().isSceneUnlock("TEST_PORCH"); }, 10));
    EXPECT_TRUE(profile().isSceneTeleportArrowVisible("TEST_PORCH"));
    pass(0.7);
    picture("study-unlocked");
    reach({"PORCH_FOG"});
    EXPECT_FALSE(profile().isSceneTeleportArrowVisible("TEST_PORCH"));

    ASSERT_TRUE(tapAll({"to_porch"}));
    EXPECT_EQ(sight::sceneID(), "TEST_PORCH");
    picture("porch");
    EXPECT_NEAR(sight::middleOf(*sight::find("to_study")).x, screenMiddle().x, 1) << "the way back follows the screen";
    profile().setSceneUnlock("TEST_PORCH", false);
    ASSERT_TRUE(tapAll({"to_study"}));
    pass(5);
    EXPECT_FALSE(profile().isSceneUnlock("TEST_PORCH")) << "a trigger fires once";
    expectAtRest();
}

TEST_F(SessionsTest, aFingerThatLiesOnAnExitOrAThingDoesNothingUnderWhatBegins) {
    ASSERT_TRUE(startInStudy());
    profile().setSceneUnlock("TEST_PORCH", true);
    const std::function<void()> beginnings[] = {[] { room().runStoryDialog("DLG_STUDY_KAT"); }, [] { room().runCSPlayer("CS_STUDY"); }};
    for (const auto& begin : beginnings)
        for (const std::string name : {"to_porch", "cr_cu_desk"}) {
            ASSERT_TRUE(did(player().attempt(name, [&] { return player().reach(name) != nullptr; })));
            const Vec2 place = sight::middleOf(*room().getNode(name));
            player().touch(engine::TouchPhase::Began, place);
            begin();
            pass(0.2);
            player().touch(engine::TouchPhase::Ended, place);
            pass(0.2);
            EXPECT_FALSE(sight::isInCloseup());
            ASSERT_TRUE(did(player().settle()));
            EXPECT_EQ(sight::sceneID(), "TEST_STUDY");
        }
    EXPECT_TRUE(isReached("DLG_STUDY_KAT@END") && isReached("CS_STUDY@END"));

    room().runCSPlayer("CS_STUDY");
    pass(1);
    ASSERT_TRUE(open("TEST_PORCH"));
    EXPECT_FALSE(sight::hud()->isCSRunning()) << "a comic that is broken off takes its locks along";
    EXPECT_THAT(sight::hud()->getGuiElementLockNames(MGE_BAR_INVENTORY), IsEmpty());
}

TEST_F(SessionsTest, aStoryStepAskedForUnderATextFollowsIt) {
    ASSERT_TRUE(startInStudy());
    reach({"STUDY_TEXTS_DUE"});
    room().continueStory();
    pass(0.5);
    room().continueStory();
    ASSERT_TRUE(did(player().settle()));
    EXPECT_TRUE(isReached("TEXT_3@END"));
}

TEST_F(SessionsTest, outOfEnergyCanBeClosedThoughTheRoomHoldsALock) {
    ASSERT_TRUE(startInStudy());
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
    const auto isOpen = [] { return GuiManager::getInstance().isWindowOpen("WND_NO_ENERGY"); };
    player().ignoring = {"WND_NO_ENERGY", "interruptions"};
    for (const bool byKey : {false, true}) {
        inventory().setEnergy(100, eEnergyOperationType::SET_FROM_POINT);
        ASSERT_TRUE(tapAll({"cr_cu_desk"}));
        inventory().setEnergy(0, eEnergyOperationType::SET_FROM_POINT);
        room().closeCU();
        room().runCSPlayer("CS_STUDY");
        ASSERT_TRUE(game().passUntil(isOpen, 5));
        pass(1);
        if (byKey) player().pressBackKey();
        else ASSERT_TRUE(player().tapNode(*sight::find("btn_close", GuiManager::getInstance().findWindow("WND_NO_ENERGY"))));
        ASSERT_TRUE(game().passUntil([&] { return !isOpen(); }, 5)) << sight::describe();
        ASSERT_TRUE(did(player().settle()));
        expectAtRest();
        const int steps = room().steps;
        player().tapAt(screenMiddle());
        EXPECT_GT(room().steps, steps) << "the comic is asked for again";
        inventory().resetLastNotPaidCSInfo();
        ASSERT_TRUE(open("TEST_STUDY"));
    }
}

TEST_F(SessionsTest, aTriggerThatOvertakesAnotherDecides) {
    ASSERT_TRUE(startInStudy());
    reach({"PORCH_BOLTED"});
    reach({"PORCH_KEY_FOUND"});
    pass(10);
    EXPECT_TRUE(profile().isTeleportLockAnimTriggerComplete("TEST_PORCH", "DEFAULT", "BOLT"));
    EXPECT_TRUE(profile().isSceneUnlock("TEST_PORCH"));
}

TEST_F(SessionsTest, leavingWhileAPadlockClosesStillClosesIt) {
    ASSERT_TRUE(startInStudy());
    profile().setSceneUnlock("TEST_PORCH", true);
    reach({"PORCH_BOLTED"});
    player().tapAt(sight::middleOf(*room().getNode("to_porch")));
    EXPECT_TRUE(profile().isTeleportLockAnimTriggerComplete("TEST_PORCH", "DEFAULT", "BOLT"));
    EXPECT_FALSE(profile().isSceneUnlock("TEST_PORCH"));
}

TEST_F(SessionsTest, charactersComeTalkAndGo) {
    ASSERT_TRUE(startInStudy());
    CharactersManager& characters = CharactersManager::getInstance();
    characters.switchCharScene("CHAR_KAT", "TEST_STUDY", "DEFAULT", "State1");
    ASSERT_TRUE(tapAll({"CHAR_KAT"}) && tapAll({"CHAR_KAT"}));
    EXPECT_THAT(heard(), ElementsAre("dialog DLG_STUDY_KAT", "dialog DLG_STUDY_KAT_IDLE"));
    EXPECT_TRUE(isReached("DLG_STUDY_KAT@END"));
    EXPECT_FALSE(isReached("DLG_STUDY_KAT_IDLE@START"));

    EXPECT_EQ(room().runCharAvatarAnimation("CHAR_KAT", "wobble"), 1);
    pass(1.2);
    EXPECT_THAT(heard(), Contains("c_kat_s1 completed wobble"));

    characters.switchCharState("CHAR_KAT", "State2");
    EXPECT_FALSE(room().getNode("c_kat_s1"));
    engine::Node& kat = *room().getNode("c_kat_s2");
    EXPECT_TRUE(kat.isVisible());
    kat.setPositionX(250);
    EXPECT_NEAR(kat.convertToWorldSpace({}).x + room().getDeltaParallaxMoveForFocusedOnCharacter("CHAR_KAT"), 0.05f * screenMiddle().x, 0.1) << "all of her";
    room().moveCharToVoidBeforeChangeScene("CHAR_KAT");
    room().teleportToScene("TEST_PORCH", "DEFAULT");
    EXPECT_FALSE(room().getNode("c_kat_s2")->isVisible());
    characters.initChars();
    EXPECT_TRUE(characters.checkCharState("CHAR_KAT", "", "", "State2"));
}

// As after one tap too many on the talk before it.
TEST_F(SessionsTest, nobodyAnswersWhileATextHasYetToBeRead) {
    ASSERT_TRUE(startInStudy());
    CharactersManager::getInstance().switchCharScene("CHAR_KAT", "TEST_STUDY", "DEFAULT", "State1");
    player().ignoring = {"texts"};
    room().showStoryBBT("BB_STUDY_CLOCK");
    ASSERT_TRUE(player().tapNode(*sight::find("CHAR_KAT")));
    pass(1);
    EXPECT_FALSE(isReached("BB_STUDY_CLOCK@END"));
    ASSERT_TRUE(player().tapNode(*sight::find("CHAR_KAT")));
    pass(1);
    EXPECT_TRUE(isReached("DLG_STUDY_KAT@START"));
}

TEST_F(SessionsTest, theStoryWaitsForWhatLiesOverTheRoom) {
    ASSERT_TRUE(startInStudy());
    room().steps = 0;
    room().onPopupWindowStartOpening("WND_GIFT");
    room().onPauseTurnOn();
    room().continueStory();
    room().onPopupWindowClosed("WND_GIFT");
    EXPECT_EQ(room().steps, 0);
    room().onPauseTurnOff();
    room().onPopupWindowClosed("WND_GIFT");
    EXPECT_EQ(room().steps, 1);

    reach({"COIN_TAKEN_ANIM_SEEN"});
    EXPECT_FALSE(isReached("COIN_TAKEN_ANIM_SEEN"));
    ASSERT_TRUE(tapAll({"cr_coin"}));
    EXPECT_TRUE(game().passUntil([] { return isReached("COIN_TAKEN_ANIM_SEEN"); }, 3));
}

TEST_F(SessionsTest, anInterruptedDialogIsTakenUpAgainWithATap) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(startInStudy());
        room().runStoryDialog("DLG_STUDY_KAT", 0.5f);
        pass(2);
    });
    launch();
    ASSERT_TRUE(did(player().await("the study", [] { return sight::sceneID() == "TEST_STUDY" && room().isAnyTouchLayerExists(); })));
    pass(2);
    EXPECT_EQ(room().steps, 0);
    player().tapAt(screenMiddle());
    EXPECT_THAT(heard(), Contains("dialog DLG_STUDY_KAT"));
    ASSERT_TRUE(did(player().settle()));
    EXPECT_TRUE(isReached("DLG_STUDY_KAT@END"));
    EXPECT_FALSE(room().isAnyTouchLayerExists());
    expectAtRest();
}

// The end of a text or of a movement may ask for the next step while the player chats.
TEST_F(SessionsTest, theStoryGoesOnAfterAnIdleDialogThatWasInItsWay) {
    ASSERT_TRUE(startInStudy());
    room().runIdleDialog("DLG_STUDY_KAT_IDLE");
    pass(0.2f);
    room().steps = 0;
    room().runStoryDialog("DLG_STUDY_KAT");
    ASSERT_TRUE(did(player().settle()));
    EXPECT_EQ(room().steps, 1);
    expectAtRest();
}

TEST_F(SessionsTest, noDialogBeginsOnTheWayOut) {
    for (const float delay : {0.0f, 0.1f}) {
        ASSERT_TRUE(delay > 0 ? did(player().go("TEST_STUDY") && player().settle()) : testing::AssertionResult(startInStudy()));
        if (delay > 0) room().runStoryDialog("DLG_STUDY_KAT", delay);
        room().teleportToScene("TEST_PORCH", "DEFAULT");
        if (delay == 0) room().runStoryDialog("DLG_STUDY_KAT");
        ASSERT_TRUE(did(player().await("the porch", [] { return sight::sceneID() == "TEST_PORCH"; }) && player().settle()));
        EXPECT_FALSE(isReached("DLG_STUDY_KAT@START")) << delay;
        EXPECT_EQ(profile().loadLastNotFinishDialogID(), "") << delay;
    }
}

TEST_F(SessionsTest, anUnpaidCutsceneHoldsTheStoryUntilItIsPaid) {
    ASSERT_TRUE(startInStudy());
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
    inventory().setEnergy(0, eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION);
    room().runCSPlayer("CS_STUDY");
    room().steps = 0;
    room().continueStory();
    EXPECT_EQ(room().steps, 0);
    ASSERT_TRUE(room().isAnyTouchLayerExists());
    room().processNotFinishedStoryActions();
    EXPECT_EQ(room().steps, 1);

    inventory().setEnergy(100, eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION);
    ASSERT_TRUE(did(player().await("the cutscene's end", [&, asked = false]() mutable {
        if (!asked && sight::locks().empty() && !std::exchange(asked, true)) room().runCSPlayer("CS_STUDY");
        return isReached("CS_STUDY@END_TRANSITION");
    }) && player().settle()));
    EXPECT_FALSE(room().isAnyTouchLayerExists() || room().getCSPlayer());
    expectAtRest();
}

TEST_F(SessionsTest, anUnpaidPuzzleThatTheStoryNeedsIsPaidAndOpenedWithATapLater) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(startInStudy());
        TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
        inventory().setEnergy(0, eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION);
        EXPECT_FALSE(inventory().payForMiniGame("TEST_DRESSER"));
        EXPECT_TRUE(room().isAnyTouchLayerExists());
        pass(2);
    });
    launch();
    ASSERT_TRUE(did(player().await("the study", [] { return sight::sceneID() == "TEST_STUDY" && room().isAnyTouchLayerExists(); })));
    pass(2);
    inventory().setEnergy(100, eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION);
    player().tapAt(screenMiddle());
    ASSERT_TRUE(did(player().await("the puzzle", [] { return sight::sceneID() == "TEST_DRESSER"; })));
    EXPECT_TRUE(inventory().isMiniGamePayed("TEST_DRESSER"));
    EXPECT_EQ(profile().loadLastNotPayedMGID(), "");
}

TEST_F(SessionsTest, missingContentCostsALineInTheLogAndNothingElse) {
    ASSERT_TRUE(startInStudy());
    room().runStoryDialog("DLG_NOBODY_WROTE");
    EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr("DLG_NOBODY_WROTE")));
    for (const std::string cutscene : {"CS_NOBODY_DREW", "CS_NOR_THIS"}) {
        room().runCSPlayer(cutscene);
        pass(2);
        EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr(cutscene)));
        EXPECT_TRUE(isReached(cutscene + "@END"));
    }
    room().steps = 0;
    room().continueStory();
    EXPECT_EQ(room().steps, 1);
    expectAtRest();
    EXPECT_TRUE(tapAll({"cr_bell"}));
}

TEST_F(SessionsTest, aChessBoardMarksTheMiddleOfAShapeForAWhile) {
    ASSERT_TRUE(startInStudy());
    const auto placeOn = [](engine::Node* node) {
        const auto board = QAAChessBoard::create();
        board->setupForParent(node);
        return board;
    };
    EXPECT_EQ(placeOn(room().getNode("backdrop"))->getPosition(), Vec2(1800, 768));
    BGDHelper::getModulePolygons(room().getNode("cr_bell"), true)->addPoly("HINT", BGDPoly{{0, 0}, {40, 0}, {40, 20}, {0, 20}});
    const auto board = placeOn(room().getNode("cr_bell"));
    EXPECT_EQ(board->getPosition(), Vec2(20, 10));
    board->setShowTime(2.5f);
    board->show();
    pass(2.4);
    EXPECT_TRUE(board->isVisible());
    pass(0.2);
    EXPECT_FALSE(board->isVisible());
}

} // namespace
