#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Settings/RateUsManager.h"
#include "Classes/Story/StoryLine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Widget.h"
#include "tests/game/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Notes what a script would hear, and answers as the test says.
struct Script : MainSessionGuiListener, StoryLineListener {
    Script() {
        sight::hud()->addMainGuiListener(this);
        StoryLine::getInstance().addStoryLineListener(this);
    }
    ~Script() override { sight::hud()->delMainGuiListener(this); }

    void hear(const std::string& event) {
        heard.push_back(event);
        if (const auto answer = answers.extract(event)) answer.mapped()();
    }
    void onStoryPointReached(const std::string& point) override { hear(point); }
    void onSotryPointRepeated(const std::string& point) override { hear(point); }
    void onBlackBarFinish(const std::string& id) override { hear(id + " gone"); }
    void onPauseTurnOn() override { hear("paused"); }
    void onPauseTurnOff() override { hear("resumed"); }
    void onAnimateSceneAppearanceEnded() override { hear("appeared"); }
    void onIsSkipMGQuestionDialogFinishClosing() override { hear("skipped"); }

    std::vector<std::string> heard;
    std::map<std::string, std::function<void()>> answers;
};

class HudTest : public GameTest {
protected:
    static MainSessionGui& hud() { return *sight::hud(); }
    static void switchTo(eMainGuiViewState state) { hud().getViewStateSwitcher().switchViewStateTo(state); }
    bool comesToRest() { return game().passUntil([] { return !hud().isMainGuiLocked(); }, 5); }

    static void unlockEverything() {
        for (const char* point : {"INVENTORY_BAR_UNLOCK", "QUESTS_BTN_UNLOCK", "HINT_BTN_UNLOCK", "PHONE_BTN_UNLOCK"})
            StoryLine::getInstance().notifyStoryPointReached(point);
    }

    // The names of the elements that are fully there.
    static std::vector<std::string> shown() {
        std::vector<std::string> names;
        for (int id = MGE_BAR_INVENTORY; id <= MGE_BTN_PAUSE; ++id) {
            const engine::Node* element = hud().getGuiElement(eMainGuiElementID(id));
            const bool switchable = id != MGE_ENERGY_TIMER && id != MGE_INFO_BADGE && id != MGE_CHESS_BOARD && id != MGE_BTN_DIALOG_HISTORY;
            if (switchable && element && element->isVisible() && element->getOpacity() == 255) names.push_back(element->getName());
        }
        return names;
    }

    static size_t barsOnScreen() {
        return std::ranges::count_if(hud().getChildren(), [](const auto& child) { return dynamic_cast<BlackBarNode*>(child.get()); });
    }

    void visitEveryState(const std::string& screen) {
        options.energy = 100;
        ASSERT_TRUE(start());
        unlockEverything();
        InventorySystem::getInstance().useEnergy(25, eEnergyOperationType::PAY_FOR_PHOTO);
        const struct { eMainGuiViewState state; const char* name; std::vector<std::string> elements; } states[] = {
            {MGVS_DIALOG, "dialog", {"btn_energy", "btn_menu"}},
            {MGVS_HIDDEN_OBJECTS, "hidden-objects", {"bar_ho", "btn_energy", "btn_hint", "btn_back"}},
            {MGVS_MINIGAME, "minigame", {"btn_energy", "btn_back", "btn_skip", "btn_info"}},
            {MGVS_MEMORIES_HO, "memories", {"btn_timer", "btn_ho_mem_time_boost", "btn_ho_mem_hint", "btn_pause"}},
            {MGVS_STORE, "store", {"btn_energy", "btn_hint", "btn_back"}},
            {MGVS_PHONE, "phone", {}},
            {MGVS_LOCATION, "location", {"bar_inventory", "quests", "btn_phone", "btn_energy", "btn_hint", "btn_menu"}},
        };
        const engine::Rect visible({}, engine::Stage::get().screen().getDesignSize());
        for (const auto& [state, name, elements] : states) {
            SCOPED_TRACE(name);
            switchTo(state);
            EXPECT_TRUE(hud().isMainGuiLocked());
            ASSERT_TRUE(comesToRest());
            EXPECT_EQ(shown(), elements);
            // These come with the memories.
            if (state == MGVS_STORE)
                for (const auto id : {MGE_BTN_TIME_BOOST, MGE_BTN_TICKET, MGE_BTN_SHARDS}) hud().getGuiElement(id)->setVisible(true);
            pass(0.5);
            picture("hud-" + screen + "-" + name);

            std::vector<engine::Rect> taken;
            for (const std::string& element : shown()) {
                const engine::Rect box = hud().getNodeToWorldTransform().apply(hud().getGuiElement(hud().getElementEnumFromStr(element))->getBoundingBox());
                EXPECT_TRUE(visible.contains(box.origin) && visible.contains({box.maxX(), box.maxY()})) << element << " overhangs the screen";
                EXPECT_TRUE(std::ranges::none_of(taken, [&](const auto& other) { return other.intersects(box); })) << element << " covers another";
                taken.push_back(box);
            }
        }
    }
};

