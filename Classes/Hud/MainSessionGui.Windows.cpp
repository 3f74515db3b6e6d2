#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/Windows/QuestionDialogWindow.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/SeasonOfferWnd.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <climits>

namespace {

using Listener = MainSessionGuiListener;

constexpr int overStoreZ = 450;

} // namespace

// --- The pause

void MainSessionGui::pauseSession(const std::string& reason) {
    if (!pauseReasons_.insert(reason).second || pauseReasons_.size() > 1) return;
    engine::Stage::get().events().cancelTouches(); // what stands still doesn't hear that the finger was lifted
    if (GameSession* paused = session()) paused->pauseSession();
    locker_.updateMainGuiLockedState();
    pauseAutoPlay();
    notifyListeners(&Listener::onPauseTurnOn);
    pauseBBT();
}

void MainSessionGui::resumeSession(const std::string& reason) {
    if (pauseReasons_.erase(reason) == 0 || !pauseReasons_.empty()) return;
    if (GameSession* paused = session()) paused->resumeSession();
    locker_.updateMainGuiLockedState();
    autoPlayEnabled_ = true;
    endPauseOfBBT();
    notifyListeners(&Listener::onPauseTurnOff);
    resumeAutoPlay();
}

void MainSessionGui::resumeAutoPlay() {
    if (!pauseReasons_.empty()) return;
    autoPlayEnabled_ = true;
    notifyListeners(&Listener::resumeAutoPlay);
}

// --- What each window means for the HUD

struct MainSessionGui::WindowReactions {
    using Reaction = void (*)(MainSessionGui& hud, const std::string& id);

    // Held from the start of its opening until it has closed: the session's pause, and locks named after the window.
    bool pauses = false;
    MainGuiElements locks = {};
    // Listeners hear of its start and its end.
    bool isPopup = false;
    // For the pause and the listeners, where several windows count as one.
    std::string sharedName = {};

    Reaction startOpen = nullptr, startClose = nullptr, closed = nullptr;
};

