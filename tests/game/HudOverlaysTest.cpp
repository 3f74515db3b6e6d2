#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/MiniGames/Arcade/MGFreddieGame.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Widget.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

namespace {

class TestHall : public LCSessionLogic {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        for (const char* catcher : {"cr_bell", "cr_clock", "cr_cu_chest"}) setCatcherEnabled(catcher, true);
        setCUStateFunc("cu_chest", [this] { setCUAllCatchersEnabled(true); });
    }
};

const SceneLogic<TestHall> hall{"TEST_HALL", {"DEFAULT"}};

class HudOverlays : public GameTest {
protected:
    static MainSessionGui& hud() { return *sight::hud(); }
    static GuiManager& windows() { return GuiManager::getInstance(); }
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }
    static MemoriesManager& memories() { return MemoriesManager::getInstance(); }
    static DialogElementsContainer* dialogs() { return GameDirector::getInstance().getGameScene()->getDialogElementsContainer(); }

    bool enter() {
        options.draw = false;
        options.energy = 9000;
        if (!start("TEST_HALL")) return false;
        reach({"INVENTORY_BAR_UNLOCK", "QUESTS_BTN_UNLOCK", "HINT_BTN_UNLOCK", "PHONE_BTN_UNLOCK", "TEST_OLD", "TEST_RECALLED@END"});
        // Their windows can't be closed.
        for (const char* lesson : {"NO_ENERGY", "MEMORIES_BEFORE_HO", "MEMORIES_HO_OPEN", "MEMORIES_AFTER_HO"}) tutorials().terminateTutorial(lesson);
        inventory().addShards(100, eShardsOperationType::RECEIVED_FROM_PACK);
        // Both have to be presented before the player can come back to them.
        SOffersManager::getInstance().runOfferManually("STARTER_PACK");
        SOffersManager::getInstance().notifyOfferShown();
        windows().openSpecialOfferWnd();
        hud().showMemoriesStoryPopup();
        pass(3);
        closeAll();
        remember(); // which buys it
        closeAll();
        return true;
    }

    // False where the player can't.
    bool press(const char* name, double heldFor = 0) {
        engine::Node* node = sight::find(name);
        if (!node || !sight::takesTouches(*node) || !player().tapNode(*node, heldFor)) return false;
        game().passUntil([] { return sight::locks().empty(); }, 5);
        pass(1); // the phone slides from list to conversation
        return true;
    }

    // A message that can't be paid for leads from the phone to the store.
    bool runOutOfEnergyInThePhone() {
        if (!press("btn_messages")) return false;
        press("chats_list/TEST_MUM"); // unless they are being written to already
        if (!press("text_field")) return false;
        return withoutEnergy([&] { return press("variant_tmp_btn", 0.6); }) && press("btn_add_energy");
    }

    static bool withoutEnergy(const std::function<bool()>& deed) {
        inventory().useEnergy(inventory().getEnergy(), eEnergyOperationType::SET_BY_DEBUG);
        const bool isDone = deed();
        inventory().addEnergy(9000, eEnergyOperationType::SET_BY_DEBUG);
        return isDone;
    }

    // --- What scripts may do at any moment, though not while the scene is paused

    static bool isPlaying() { return sight::session() && hud().getPauseReasons().empty() && sight::locks().empty(); }

    bool receive(const char* item) {
        if (!isPlaying()) return false;
        inventory().addReceivedItemID(item);
        hud().showPickUpReceivedItemAnim();
        pass(1.5);
        return true;
    }

    bool refuseADeed() {
        if (!isPlaying() || withoutEnergy([] { return inventory().payForLocationInteraction(); })) return false;
        pass(1);
        return true;
    }

    bool teach(const char* lesson) {
        if (!isPlaying() || hud().getCurrentMainGuiViewState() != MGVS_LOCATION) return false;
        tutorials().resetTutorial(lesson);
        tutorials().runTutorial(lesson);
        pass(1);
        return true;
    }

    // --- The way to the memories takes a while

    bool arrivesAt(const std::function<bool()>& place) {
        if (!game().passUntil([&] { return place() && sight::locks().empty(); }, 15)) return false;
        pass(1.5);
        return true;
    }

    bool openMemories() {
        return (windows().isWindowOpen("WND_PAUSE") || press("btn_menu")) && press("btn_memories_menu") && arrivesAt([] { return true; });
    }

    bool openMap() {
        return openMemories() && press("background/btn_play") && arrivesAt([] { return windows().isWindowOpen("WND_MEMORIES_MAP"); });
    }

    bool remember() {
        if (!openMemories()) return false;
        if (!sight::find("MEM_Q/act_1")) press("MEM_Q");
        if (press("MEM_Q/act_1/btn_buy")) pass(4);
        return press("MEM_Q/act_1") && arrivesAt([] { return sight::sceneID() == "TEST_GLADE"; });
    }

    // --- What comes by itself

    bool announce(eStartingWindowType type, const BValue::Map& params = {}) {
        if (!sight::locks().empty()) return false;
        windows().pushStartingWindowToQueue(std::make_shared<sStartingWindowShowData>(sStartingWindowShowData{&hud(), type, params}));
        hud().requestStartingWindowHandling();
        const bool isOpening = windows().isWindowActionRunning();
        pass(1.5);
        return isOpening;
    }

    bool loseConnection() {
        GameScene& scene = *GameDirector::getInstance().getGameScene();
        scene.showError(SSE_NO_CONNECTION, "", 0);
        pass(1);
        scene.hideError();
        pass(0.5);
        return true;
    }

    // The player's reflexes see to all but these.
    void closeAll() {
        const auto isInHistory = [] { return dialogs()->getDialogHistoryViewer()->getViewerState() != DHVS_CLOSED; };
        for (int i = 0; i < 6; ++i) {
            EXPECT_TRUE(did(player().settle()));
            if (memories().isCurrentlyInMemories()) press("btn_menu") && press("btn_exit");
            else if (sight::isInCloseup() || isInHistory()) player().pressBackKey();
            else return;
        }
    }

    // In a room, it asks whether to quit, and takes that back.
    bool doesBackKeyWork() {
        player().pressBackKey();
        const bool asks = game().passUntil([] { return windows().isWindowOpen("WND_QUIT_GAME") && !windows().isWindowActionRunning(); }, 2);
        player().pressBackKey();
        return game().passUntil([] { return !windows().isWindowOpen("WND_QUIT_GAME") && !windows().isWindowActionRunning(); }, 2) && asks;
    }

    // What shows, in brackets where it is locked, and what pauses the scene.
    static std::vector<std::string> atHand() {
        std::vector<std::string> names;
        for (int id = MGE_BAR_INVENTORY; id <= MGE_BTN_PAUSE; ++id) {
            const auto element = static_cast<eMainGuiElementID>(id);
            const engine::Node* node = hud().getGuiElement(element);
            if (!node || !node->isVisible() || node->getOpacity() < 255) continue;
            const auto* widget = dynamic_cast<const engine::Widget*>(node);
            const bool isLocked = !hud().getGuiElementLockNames(element).empty() || (widget && !widget->isTouchEnabled());
            names.push_back(isLocked ? "(" + node->getName() + ")" : node->getName());
        }
        for (const std::string& reason : hud().getPauseReasons()) names.push_back("paused by " + reason);
        for (const std::string& lock : sight::locks()) names.push_back("locked by " + lock);
        return names;
    }
};