// --- View states

TEST_F(HudTest, showsTheElementsOfEachStateSideBySideOnALongScreen) { visitEveryState("long"); }

TEST_F(HudTest, showsTheElementsOfEachStateSideBySideOnASquareScreen) {
    options.window = {1024, 768};
    visitEveryState("square");
}

TEST_F(HudTest, makesWayForTheCutOutOnWhicheverSideItIs) {
    options.device = {"inset.left=130"};
    ASSERT_TRUE(start());
    unlockEverything();
    pass(1);
    picture("hud-cut-out");
    const auto cutout = static_cast<float>(GameDirector::getInstance().getCutoutSize());
    const auto places = [] { return engine::Vec2(hud().getElementWorldPosition(MGE_BAR_INVENTORY).x, hud().getElementWorldPosition(MGE_BTN_SOFFER).x); };
    const engine::Vec2 before = places();
    GameDirector::getInstance().setCurrentOrientation(DO_LANDSCAPE_RIGHT);
    pass(1);
    EXPECT_GT(cutout, 0);
    EXPECT_LT((before - places()).distance({cutout, cutout}), 1);
}

// What flies to an element may set off while it is away.
TEST_F(HudTest, anElementKeepsItsPlaceWhileItIsAway) {
    ASSERT_TRUE(start());
    const engine::Vec2 place = hud().getElementWorldPosition(MGE_BTN_PHONE);
    switchTo(MGVS_PHONE);
    pass(1);
    EXPECT_LT(hud().getElementWorldPosition(MGE_BTN_PHONE).distance(place), 1);
}

TEST_F(HudTest, neverShowsWhatTheStoryHasNotUnlockedNotEvenAsItLeaves) {
    ASSERT_TRUE(start());
    EXPECT_THAT(shown(), ElementsAre("btn_phone", "btn_energy", "btn_menu"));
    switchTo(MGVS_PHONE);
    pass(0.1);
    EXPECT_FALSE(hud().getHintBtnNode()->isVisible());
    EXPECT_TRUE(hud().getEnergyBtnNode()->isVisible());
}

TEST_F(HudTest, aSwitchEndsWhateverBecomesOfItsTracks) {
    ASSERT_TRUE(start());
    engine::Node& menu = *hud().getGuiElement(MGE_BTN_MENU);
    const std::function<void()> mishaps[] = {
        [] { switchTo(MGVS_MINIGAME), switchTo(MGVS_PHONE); },
        [&] { menu.clearNodeExtListener(); },
        [&] { menu.pause(); },
        [&] { menu.stopAllActions(); },
        [&] { menu.removeFromParent(); },
    };
    for (const auto& mishap : mishaps) {
        menu.resume();
        switchTo(MGVS_LOCATION);
        ASSERT_TRUE(comesToRest());
        EXPECT_THAT(shown(), ElementsAre("btn_phone", "btn_energy", "btn_menu"));
        switchTo(MGVS_PHONE);
        pass(0.1);
        mishap();
        ASSERT_TRUE(comesToRest()) << sight::describe();
        EXPECT_THAT(shown(), IsEmpty());
    }
}