const MainSessionGui::WindowReactions& MainSessionGui::reactionsTo(const std::string& windowID) {
    using Hud = MainSessionGui&;
    using ID = const std::string&;
    static const MainGuiElements bar = {MGE_BAR_INVENTORY}, barAndEnergy = {MGE_BAR_INVENTORY, MGE_BTN_ENERGY};

    constexpr auto showAsPopup = [](Hud hud, ID id) {
        if (hud.isInLocation()) hud.takeViewAsPopup(id);
    };
    constexpr auto giveViewBack = [](Hud hud, ID id) { hud.giveViewBack(id); };
    constexpr auto showNext = [](Hud hud, ID) { hud.requestNextStartingWindowHandling(); };
    static constexpr auto showNextUnlessShopping = [](Hud hud, ID) {
        if (!SeasonOffersManager::getInstance().wasPopupButtonPressed()) hud.requestNextStartingWindowHandling();
    };

    static const WindowReactions missingResource{.pauses = true, .locks = bar, .startOpen = [](Hud hud, ID) {
        if (HOMemories* game = hud.memoriesGame()) game->pauseHOSession();
    }};
    static const WindowReactions notifications{.pauses = true, .locks = bar, .isPopup = true, .sharedName = "WND_NOTIFICATIONS_ON",
                                               .startOpen = showAsPopup, .startClose = giveViewBack, .closed = showNextUnlessShopping};

    static const std::map<std::string, WindowReactions> byID = {
        {"WND_PAUSE", {
            .startOpen = [](Hud hud, ID) { hud.onPauseWindowStartOpen(); },
            .startClose = [](Hud hud, ID) { hud.onPauseWindowStartClose(); },
            .closed = [](Hud hud, ID id) {
                hud.resumeSession(id);
                AdsManager::getInstance().releaseHandledCurrentInGameLink();
                hud.scheduleStartingWindows();
            }}},
        {"WND_STORE", {
            .startOpen = [](Hud hud, ID) {
                hud.setMailButtonEnabled(false);
                hud.switcher_.switchViewStateTo(hud.isWindowOpen("WND_MEMORIES_MAP") ? MGVS_STORE_OVER_MEMORIES_MAP : MGVS_STORE);
            },
            .startClose = [](Hud hud, ID) {
                const eMainGuiViewState previous = hud.switcher_.getPreviousViewState();
                if (hud.isWindowOpen("WND_MEMORIES_MAP")) hud.switcher_.switchViewStateTo(MGVS_MEMORIES_MAP);
                else if (previous == MGVS_PAUSE || previous == MGVS_PAUSE_FOR_STORE) hud.switcher_.switchViewStateTo(MGVS_PAUSE);
                else hud.setMailButtonEnabled(true);
            },
            .closed = [](Hud hud, ID) {
                if (hud.isWindowOpen("WND_MEMORIES_MAP")) return;
                hud.updateHintsBtnAfterShopExit();
                if (hud.memoriesGame()) hud.switcher_.switchViewStateTo(MGVS_MEMORIES_HO);
            }}},
        {"WND_MG_INFO", {
            .startOpen = [](Hud hud, ID) { hud.lowerBackButton(); },
            .startClose = [](Hud hud, ID) { hud.raiseBackButton(); }}},
        {"WND_QUESTION_DIALOG", {.locks = barAndEnergy,
            .startOpen = [](Hud hud, ID) {
                hud.lowerBackButton();
                hud.holdTextForQuestion();
            },
            .startClose = [](Hud hud, ID) { hud.holdTextForQuestion(); },
            .closed = [](Hud hud, ID id) {
                hud.raiseBackButton();
                const auto* question = dynamic_cast<QuestionDialogWindow*>(GuiManager::getInstance().findWindow(id));
                if (question && question->getView() == QDV_RATE_US) hud.requestNextStartingWindowHandling();
            }}},
        {"WND_MEM_INFO", {
            .startOpen = [](Hud hud, ID) { hud.setElementZOrder(MGE_BTN_BACK, INT_MAX); },
            .startClose = [](Hud hud, ID) { hud.takeZOrderOf(MGE_BTN_BACK, MGE_BTN_ENERGY); }}},
        {"WND_AUTO_PLAY", {.pauses = true, .locks = bar, .isPopup = true}},
        {"WND_SPECIAL_OFFER", {.pauses = true, .locks = bar, .isPopup = true,
            .startOpen = [](Hud hud, ID id) {
                if (hud.tutorialProxy_) hud.tutorialProxy_->onSpecialOfferWindowStartOpening();
                if (hud.getCurrentMainGuiViewState() == MGVS_LOCATION) return hud.takeViewAsPopup(id);
                // There the way back would lie over it.
                static const std::set playing = {MGVS_HIDDEN_OBJECTS, MGVS_MINIGAME};
                if (playing.contains(hud.getCurrentMainGuiViewState())) return hud.takeView(id, MGVS_NO_ENERGY);
                // As with the window for energy, in whose place it comes.
                if (!hud.isGuiElementInCurrentState(MGE_BTN_ENERGY)) return hud.takeView(id, MGVS_POPUP_OVER_DIALOG);
                if (hud.getCurrentMainGuiViewState() != MGVS_MEMORIES_MAP) return;
                hud.takeView(id, MGVS_POPUP_OVER_MEMORIES_MAP);
                hud.setElementZOrder(MGE_BTN_ENERGY, 452);
                if (BaseWindow* window = GuiManager::getInstance().findWindow(id)) window->setLocalZ(451);
            },
            .startClose = [](Hud hud, ID id) {
                const bool isOverMap = hud.getCurrentMainGuiViewState() == MGVS_POPUP_OVER_MEMORIES_MAP;
                hud.giveViewBack(id);
                if (isOverMap) hud.setElementZOrder(MGE_BTN_ENERGY, 448);
            },
            .closed = [](Hud hud, ID) {
                if (hud.tutorialProxy_) hud.tutorialProxy_->onSpecialOfferWindowClosed();
                hud.requestNextStartingWindowHandling();
            }}},
        {"WND_NO_HINT", missingResource},
        {"WND_NO_TIME_BOOSTER", missingResource},
        {"WND_NO_ENERGY", {.pauses = true, .locks = bar,
            .startOpen = [](Hud hud, ID id) {
                static const std::set playing = {MGVS_LOCATION, MGVS_HIDDEN_OBJECTS, MGVS_MEMORIES_HO, MGVS_MINIGAME, MGVS_DIALOG, MGVS_MEMORIES_MAP};
                if (playing.contains(hud.getCurrentMainGuiViewState())) return hud.takeView(id, MGVS_NO_ENERGY);
                // A find or the phone has the screen to itself, but now the energy counts.
                if (!hud.isGuiElementInCurrentState(MGE_BTN_ENERGY)) hud.takeView(id, MGVS_POPUP_OVER_DIALOG);
            },
            .startClose = giveViewBack, .closed = showNext}},
        {"WND_QUIT_GAME", {.locks = bar,
            .startOpen = [](Hud hud, ID) {
                if (hud.tutorialProxy_) hud.tutorialProxy_->onQuitGameWindowStartOpening();
                hud.notifyListeners(&Listener::onQuitGameWindowStartOpening);
                hud.holdTextForQuestion();
            },
            .startClose = [](Hud hud, ID) {
                hud.notifyListeners(&Listener::onQuitGameWindowStartClosing);
                hud.holdTextForQuestion();
            },
            .closed = [](Hud hud, ID) {
                if (hud.tutorialProxy_) hud.tutorialProxy_->onQuitGameWindowClosed();
            }}},
        {"WND_REWARD_ENERGY", {.pauses = true, .locks = bar,
            .startClose = [](Hud hud, ID id) {
                hud.resumeSession(id);
                hud.delGuiElementUniqueLock(MGE_BAR_INVENTORY, id);
            },
            .closed = showNext}},
        {"WND_PACK_COLLECTED", {.locks = barAndEnergy,
            .startOpen = [](Hud hud, ID id) {
                hud.takeView(id, MGVS_HIDDEN);
                hud.packAnnounced_ = CollectiblesManager::getInstance().getNotFinalizedCollectedPack();
                hud.notifyListeners(&Listener::onPackCollectedWindowStartOpening);
            },
            .startClose = giveViewBack,
            .closed = [](Hud hud, ID) {
                hud.notifyListeners(&Listener::onPackCollectedWindowClosed);
                hud.requestNextStartingWindowHandling();
            }}},
        {"WND_EXPLORATION_WELCOME", {.locks = barAndEnergy,
            .startOpen = [](Hud hud, ID id) {
                hud.takeView(id, MGVS_HIDDEN);
                hud.notifyListeners(&Listener::onExplorationWelcomeWindowStartOpening);
            },
            .startClose = giveViewBack, .closed = showNext}},
        {"WND_ENERGY_BANK_INTRO", {.pauses = true,
            .startOpen = [](Hud hud, ID id) { hud.takeView(id, MGVS_ENERGY_BANK); },
            .startClose = giveViewBack, .closed = showNext}},
        {"WND_ENERGY_BANK_CLAIM", {.pauses = true,
            .startOpen = [](Hud hud, ID) { hud.lockGuiElements(); },
            .closed = [](Hud hud, ID) {
                hud.unlockGuiElements();
                hud.requestNextStartingWindowHandling();
            }}},
        {"WND_ENERGY_BANK_RESET", {.locks = bar, .closed = showNext}},
        {"WND_NOTIFICATIONS_ON_BIG", notifications},
        {"WND_NOTIFICATIONS_ON_SMALL", notifications},
        {"WND_SABLEWRIGHT_ID_WELCOME", {.pauses = true, .locks = bar, .isPopup = true, .startOpen = showAsPopup, .startClose = giveViewBack,
            .closed = [](Hud hud, ID) {
                GuiManager& windows = GuiManager::getInstance();
                if (windows.needShowNextStartingWindowAfterSWIDWelcome()) hud.requestNextStartingWindowHandling();
                else windows.setShowNextStartingWindowAfterSWIDWelcome(true);
                hud.updateNotificationMarks();
            }}},
        {"WND_ERROR_POPUP", {
            .closed = [](Hud hud, ID) {
                AdsManager::getInstance().releaseHandledCurrentInGameLink();
                hud.requestNextStartingWindowHandling();
            }}},
        {"WND_END_GAME_INVITATION", {.closed = showNext}},
        {"WND_MEMORIES_MENU", {
            .startOpen = [](Hud hud, ID id) {
                hud.takeView(id, MGVS_MEMORIES_MENU);
                hud.pauseSession(id);
            },
            .startClose = [](Hud hud, ID id) {
                hud.giveViewBack(id);
                hud.resumeSession(id);
            }}},
        {"WND_MEMORIES_MAP", {
            .startOpen = [](Hud hud, ID id) {
                if (hud.getCurrentMainGuiViewState() == MGVS_LOCATION) hud.switcher_.updateElementsVisibilityForState(MGVS_HIDDEN);
                hud.pauseSession(id);
            },
            .startClose = [](Hud hud, ID id) {
                hud.updateHintsBtnAfterShopExit();
                // The hidden-object game has taken over, and runs by itself; a reason left behind would keep every later pause from starting.
                if (hud.getCurrentMainGuiViewState() == MGVS_MEMORIES_HO) {
                    hud.pauseReasons_.erase(id);
                    return hud.locker_.updateMainGuiLockedState();
                }
                hud.switcher_.switchViewStateTo(hud.switcher_.getSavedViewState("WND_PAUSE"));
                hud.resumeSession(id);
            }}},
    };

    static const WindowReactions seasonOffer{.pauses = true, .locks = bar, .isPopup = true, .sharedName = "WND_SEASON_OFFERS",
        .startOpen = [](Hud hud, ID id) {
            if (auto* window = GuiManager::getInstance().getWindowAs<SeasonOfferWnd>(id)) window->addSeasonListener(&hud);
            if (hud.isInLocation() && hud.getCurrentMainGuiViewState() != MGVS_HIDDEN) hud.takeViewAsPopup(id);
        },
        .startClose = giveViewBack,
        .closed = [](Hud hud, ID id) {
            if (auto* window = dynamic_cast<SeasonOfferWnd*>(GuiManager::getInstance().findWindow(id))) window->delSeasonListener(&hud);
            showNextUnlessShopping(hud, id);
            SeasonOffersManager::getInstance().setPopupButtonPressed(false);
        }};
    static const WindowReactions memoryStory{.pauses = true, .locks = bar, .isPopup = true,
        .startOpen = [](Hud hud, ID id) {
            if (id == "MEM_Q_POPUP") hud.skipBBT();
            if (hud.isInLocation()) hud.takeViewAsPopup(id);
        },
        .startClose = giveViewBack,
        // Or the next one would wait for the next scene, and cover a search. After the story, the welcome to explore has the next room.
        .closed = [](Hud hud, ID) {
            if (!CollectiblesManager::getInstance().isExplorationModeOn()) hud.scheduleStartingWindows();
        }};
    static const WindowReactions none;

    if (const auto found = byID.find(windowID); found != byID.end()) return found->second;
    if (SeasonOffersManager::getInstance().checkIfSeasonWindow(windowID)) return seasonOffer;
    return MemoriesManager::isMemoryStoryPopupName(windowID) ? memoryStory : none;
}