// Any two, and of the three that lie on each other every so many, or with ORDERS=K/N the Kth of N shares of them all.
TEST_F(HudOverlays, anyThreeThatLieOnEachOtherLeaveTheScenesHudBehind) {
    ASSERT_TRUE(enter());
    const struct { const char* name; std::function<bool()> open; } overlays[] = {
        {"phone", [&] { return press("btn_phone"); }},
        {"menu", [&] { return press("btn_menu"); }},
        {"store", [&] { return press("btn_energy"); }}, // which also closes it, and the menu with it
        {"store from the phone", [&] { return runOutOfEnergyInThePhone(); }},
        {"offer", [&] { return press("btn_soffer"); }},
        {"close-up", [&] { return press("cr_cu_chest"); }},
        {"text", [&] { return press("cr_clock"); }},
        {"dialog", [&] { return press("cr_bell") || press("cr_parrot"); }},
        {"history", [&] { return press("dialog_box/btn_dialog_history") || press("btn_dialog_history"); }},
        {"gift", [&] { return receive("INV_KEY"); }},
        {"another gift", [&] { return receive("INV_CANDLE"); }},
        {"no energy", [&] { return refuseADeed(); }},
        {"lesson", [&] { return teach("SCENE_HINT_SECONDARY"); }},
        {"notice", [&] { return announce(SWT_ENERGY_REMINDER); }},
        {"invitation", [&] { return announce(SWT_MEMORY_STORY_POPUP, {{"name", "MEM_Q"}}); }},
        {"lost connection", [&] { return loseConnection(); }},
        {"memories' map", [&] { return openMap(); }},
        {"memory", [&] { return remember(); }},
    };
    const auto whole = atHand();
    ASSERT_THAT(whole, testing::IsSupersetOf({"bar_inventory", "quests", "btn_phone", "btn_energy", "btn_hint", "btn_menu", "btn_soffer"}));

    int share = 1, shares = 40, threes = 0;
    if (const char* chosen = std::getenv("ORDERS")) std::sscanf(chosen, "%d/%d", &share, &shares);
    std::set<size_t> seen;
    std::vector<std::vector<size_t>> orders = {{}};
    for (size_t next = 0; next < orders.size(); ++next) {
        for (size_t last = 0; last < std::size(overlays); ++last) {
            if (orders[next].size() == 2 && threes++ % shares != share - 1) continue;
            const bool isAutoPlayOn = (next + last) % 2;
            DataManager::getInstance().setDialogAutoPlayEnable(isAutoPlayOn);
            std::string opened;
            for (const size_t overlay : orders[next]) {
                overlays[overlay].open();
                opened += overlays[overlay].name + std::string(", ");
            }
            const bool isPossible = overlays[last].open();
            closeAll();
            if (isPossible) seen.insert(last);
            if (isPossible && orders[next].size() < 2) {
                orders.push_back(orders[next]);
                orders.back().push_back(last);
            }
            if (atHand() == whole && doesBackKeyWork()) continue;
            ADD_FAILURE() << "after " << opened << overlays[last].name << (isAutoPlayOn ? ", with auto-play" : "") << ": " << testing::PrintToString(atHand());
            ASSERT_TRUE(open("TEST_START") && open("TEST_HALL") && did(player().settle()));
        }
    }
    EXPECT_EQ(seen.size(), std::size(overlays));
}

