#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/SpecialOfferButton.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Text.h"

using engine::Node;

namespace {

constexpr const char* appearanceTimer = "scene_appearance";
const std::string closingLock = "SCENE_CLOSING";

float sceneAppearanceTime() { return DataManager::getInstance().getGameMainInfo().sceneAppearanceTime; }

} // namespace

// --- The session

void MainSessionGui::attachSessionLogic(SessionLogic* logic) {
    removeBlackBar();
    packAnnounced_ = false;
    cameToLearn_ = isLearningToExplore();
    sessionLogic_ = logic;
    if (Node* curtain = getSessionSceneCurtain()) curtain->resume();
}

void MainSessionGui::detachSessionLogic() {
    removeBlackBar();
    sessionLogic_ = nullptr;
    if (openCloseups_.empty()) return;
    openCloseups_.clear();
    notifyListeners(&MainSessionGuiListener::onCUClosed, std::vector<std::string>());
}

GameSession* MainSessionGui::session() const { return sessionLogic_ ? sessionLogic_->getSession() : nullptr; }
HOMemories* MainSessionGui::memoriesGame() const { return dynamic_cast<HOMemories*>(sessionLogic_); }
bool MainSessionGui::isInLocation() const { return sessionLogic_ && sessionLogic_->getSceneType() == ST_LOCATION; }
bool MainSessionGui::isDialogActive() const { return dialogs_ && dialogs_->isDialogActive(); }
bool MainSessionGui::checkNotFinishedStoryActions() { return sessionLogic_ && sessionLogic_->checkNotFinishedStoryActions(); }

void MainSessionGui::processNotFinishedStoryActions() {
    if (sessionLogic_) sessionLogic_->processNotFinishedStoryActions();
}

// --- Appearing and closing

float MainSessionGui::animateSceneAppearance(eSceneType type) {
    const std::string part = PlayerProfile::getInstance().getCurrentGamePart(), lastPart = std::exchange(gamePartAtLastAppearance_, part);
    if (!lastPart.empty() && (lastPart == "MEMORIES" || part == "MEMORIES")) {
        const bool isReduced = switcher_.getCurrentViewState() == MGVS_CUSTOM;
        switcher_.switchViewStateTo(MGVS_HIDDEN);
        if (lastPart != part) changeElementsPos();
        if (isReduced) switcher_.switchViewStateTo(MGVS_CUSTOM);
    }
    freeInventoryBarAfterCS(); // a memory may interrupt the exploration
    scheduleOnce(appearanceTimer, sceneAppearanceTime(), [this](float) { onAnimateSceneAppearanceEnded(); });
    switchToStateOfScene(type);
    return sceneAppearanceTime();
}

eMainGuiViewState MainSessionGui::stateOfScene(eSceneType type, eMainGuiViewState otherwise) {
    switch (type) {
    case ST_LOCATION: return MGVS_LOCATION;
    case ST_HIDDEN: return MGVS_HIDDEN_OBJECTS;
    case ST_MINIGAME: return MGVS_MINIGAME;
    default: return otherwise;
    }
}

void MainSessionGui::switchToStateOfScene(eSceneType type) {
    if (MemoriesManager::getInstance().isCurrentlyInMemoriesHO()) {
        if (type == ST_HIDDEN) switcher_.switchViewStateTo(MGVS_MEMORIES_HO);
        return;
    }
    if (switcher_.getCurrentViewState() == MGVS_DIALOG) return;
    const InventoryBar* bar = inventoryBar();
    const bool isCovered = type == ST_LOCATION && ((bar && bar->isExistPickUpReceivedItem()) || isPhoneGuiOpened());
    if (isDialogActive() && !isCovered) return switcher_.switchViewStateTo(MGVS_DIALOG);

    const eMainGuiViewState state = stateOfScene(type, MGVS_EMPTY);
    // A room may have reduced the HUD as it opened, and says itself when to show it in full.
    const bool isReduced = switcher_.getCurrentViewState() == MGVS_CUSTOM;
    isCovered || isReduced ? switcher_.setStateBeneath(state) : switcher_.switchViewStateTo(state);
}

void MainSessionGui::onAnimateSceneAppearanceEnded() {
    locker_.unlockFor(closingLock);
    if (!pauseReasons_.empty()) showPickUpReceivedItemAnim(); // the menu has come back with the scene, and goes first
    else if (InventoryBar* bar = inventoryBar(); bar && bar->isExistPickUpReceivedItem()) bar->showPickUpReceivedItemAnim();
    sceneAppeared_ = true;
    waitForSceneStateChange();
    updateEnergyTimer();
    checkAvailableStartingWindows();
    notifyListeners(&MainSessionGuiListener::onAnimateSceneAppearanceEnded);
    if (tutorialProxy_) tutorialProxy_->onAnimateSceneAppearanceEnded();
    updateNotificationMarks();
    createSubstrate();
}