void MainSessionGui::onWindowStartOpen(const std::string& windowID) {
    updateUIZOrder(windowID);
    const WindowReactions& window = reactionsTo(windowID);
    const std::string& name = window.sharedName.empty() ? windowID : window.sharedName;
    if (window.pauses) pauseSession(name);
    if (window.isPopup) notifyListeners(&Listener::onPopupWindowStartOpening, name);
    for (const eMainGuiElementID element : window.locks) addGuiElementUniqueLock(element, windowID);
    if (window.startOpen) window.startOpen(*this, windowID);
}

void MainSessionGui::onWindowOpened(const std::string& windowID) {
    if (windowID != "WND_PAUSE") return;
    if (visualModifier_) visualModifier_->stopDynamicBlurEffect();
    if (InventoryBar* bar = inventoryBar()) bar->changeItemPopupOpacity(0);
    hideDelayedCurtain("RETURN_TO_STORY");
}

void MainSessionGui::onWindowStartClose(const std::string& windowID) {
    if (const auto react = reactionsTo(windowID).startClose) react(*this, windowID);
}

void MainSessionGui::onWindowClosed(const std::string& windowID) {
    // First: the next starting window, which the reaction may ask for, isn't done with yet.
    releaseHandledStartingWindows();

    // A request that has waited for this end may have begun to open the window again, and that needs all that is held.
    if (!GuiManager::getInstance().checkWindowState(windowID, WS_CLOSED)) return;
    const WindowReactions& window = reactionsTo(windowID);
    const std::string& name = window.sharedName.empty() ? windowID : window.sharedName;
    if (window.pauses) resumeSession(name);
    if (window.isPopup) notifyListeners(&Listener::onPopupWindowClosed, name);
    for (const eMainGuiElementID element : window.locks) delGuiElementUniqueLock(element, windowID);
    if (window.closed) window.closed(*this, windowID);

    if (!areThereStartingWindowsForHandle() && !isStartingWindowsHandlingStarted()) TutorialsSystem::getInstance().runDelayedTutorial();
}