TEST_F(HudTest, aRoomThatOpensWithAReducedHudSaysWhenToShowItInFull) {
    ASSERT_TRUE(start());
    GuiManagerListener& window = hud();
    hud().animateSceneClosing(ST_LOCATION);
    hud().switchGuiViewToCustomState({MGE_BTN_MENU});
    hud().animateSceneAppearance(ST_LOCATION);
    ASSERT_TRUE(comesToRest());
    EXPECT_THAT(shown(), ElementsAre("btn_menu"));

    for (const char* id : {"WND_PAUSE", "WND_NOTIFICATIONS_ON_BIG"}) {
        window.onWindowStartOpen(id);
        window.onWindowStartClose(id);
        ASSERT_TRUE(comesToRest());
        EXPECT_THAT(shown(), ElementsAre("btn_menu")) << id;
    }
    static_cast<InfoBadgeListener&>(hud()).onCurrentlyShownBadgeFinishHide();
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_CUSTOM);
    hud().switchGuiViewFromCustomState();
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_LOCATION);
}

TEST_F(HudTest, aRoomReducesTheHudBeneathThePhoneAndABadgeToo) {
    ASSERT_TRUE(start());
    MSGViewStateSwitcher& switcher = hud().getViewStateSwitcher();
    const auto whole = shown();
    const struct { const char* name; std::function<void()> begin, end; } covers[] = {
        {"the phone", [] { hud().openPhone(PGST_JOURNAL, {}); }, [&] { player().pressBackKey(); }},
        {"a badge", [&] {
            switcher.switchViewToCustomState({MGE_BTN_MENU, MGE_BTN_PHONE});
            switcher.setCurrentStateUniqueID("INFO_BADGE_ACHIEVEMENT");
        }, [] { static_cast<InfoBadgeListener&>(hud()).onCurrentlyShownBadgeFinishHide(); }},
    };
    for (const auto& cover : covers) {
        SCOPED_TRACE(cover.name);
        cover.begin();
        ASSERT_TRUE(comesToRest());
        hud().switchGuiViewToCustomState({MGE_BTN_MENU});
        ASSERT_TRUE(comesToRest());
        cover.end();
        ASSERT_TRUE(comesToRest());
        EXPECT_THAT(shown(), ElementsAre("btn_menu"));

        hud().openPhone(PGST_JOURNAL, {});
        ASSERT_TRUE(comesToRest());
        hud().switchGuiViewFromCustomState();
        player().pressBackKey();
        ASSERT_TRUE(comesToRest());
        EXPECT_EQ(shown(), whole);
    }
}

TEST_F(HudTest, aReceivedItemThatIsAnsweredInTheNextSceneLeavesItsHud) {
    ASSERT_TRUE(start());
    InventorySystem::getInstance().addReceivedItemID("INV_KEY");
    hud().showPickUpReceivedItemAnim();
    ASSERT_TRUE(open("TEST_ATTIC", "TPL_1"));
    pass(1.5);
    engine::Node* button = sight::find("received_item/btn_ok");
    ASSERT_TRUE(button && player().tapNode(*button) && comesToRest());
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_HIDDEN_OBJECTS);
}

TEST_F(HudTest, comesBackWhenThePhoneClosesThatARoomHasOpenedWith) {
    ASSERT_TRUE(start());
    hud().animateSceneClosing(ST_LOCATION);
    pass(1);
    hud().openPhone(PGST_JOURNAL, {});
    hud().animateSceneAppearance(ST_LOCATION);
    ASSERT_TRUE(comesToRest());
    EXPECT_THAT(shown(), IsEmpty());
    player().pressBackKey();
    ASSERT_TRUE(comesToRest());
    EXPECT_THAT(shown(), ElementsAre("btn_phone", "btn_energy", "btn_menu"));
}

TEST_F(HudTest, aWindowThatOpensBetweenTwoScenesLeavesTheSecondItsHud) {
    ASSERT_TRUE(start());
    GuiManagerListener& window = hud();
    for (const char* id : {"WND_PACK_COLLECTED", "WND_EXPLORATION_WELCOME", "WND_ENERGY_BANK_INTRO", "WND_NOTIFICATIONS_ON_BIG"}) {
        hud().animateSceneClosing(ST_LOCATION);
        window.onWindowStartOpen(id);
        hud().animateSceneAppearance(ST_LOCATION);
        window.onWindowStartClose(id);
        EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_LOCATION) << id;

        window.onWindowStartOpen(id);
        EXPECT_NE(hud().getCurrentMainGuiViewState(), MGVS_LOCATION) << id;
        window.onWindowStartClose(id);
        EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_LOCATION) << id;
    }
}