void MainSessionGui::createSubstrate() {
    if (substrate_) return;
    const auto substrate = Node::create();
    substrate->setContentSize(getContentSize());
    placeInMiddle(*substrate, 301);
    substrate_ = substrate;

    const auto modifier = SessionVisualModifier::create(substrate.get());
    if (!modifier) return;
    modifier->setContentSize(getContentSize());
    modifier->setAnchorPoint({0.5f, 0.5f});
    modifier->setPosition(getContentSize().toVec() / 2);
    substrate->addChild(modifier);
    visualModifier_ = modifier;
}

float MainSessionGui::animateSceneClosing(eSceneType) {
    // A scene that is left as soon as it is entered never finishes appearing.
    unschedule(appearanceTimer);
    sceneAppeared_ = false;
    setReceivedItemWndLocked(false);
    pendingPhoneRequest_.reset(); // it was this room's, which asks again
    if (!memoriesGame()) switcher_.switchViewStateTo(MGVS_HIDDEN);
    // The menu may still have to close, and would give the next scene the little that this one has left of its HUD.
    if (switcher_.getSavedViewState("WND_PAUSE") == MGVS_CUSTOM) switcher_.saveViewState("WND_PAUSE", MGVS_LOCATION);
    viewsOfWindows_.clear(); // the next scene brings its own
    notifyListeners(&MainSessionGuiListener::onSceneStartClosing);
    if (phone_) phone_->onSceneStartClosing();
    stopBlackBar();
    if (!locker_.isLockedFor(closingLock)) locker_.lockFor(closingLock);
    return sceneAppearanceTime();
}

// --- What the story has unlocked

bool MainSessionGui::isElementAllowed(eMainGuiElementID id) const {
    const StoryLine& story = StoryLine::getInstance();
    const bool exploring = CollectiblesManager::getInstance().isExplorationModeOn();
    const bool inMemories = PlayerProfile::getInstance().getCurrentGamePart() == "MEMORIES";
    switch (id) {
    case MGE_BAR_INVENTORY: return story.isPointReached("INVENTORY_BAR_UNLOCK") && !exploring;
    case MGE_QUESTS: return story.isPointReached("QUESTS_BTN_UNLOCK");
    case MGE_BTN_HINT: return story.isPointReached("HINT_BTN_UNLOCK");
    case MGE_BTN_PHONE: case MGE_BTN_ENERGY: case MGE_SPARE: return !inMemories;
    case MGE_BTN_SOFFER: {
        auto* offer = getElement<SpecialOfferButton>(id);
        return !offer || (offer->canBeShown() && !inMemories);
    }
    case MGE_BTN_DIALOG_HISTORY: return !exploring || inMemories;
    case MGE_BTN_TIME_BOOST: case MGE_BTN_TICKET: case MGE_BTN_SHARDS: return MemoriesManager::getInstance().isAnyMemoryActive();
    default: return true;
    }
}

void MainSessionGui::showElement(eMainGuiElementID id) {
    if (Node* element = getGuiElement(id); element && !element->isVisible()) element->setVisible(isElementAllowed(id));
}

void MainSessionGui::hideElement(eMainGuiElementID id) {
    Node* element = getGuiElement(id);
    if (!element) return;
    element->setVisible(false);
    element->setOpacity(0);
}

void MainSessionGui::setInventoryVisible(bool visible) {
    Node* bar = getGuiElement(MGE_BAR_INVENTORY);
    if (!bar || (!visible && !bar->isVisible())) return;
    BGameManager::getInstance()->getBGDManager()->stopActionTrack(bar, visible ? "hide" : "show");
    if (visible) showElement(MGE_BAR_INVENTORY);
    playNodeActionTrack(bar, visible ? "show" : "hide");
}

void MainSessionGui::onStoryPointReached(const std::string& point) {
    if (point == "INVENTORY_BAR_UNLOCK") return setInventoryVisible(true);
    if (point == "HINT_BTN_UNLOCK") {
        showElement(MGE_BTN_HINT);
        return playElementTrack(MGE_BTN_HINT, "show_up");
    }
    if (point == "QUESTS_BTN_UNLOCK") {
        showElement(MGE_QUESTS);
        if (auto* quests = getElement<QuestsVisualisationOrderController>(MGE_QUESTS)) quests->setQuestsPanelEnable(true);
        return;
    }

    MemoriesManager& memories = MemoriesManager::getInstance();
    if (!memories.isCurrentlyInMemories()) return;
    const std::string memory = memories.getCurrentMemID(), act = memories.getCurrentActID();
    const std::vector<std::string> words = engine::split(memory, '_');
    if (words.size() >= 2 && point == words[1] + "_" + act + "_END") memories.saveCompletedMemoryAct(memory, act);
}