// --- The pause window

void MainSessionGui::onPauseWindowStartOpen() {
    GuiManager& windows = GuiManager::getInstance();
    // The session blurs itself. Of the HUD only a received item stays under the menu; the buttons would leave smears as they go.
    const bool itemOnShow = inventoryBar() && inventoryBar()->getReceivedItemButton();
    if (itemOnShow && visualModifier_ && !getSessionSceneCurtain() && !MemoriesManager::getInstance().isMemTransitionRunning())
        visualModifier_->runDynamicBlurEffect();
    setMailButtonEnabled(false);
    pauseSession("WND_PAUSE");

    // It won't be there to return to.
    if (getCurrentMainGuiViewState() == MGVS_POPUP) switcher_.switchViewStateToPrevious();
    if (!windows.getIsNeedToSavePauseMenuState()) windows.setIsNeedToSavePauseMenuState(true);
    else if (!isWindowOpen("WND_MEMORIES_MAP") && getCurrentMainGuiViewState() != MGVS_MEMORIES_MAP) savePreviousViewState("WND_PAUSE");

    const auto* window = dynamic_cast<PauseWindow*>(windows.findWindow("WND_PAUSE"));
    const bool withHints = window && window->isPauseForStore() && StoryLine::getInstance().isPointReached("HINT_BTN_UNLOCK");
    if (withHints) setElementZOrder(MGE_BTN_HINT, overStoreZ);
    switcher_.switchViewStateTo(withHints ? MGVS_PAUSE_FOR_STORE : MGVS_PAUSE);
}