TEST_F(HudOverlays, noStartingWindowBurstsIntoWhatThePlayerIsDoing) {
    ASSERT_TRUE(enter());
    const struct { const char* name; std::function<bool()> begin; } deeds[] = {
        {"a find is there to be taken", [&] { return receive("INV_KEY"); }},
        {"a talk has begun", [&] { return press("cr_bell") || press("cr_parrot"); }},
        {"he reads what was said", [&] { return press("btn_dialog_history"); }},
        {"he has been asked what he is after", [&] { return windows().addOpenWndAction("WND_PACK_COLLECTED", BValue::Map{{"pack_id", "try_track"}}), true; }},
        {"he has looked into the menu from a close-up", [&] { return press("cr_cu_chest") && press("btn_menu") && press("btn_play"); }},
        {"he has looked into the menu from a talk", [&] { return press("cr_bell") && press("btn_menu") && press("btn_play"); }},
    };
    player().ignoring = {"WND_ERROR_POPUP"};
    for (const auto& deed : deeds) {
        SCOPED_TRACE(deed.name);
        hud().pushStartingWindowToQueue(SWT_LINK_EXPIRED);
        ASSERT_TRUE(deed.begin());
        hud().checkNeedToShowWindowsByInGameLink(true);
        pass(2);
        EXPECT_FALSE(windows().isWindowOpen("WND_ERROR_POPUP"));
        closeAll();
        ASSERT_TRUE(game().passUntil([] { return windows().isWindowOpen("WND_ERROR_POPUP"); }, 5)) << "it comes afterwards";
        ASSERT_TRUE(press("btn_yes"));
    }
}

TEST_F(HudOverlays, noTextLiesOverTheLinesOfATalk) {
    ASSERT_TRUE(start("TEST_HALL"));
    player().ignoring = {"texts"};
    for (const bool isStoryText : {false, true}) {
        hud().showBlackBar("BB_TEST_CLOCK", 9, isStoryText);
        pass(1);
        ASSERT_TRUE(player().tapNode(*sight::find("cr_bell")));
        pass(1);
        EXPECT_TRUE(dialogs()->isDialogActive());
        EXPECT_FALSE(hud().getBlackBar());
        ASSERT_TRUE(did(player().settle()));
    }
}

