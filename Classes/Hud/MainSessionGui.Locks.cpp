#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"

// --- Locks

void MainSessionGui::lockGuiLayer() {
    createTouchLockOverlay();
    guiLayerLocked_ = true;
    // It lies over the text too, and whoever can do nothing else has read that.
    if (auto* overlay = dynamic_cast<engine::Widget*>(getChildByName("touch_lock")))
        overlay->setTouchCallback([this](engine::Widget&, engine::TouchPhase phase) {
            if (BlackBarNode* text = phase == engine::TouchPhase::Ended ? getBlackBar() : nullptr) text->onTapped();
        });
}

void MainSessionGui::unlockGuiLayer() {
    clearTouchLockOverlay();
    guiLayerLocked_ = false;
}

void MainSessionGui::setGuiElementLocked(eMainGuiElementID id, bool locked) {
    auto* widget = getElement<engine::Widget>(id);
    switch (id) {
    case MGE_BAR_INVENTORY: case MGE_BTN_ENERGY:
        return locked ? addGuiElementUniqueLock(id, "MSG_ELEMENT_LOCK") : delGuiElementUniqueLock(id, "MSG_ELEMENT_LOCK");
    case MGE_QUESTS:
        if (auto* quests = getElement<QuestsVisualisationOrderController>(id)) {
            quests->setQuestsBtnEnable(!locked);
            quests->setSessionWidgetsActionsController(this);
        }
        return;
    case MGE_BTN_MENU: case MGE_BTN_BACK: case MGE_BTN_SKIP: case MGE_BTN_INFO: case MGE_BTN_SOFFER:
        if (widget) widget->setTouchEnabled(!locked);
        return locked ? deregisterWidget(widget) : registerWidget(widget);
    case MGE_BTN_PHONE: case MGE_BTN_HINT: case MGE_BTN_DIALOG_HISTORY: case MGE_BTN_TIME_BOOST: case MGE_BTN_HO_MEM_TIME_BOOST:
    case MGE_BTN_HO_MEM_HINT: case MGE_BTN_TICKET: case MGE_BTN_SHARDS:
        if (widget) widget->setTouchEnabled(!locked);
        return;
    default:
        return;
    }
}

void MainSessionGui::setAllElementsLocked(bool locked) {
    for (int id = MGE_BAR_INVENTORY; id <= MGE_BTN_PAUSE; ++id) setGuiElementLocked(static_cast<eMainGuiElementID>(id), locked);
}

void MainSessionGui::onLocked() {
    if (!ignoreLockersTracker_) setAllElementsLocked(true);
}

void MainSessionGui::onUnlocked() {
    if (!ignoreLockersTracker_) switcher_.setupAllGuiElementsEqualToCurrentViewState();
}

TrackedLocker* MainSessionGui::elementLocker(eMainGuiElementID id) {
    const auto found = elementLockers_.find(id);
    return found == elementLockers_.end() ? nullptr : &found->second;
}

void MainSessionGui::addGuiElementLock(eMainGuiElementID id, const std::string& name) {
    if (TrackedLocker* locker = elementLocker(id)) locker->addLock(name);
}

void MainSessionGui::delGuiElementLock(eMainGuiElementID id, const std::string& name) {
    if (TrackedLocker* locker = elementLocker(id)) locker->delLock(name);
}

void MainSessionGui::addGuiElementUniqueLock(eMainGuiElementID id, const std::string& name) {
    if (TrackedLocker* locker = elementLocker(id)) locker->addUniqueLock(name);
}

void MainSessionGui::delGuiElementUniqueLock(eMainGuiElementID id, const std::string& name) {
    if (TrackedLocker* locker = elementLocker(id)) locker->delUniqueLock(name);
    if (name == "HEAD_DIZZINESS") checkAvailableStartingWindows();
}

std::vector<std::string> MainSessionGui::getGuiElementLockNames(eMainGuiElementID id) const {
    const auto* tracker = getElement<LockersTracker>(id);
    return tracker ? tracker->getHeldLockNames() : std::vector<std::string>();
}

LockersTracker* MainSessionGui::getHintButtonLockersTracker() const { return getElement<HintButton>(MGE_BTN_HINT); }
LockersTracker* MainSessionGui::getInventoryBarLockersTracker() const { return inventoryBar(); }

// --- View states

void MainSessionGui::switchGuiViewToCustomState(const MainGuiElements& elements, const sGuiElemsActionsForSwitch& tracks) {
    switcher_.switchViewToCustomState(elements, tracks);
}

void MainSessionGui::switchGuiViewFromCustomState(const sGuiElemsActionsForSwitch& tracks) { switcher_.switchViewFromCustomState(tracks); }

void MainSessionGui::savePreviousViewState(const std::string& key) {
    switcher_.saveViewState(key, getStateToReturnTo());
}

// The badges will be gone when the state is wanted back, and so will the history.
eMainGuiViewState MainSessionGui::getStateToReturnTo() const {
    if (switcher_.getCurrentViewState() == MGVS_DIALOG_HISTORY) return switcher_.getSavedViewState("DLG_HISTORY");
    return isBadgeStateOn() ? switcher_.getPreviousViewState() : switcher_.getCurrentViewState();
}

eMainGuiViewState MainSessionGui::getSavedPauseWindowState() const {
    const eMainGuiViewState saved = switcher_.getSavedViewState("WND_PAUSE");
    if (!sessionLogic_ || isDialogActive() || PlayerProfile::getInstance().getPreviousLocationID() != "HO_MEMORIES") return saved;
    return stateOfScene(sessionLogic_->getSceneType(), saved);
}

void MainSessionGui::onMSGViewStateSwitcherStart(eMainGuiViewState previous, eMainGuiViewState current) {
    notifyListeners(&MainSessionGuiListener::onMainGuiViewSwitchingStart, previous, current);
    if (tutorialProxy_) tutorialProxy_->onMainGuiViewSwitchingStart(previous, current);

    // The phone button holds still while it comes in, and rings anew once it is there.
    const bool phoneComesIn = current == MGVS_LOCATION && (previous == MGVS_HIDDEN || previous == MGVS_DIALOG);
    if (phoneComesIn && phone_ && phone_->isExistUnreadNotifications()) onPhoneFinishAllNotifications();
    if (current != MGVS_CUSTOM) hideShownBadges();
}

void MainSessionGui::onMSGViewStateSwitcherEnded(eMainGuiViewState current, eMainGuiViewState previous) {
    notifyListeners(&MainSessionGuiListener::onMainGuiViewSwitchingEnded, current, previous);
    if (tutorialProxy_) tutorialProxy_->onMainGuiViewSwitchingEnded(current, previous);

    if (pendingPhoneRequest_ && !switcher_.isSwitcherInProgress()) {
        const PhoneRequest request = *std::exchange(pendingPhoneRequest_, std::nullopt); // it may have to wait again
        openPhone(request.screen, request.params);
    }
    if (switcher_.getCurrentViewState() == MGVS_LOCATION && phone_ && phone_->isExistUnreadNotifications()) onPhoneReceiveFirstNotification();
    if (current == MGVS_CUSTOM && isBadgeStateOn()) return showBadgesOfState();

    waitForSceneStateChange();
    if (current != MGVS_MEMORIES_MAP) return;
    MemoriesManager::getInstance().checkNotReceivedPopups();
    if (TutorialsSystem::getInstance().getRunningTutorialID() == "MEMORIES_HO_OPEN") setAllElementsLocked(true);
}