// --- Locks

TEST_F(HudTest, staysLockedUntilEveryHolderHasLetGoOrIsGone) {
    ASSERT_TRUE(start());
    std::optional<MSGTouchesLockProvider> provider(std::in_place);
    provider->lockMainGui();
    hud().onHintsPrepare();
    // An item that was used up gives back no lock of another's.
    static_cast<InventoryBarListener&>(hud()).onFinishDraggItem("KEY");
    EXPECT_THAT(hud().getLockHolders(), ElementsAre("HINT", "MSGTouchesLockProvider"));

    hud().onHintsRun();
    player().tapAt(hud().getPauseBtnWorldPos());
    player().pressBackKey();
    EXPECT_FALSE(GuiManager::getInstance().isWindowActionRunning());
    EXPECT_THAT(hud().getGuiElementLockNames(MGE_BAR_INVENTORY), ElementsAre("MSG_LOCKER"));
    provider.reset();
    EXPECT_FALSE(hud().isMainGuiLocked());

    // One that outlives its HUD calls nobody.
    provider.emplace().lockMainGui();
    GameDirector::getInstance().closeCurrentScene();
    GuiManager::getInstance().cleanupManager();
    pass(0.1);
    provider->unlockMainGui();
    ASSERT_TRUE(open("TEST_START"));
    EXPECT_THAT(shown(), ElementsAre("btn_phone", "btn_energy", "btn_menu"));
}

TEST_F(HudTest, theInventoryBarServesAMemoryThatIsPlayedAfterTheStorysEnd) {
    ASSERT_TRUE(start());
    PlayerProfile::getInstance().switchWorldState("EXPLORATION", false);
    hud().onCSOpen("CS_EPILOGUE_A");
    hud().onCSFinish("CS_EPILOGUE_A");
    PlayerProfile::getInstance().switchWorldState("DAY", false);
    ASSERT_TRUE(open("TEST_START"));
    EXPECT_THAT(hud().getGuiElementLockNames(MGE_BAR_INVENTORY), IsEmpty());
}

TEST_F(HudTest, aSceneThatIsLeftWhileItAppearsDoesNotUnlockTheClosing) {
    ASSERT_TRUE(start());
    Script script;
    hud().animateSceneClosing(ST_LOCATION);
    hud().animateSceneAppearance(ST_LOCATION);
    pass(0.2);
    hud().animateSceneClosing(ST_LOCATION);
    pass(2);
    EXPECT_THAT(hud().getLockHolders(), ElementsAre("SCENE_CLOSING"));
    EXPECT_THAT(script.heard, IsEmpty());

    const size_t children = hud().getChildren().size() - 1; // without the lock's overlay
    hud().animateSceneAppearance(ST_LOCATION);
    ASSERT_TRUE(comesToRest());
    EXPECT_THAT(script.heard, ElementsAre("appeared"));
    EXPECT_EQ(hud().getChildren().size(), children);
}

// --- Black-bar texts