TEST_F(HudOverlays, whoCannotPayForAFindSeesHisEnergy) {
    ASSERT_TRUE(enter() && receive("INV_KEY"));
    player().ignoring = {"WND_NO_ENERGY", "gifts"};
    inventory().setEnergy(0, eEnergyOperationType::SET_BY_DEBUG);
    ASSERT_TRUE(player().tapNode(*hud().getElement<InventoryBar>(MGE_BAR_INVENTORY)->getReceivedItemButton()));
    pass(2);
    picture("find-unpaid");
    EXPECT_TRUE(windows().isWindowOpen("WND_NO_ENERGY"));
    EXPECT_THAT(atHand(), testing::Contains("btn_energy"));
    player().pressBackKey();
    pass(2);
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_EMPTY);
}

TEST_F(HudOverlays, aMemoryHasItsWholeHudHoweverLittleOfItTheRoomHasLeft) {
    ASSERT_TRUE(enter());
    hud().switchGuiViewToCustomState({MGE_BTN_MENU});
    pass(1);
    ASSERT_TRUE(remember());
    EXPECT_EQ(hud().getCurrentMainGuiViewState(), MGVS_LOCATION);
}

TEST_F(HudOverlays, theInvitationToAMemoryDoesntComeBackByItself) {
    ASSERT_TRUE(start("TEST_HALL"));
    tutorials().setTutorialsEnabled(false);
    reach({"TEST_RECALLED@END"});
    player().ignoring = {"MEM_Q_POPUP"};
    dynamic_cast<LCSessionLogic&>(*hud().getSessionLogic()).insistOnPopupOf("MEM_Q");
    const auto isInvited = [] { return windows().isWindowOpen("MEM_Q_POPUP"); };
    ASSERT_TRUE(game().passUntil(isInvited, 10));
    pass(1);
    player().pressBackKey();
    pass(1);
    EXPECT_FALSE(game().passUntil(isInvited, 10));
}

TEST_F(HudOverlays, whatIsDueFollowsTheInvitationToAMemoryInTheSameRoom) {
    ASSERT_TRUE(start("TEST_HALL"));
    tutorials().setTutorialsEnabled(false);
    player().ignoring = {"MEM_Q_POPUP", "WND_ERROR_POPUP"};
    windows().showMemStoryPopup("MEM_Q");
    hud().pushStartingWindowToQueue(SWT_LINK_EXPIRED);
    pass(1);
    player().pressBackKey();
    EXPECT_TRUE(game().passUntil([] { return windows().isWindowOpen("WND_ERROR_POPUP"); }, 3));
}

TEST_F(HudOverlays, aGiftThatWaitsForTheEndOfATalkStaysOffTheMemoriesMap) {
    ASSERT_TRUE(enter());
    ASSERT_TRUE(press("cr_bell") || press("cr_parrot"));
    ASSERT_TRUE(receive("INV_KEY"));
    ASSERT_TRUE(openMap());
    EXPECT_FALSE(hud().getElement<InventoryBar>(MGE_BAR_INVENTORY)->getReceivedItemButton());
    closeAll();
    EXPECT_TRUE(inventory().getLastReceivedItemID().empty());
}

TEST_F(HudOverlays, anOfferThatIsTakenInTheStoreDoesntPopUpAfterwards) {
    ASSERT_TRUE(start("TEST_HALL") && press("btn_menu"));
    SOffersManager::getInstance().runOfferManually("STARTER_PACK");
    EXPECT_FALSE(announce(SWT_SPECIAL_OFFER));
    SOffersManager::getInstance().onPackTaken("STARTER_PACK");
    player().ignoring = {"WND_SPECIAL_OFFER"};
    ASSERT_TRUE(play("wait 3"));
    EXPECT_FALSE(windows().isWindowOpen("WND_SPECIAL_OFFER"));
}