void MainSessionGui::onPauseWindowStartClose() {
    if (isWindowOpen("WND_MEMORIES_MAP")) return;
    if (visualModifier_) visualModifier_->hideBlurEffect(0.3f);
    if (InventoryBar* bar = inventoryBar()) bar->changeItemPopupOpacity(255);
    setMailButtonEnabled(true);
    switcher_.switchViewStateTo(getSavedPauseWindowState());
}

// --- Steps that windows share

void MainSessionGui::updateUIZOrder(const std::string& windowID) {
    const bool isStore = windowID == "WND_STORE";
    if (!isStore && windowID != "WND_MEMORIES_MAP") return;
    for (const eMainGuiElementID needed : {MGE_BTN_HINT, MGE_BTN_ENERGY, MGE_BTN_TIME_BOOST, MGE_BTN_SOFFER})
        if (!getGuiElement(needed)) return;

    setElementZOrder(MGE_BTN_HINT, overStoreZ);
    setElementZOrder(MGE_BTN_TIME_BOOST, overStoreZ);
    if (!isStore) return setElementZOrder(MGE_BTN_SOFFER, overStoreZ);
    // The store sells hints before the story has brought their button.
    if (StoryLine::getInstance().isPointReached("HINT_BTN_UNLOCK")) return;
    getHintBtnNode()->setVisible(true);
    playElementTrack(MGE_BTN_HINT, "show_up");
}

void MainSessionGui::takeView(const std::string& windowID, eMainGuiViewState state) {
    viewsOfWindows_[windowID] = {state, getStateToReturnTo()};
    switcher_.switchViewStateTo(state);
}

void MainSessionGui::takeViewAsPopup(const std::string& windowID) { takeView(windowID, isDialogActive() ? MGVS_POPUP_OVER_DIALOG : MGVS_POPUP); }

// Unless another has it by now: a scene may have appeared under the window.
void MainSessionGui::giveViewBack(const std::string& windowID) {
    const auto taken = viewsOfWindows_.extract(windowID);
    if (taken && taken.mapped().own == switcher_.getCurrentViewState()) switcher_.switchViewStateTo(taken.mapped().before);
}

void MainSessionGui::takeZOrderOf(eMainGuiElementID element, eMainGuiElementID model) {
    if (const engine::Node* node = getGuiElement(model)) setElementZOrder(element, node->getLocalZ());
}

void MainSessionGui::lowerBackButton() {
    lockGuiElement(MGE_BTN_BACK);
    takeZOrderOf(MGE_BTN_BACK, MGE_BTN_SKIP);
}

void MainSessionGui::raiseBackButton() {
    unlockGuiElement(MGE_BTN_BACK);
    takeZOrderOf(MGE_BTN_BACK, MGE_BTN_ENERGY);
}