TEST_F(HudTest, aStoryTextReportsItsEndOnceHoweverItIsReplaced) {
    ASSERT_TRUE(start());
    const auto story = [](const std::string& id) { return [=] { hud().showBlackBar(id, 1, true); }; };
    const auto remark = [](const std::string& id) { return [=] { hud().showBlackBar(id, 1, false); }; };
    const struct {
        const char* name;
        std::string first;
        std::function<void()> interruption, answerToEnd;
        std::vector<std::string> heard;
    } cases[] = {
        {"by a remark", "A", remark("R"), [] {}, {"A@END", "A gone", "R gone"}},
        {"by a remark, which gives way to the next", "B", remark("R"), story("C"), {"B@END", "C@START", "B gone", "C@END", "C gone"}},
        {"by the text that its end starts too", "D", story("E"), story("E"), {"D@END", "E@START", "D gone", "E@END", "E gone"}},
        {"by a story text, while its end starts a remark", "F", story("G"), remark("R"), {"F@END", "F gone", "R gone", "G@START", "G@END", "G gone"}},
        {"from its own end", "H", [] {}, story("I"), {"H@END", "H gone", "I@START", "I@END", "I gone"}},
        {"by a pause", "J", [] { hud().pauseSession("TEST"), hud().resumeSession("TEST"); }, [] {}, {"paused", "resumed", "J@END", "J gone"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        story(c.first)();
        pass(0.5);
        Script script;
        script.answers[c.first + "@END"] = c.answerToEnd;
        c.interruption();
        EXPECT_EQ(barsOnScreen(), 1u);
        ASSERT_TRUE(game().passUntil([] { return barsOnScreen() == 0; }, 20));
        EXPECT_EQ(script.heard, c.heard);
    }
}

// As when the menu comes back together with the room that it was opened in.
TEST_F(HudTest, aTextThatNobodyCouldReadYetComesAfterThePause) {
    ASSERT_TRUE(start());
    hud().showBlackBar("BB_PASSAGE_1", 1, true);
    hud().pauseSession("TEST");
    pass(2);
    hud().resumeSession("TEST");
    pass(2);
    EXPECT_TRUE(hud().getBlackBar() && hud().getBlackBar()->isVisible());
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("BB_PASSAGE_1@END"));
}

// As when the menu leads from it to the map of the memories.
TEST_F(HudTest, aTextIsNotOverWhenItsRoomHasGoneUnderIt) {
    ASSERT_TRUE(start());
    hud().showBlackBar("A", 1, true);
    hud().pauseSession("TEST");
    GameDirector::getInstance().getGameScene()->closeCurrentSession();
    hud().resumeSession("TEST");
    pass(3);
    EXPECT_EQ(barsOnScreen(), 0u);
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("A@END"));
}

// --- The pause

TEST_F(HudTest, theMenuPausesTheSceneUntilTheLastReasonHasGone) {
    ASSERT_TRUE(start());
    unlockEverything();
    pass(1);
    const auto before = shown();
    Script script;
    player().tapAt(hud().getPauseBtnWorldPos());
    ASSERT_TRUE(comesToRest());
    picture("hud-pause");
    EXPECT_THAT(shown(), ElementsAre("btn_energy"));
    hud().pauseSession("AD");
    hud().pauseSession("AD");

    player().pressBackKey();
    ASSERT_TRUE(comesToRest());
    EXPECT_EQ(shown(), before);
    EXPECT_TRUE(sight::session()->isSessionPaused());
    hud().resumeSession("AD");
    EXPECT_FALSE(sight::session()->isSessionPaused());
    EXPECT_THAT(script.heard, ElementsAre("paused", "resumed"));
}

TEST_F(HudTest, aWindowThatOpensAgainAsItHasClosedKeepsTheScenePaused) {
    ASSERT_TRUE(start());
    GuiManager& windows = GuiManager::getInstance();
    windows.addOpenWndAction("WND_PAUSE");
    ASSERT_TRUE(comesToRest());
    windows.addCloseWndAction("WND_PAUSE");
    windows.addOpenWndAction("WND_PAUSE");
    ASSERT_TRUE(comesToRest());
    EXPECT_TRUE(sight::session()->isSessionPaused());

    windows.addCloseWndAction("WND_PAUSE");
    ASSERT_TRUE(comesToRest());
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_LOCATION);
    EXPECT_THAT(hud().getPauseReasons(), IsEmpty());
}

TEST_F(HudTest, theMapOfTheMemoriesLeavesNoPauseBehindForTheirGame) {
    ASSERT_TRUE(start());
    GuiManagerListener& listener = hud();
    listener.onWindowStartOpen("WND_MEMORIES_MAP");
    switchTo(MGVS_MEMORIES_HO);
    listener.onWindowStartClose("WND_MEMORIES_MAP");
    EXPECT_THAT(hud().getPauseReasons(), IsEmpty());
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_MEMORIES_HO);
}

// --- Windows