TEST_F(HudOverlays, anOfferWaitsForTheEndOfASearch) {
    ASSERT_TRUE(start("HO_KITCHEN", "TPL_1"));
    reach({"CS_SEAPLANE_INTRO@END"});
    player().ignoring = {"WND_SPECIAL_OFFER"};
    const auto popsUp = [&] { return game().passUntil([] { return windows().isWindowOpen("WND_SPECIAL_OFFER"); }, 3); };
    SOffersManager::getInstance().runOfferManually("STARTER_PACK");
    hud().checkAvailableStartingWindows();
    EXPECT_FALSE(popsUp());
    ASSERT_TRUE(open("TEST_HALL"));
    EXPECT_TRUE(popsUp());
}

TEST_F(HudOverlays, aRaceStandsStillWhileTheConnectionIsLost) {
    ASSERT_TRUE(start("MG_FREDDIE_GAME") && play("tap start_btn_cr\nwait"));
    const auto hitsLeft = [] { return dynamic_cast<const MGFreddieGame&>(*walker::openPuzzle()).getHP(); };
    const int before = hitsLeft();
    engine::EventDispatcher& events = engine::Stage::get().events();
    events.touch(engine::TouchPhase::Began, 0, sight::middleOf(*sight::find("controls")));
    ASSERT_FALSE(events.getTouchedNodes().empty());
    GameScene& scene = *GameDirector::getInstance().getGameScene();
    scene.showError(SSE_NO_CONNECTION, "", 0);
    EXPECT_TRUE(events.getTouchedNodes().empty()) << "it wouldn't hear that the finger was lifted";
    pass(20);
    player().pressBackKey();
    pass(2);
    ASSERT_EQ(sight::sceneID(), "MG_FREDDIE_GAME");
    EXPECT_EQ(hitsLeft(), before);
    scene.hideError();
    EXPECT_TRUE(game().passUntil([&] { return hitsLeft() < before; }, 20));
}

TEST_F(HudOverlays, whoDeclinesAnOfferWithTheBackKeyStillHearsWhatIsMissing) {
    ASSERT_TRUE(enter());
    windows().addOpenWndAction("WND_SPECIAL_OFFER", BValue::Map{{"WND_NO_ENERGY", 15}});
    const auto opens = [&](const char* id) { return game().passUntil([&] { return windows().isWindowOpen(id) && !windows().isWindowActionRunning(); }, 5); };
    ASSERT_TRUE(opens("WND_SPECIAL_OFFER"));
    player().pressBackKey();
    EXPECT_TRUE(opens("WND_NO_ENERGY"));
}

TEST_F(HudOverlays, theLessonsOfTheExploringComeAgainAfterAJumpAndDontWaitForTheBulb) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(start());
    const auto isWelcomed = [] { return PlayerProfile::getInstance().getBoolFromTag("PLAYER", "EXPLORATION_WELCOME_SHOWN", false); };
    // The memories' popups would come first, one in each room.
    const auto isWelcomedIn = [&](const char* room) {
        for (const char* memory : {"MEM_Q", "MEM_BIRD", "MEM_RAZORE", "MEM_ZOD", "MEM_DIRUZO"}) memories().addShownMemoryPopupID(memory);
        return open(room, "EXPLORATION") && player().await("the welcome", isWelcomed) && player().settle();
    };
    ASSERT_TRUE(did(isWelcomedIn("FOYER")));
    bool hasJumped = false;
    GameDirector::getInstance().getServerCommunicator()->applyStoryJump(*DataManager::getInstance().getStoryJumpInfo("EXPLORATION_1"), [&](bool) { hasJumped = true; });
    ASSERT_TRUE(game().passUntil([&] { return hasJumped; }));
    ASSERT_FALSE(isWelcomed());
    EXPECT_TRUE(did(isWelcomedIn("PARLOR")));

    player().ignoring = {"tutorials"};
    inventory().useHint();
    tutorials().resetTutorial("COLLECTIBLES_X2");
    tutorials().runTutorial("COLLECTIBLES_X2");
    ASSERT_TRUE(game().passUntil([] { return tutorials().getRunningTutorial() && tutorials().getRunningTutorial()->getCurrentStep() == 2; }, 10));
    EXPECT_TRUE(game().passUntil([&] { return hud().getElement<HintButton>(MGE_BTN_HINT)->isEnableInteract(); }, 5));
}

} // namespace