TEST_F(HudTest, askingWhetherToSkipEndsWithEitherAnswerOrTheBackKey) {
    ASSERT_TRUE(start());
    switchTo(MGVS_MINIGAME);
    Script script;
    for (const char* answer : {"back key", "btn_no", "btn_yes"}) {
        ASSERT_TRUE(comesToRest());
        player().tapAt(hud().getElementWorldPosition(MGE_BTN_SKIP));
        ASSERT_TRUE(comesToRest());
        picture("hud-skip");
        EXPECT_TRUE(sight::find("btn_yes"));
        if (engine::Node* button = sight::find(answer)) player().tapNode(*button);
        else player().pressBackKey();
        ASSERT_TRUE(comesToRest());
        EXPECT_FALSE(sight::find("btn_yes"));
        EXPECT_THAT(hud().getGuiElementLockNames(MGE_BTN_ENERGY), IsEmpty());
    }
    EXPECT_THAT(script.heard, ElementsAre("skipped"));
    EXPECT_FALSE(GuiManager::getInstance().isGuiLayerCreating());
}

TEST_F(HudTest, aStartingWindowWithNothingToShowMakesWayForTheNext) {
    ASSERT_TRUE(start());
    GuiManager& windows = GuiManager::getInstance();
    for (const auto type : {SWT_LINK_EXPIRED, SWT_ACCOUNT_REWARD, SWT_PACK_COLLECTED}) hud().pushStartingWindowToQueue(type);
    hud().requestStartingWindowHandling();
    ASSERT_TRUE(comesToRest());
    picture("hud-link-expired");
    EXPECT_TRUE(windows.isWindowOpen("WND_ERROR_POPUP"));
    engine::Node* button = sight::find("btn_yes");
    ASSERT_TRUE(button && player().tapNode(*button) && comesToRest());
    EXPECT_FALSE(windows.areThereStartingWindowsForHandle() || windows.isStartingWindowsHandlingStarted());
}

TEST_F(HudTest, noStartingWindowCoversWhatRunsOutByItself) {
    ASSERT_TRUE(start());
    GuiManager& windows = GuiManager::getInstance();
    const struct { const char* name; std::function<void()> begin; } covers[] = {
        {"a title card", [] { hud().runTransitionEffect("TT_CH9_01", "TRANSITION_EFFECT"); }},
        {"a curtain", [] { hud().runSceneCurtain({.curtainID = "TEST", .fadeInTime = 1, .holdTime = 1, .fadeOutTime = 1}); }},
        {"a text", [] { hud().showBlackBar("BB_PASSAGE_1", 3, false); }},
    };
    player().ignoring = {"texts"};
    for (const auto& cover : covers) {
        SCOPED_TRACE(cover.name);
        hud().pushStartingWindowToQueue(SWT_LINK_EXPIRED);
        cover.begin();
        hud().requestStartingWindowHandling();
        pass(2);
        EXPECT_FALSE(windows.isWindowOpen("WND_ERROR_POPUP"));
        ASSERT_TRUE(game().passUntil([&] { return windows.isWindowOpen("WND_ERROR_POPUP") && !hud().isMainGuiLocked(); }, 20));
        EXPECT_TRUE(hud().getCurrentlyRunningTransitionID().empty() && !hud().getSessionSceneCurtain() && hud().getRunningBBT().empty());
        ASSERT_TRUE(player().tapNode(*sight::find("btn_yes")) && comesToRest());
    }
}

TEST_F(HudTest, aTextWaitsForTheAnswerToAQuestion) {
    ASSERT_TRUE(start());
    player().ignoring = {"texts"};
    const std::function<void()> questions[] = {[&] { player().pressBackKey(); }, [] { RateUsManager::getInstance().openRateUs(); }};
    for (const auto& ask : questions) {
        for (const bool isAskedFirst : {false, true}) {
            if (!isAskedFirst) hud().showBlackBar("BB_PASSAGE_1", 1, false);
            ask();
            pass(1);
            if (isAskedFirst) hud().showBlackBar("BB_PASSAGE_1", 1, false);
            pass(10);
            EXPECT_EQ(hud().getRunningBBT(), "BB_PASSAGE_1");
            player().pressBackKey();
            EXPECT_TRUE(game().passUntil([] { return hud().getRunningBBT().empty(); }, 10));
        }
    }
}

TEST_F(HudTest, thePhoneThatARoomHasAskedForDoesNotOpenInTheNext) {
    ASSERT_TRUE(start());
    switchTo(MGVS_CLOSEUP);
    hud().openPhone(PGST_JOURNAL, {});
    ASSERT_FALSE(hud().isPhoneGuiOpened());
    GameDirector::getInstance().openGameScene("TEST_START", "DEFAULT", true);
    pass(5);
    EXPECT_FALSE(hud().isPhoneGuiOpened());
}

TEST_F(HudTest, aStartingWindowThatATutorialHeldUpWaitsForAScriptToo) {
    ASSERT_TRUE(start());
    hud().pushStartingWindowToQueue(SWT_LINK_EXPIRED);
    MSGTouchesLockProvider script;
    script.lockMainGui();
    static_cast<TutorialsSystemListener&>(hud()).onTutorialRemoved("");
    pass(4);
    EXPECT_TRUE(GuiManager::getInstance().checkWindowState("WND_ERROR_POPUP", WS_CLOSED));
    script.unlockMainGui();
    pass(2);
    EXPECT_TRUE(GuiManager::getInstance().isWindowOpen("WND_ERROR_POPUP"));
}

// --- Curtains and transitions

TEST_F(HudTest, theWayToTheMemoriesAndBackEndsInTheRoomThatWasLeft) {
    ASSERT_TRUE(start());
    GuiManager::getInstance().openMemoriesMap();
    pass(2);
    EXPECT_FALSE(sight::session());
    GuiManager::getInstance().closeMemoriesMap();
    pass(0.2);
    GuiManager::getInstance().addOpenWndAction("WND_TEST_FADE"); // holds the map's closing up until the map is thrown away
    ASSERT_TRUE(game().passUntil([] { return sight::session() && sight::locks().empty() && !hud().getSessionSceneCurtain(); })) << sight::describe();
    EXPECT_EQ(sight::sceneID(), "TEST_START");
    EXPECT_THAT(hud().getPauseReasons(), IsEmpty());
}

TEST_F(HudTest, aCurtainThatAnotherReplacesGoesByItselfEvenIfItWasHeld) {
    ASSERT_TRUE(start());
    hud().runSceneCurtain({"HELD", 0.1f, 0, 0.1f});
    hud().getElement<SceneCurtain>(MGE_SCENE_CURTAIN)->setFadeOutDelayed();
    const engine::WeakPtr<engine::Node> held = hud().getSessionSceneCurtain();
    pass(1);
    hud().runSceneCurtain({"NEXT", 0.1f, 1, 0.1f});
    pass(0.5);
    EXPECT_FALSE(held);
    EXPECT_EQ(hud().getRuningCurtainID(), "NEXT");
    EXPECT_THAT(hud().getGuiElementLockNames(MGE_BAR_INVENTORY), ElementsAre("TRANSITION_EFFECT"));
    pass(1);
    EXPECT_THAT(hud().getGuiElementLockNames(MGE_BAR_INVENTORY), IsEmpty());
}

TEST_F(HudTest, aTransitionThatAnotherReplacesTakesOnlyItselfAway) {
    ASSERT_TRUE(start());
    hud().runTransitionEffect("TT_CH9_01", "TRANSITION_EFFECT");
    const engine::WeakPtr<engine::Node> first = hud().getGuiElement(MGE_TRANSITION_EFFECT);
    ASSERT_TRUE(first);
    pass(2);
    hud().runTransitionEffect("TT_CH9_01", "TRANSITION_EFFECT");
    const engine::WeakPtr<engine::Node> second = hud().getGuiElement(MGE_TRANSITION_EFFECT);
    ASSERT_TRUE(game().passUntil([&] { return !first; }));
    EXPECT_TRUE(second);
    EXPECT_EQ(hud().getCurrentlyRunningTransitionID(), "TT_CH9_01");
    ASSERT_TRUE(game().passUntil([&] { return !second; }));
    EXPECT_THAT(hud().getGuiElementLockNames(MGE_BAR_INVENTORY), IsEmpty());
}

} // namespace
