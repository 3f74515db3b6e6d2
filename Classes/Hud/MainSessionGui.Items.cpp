#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"

// --- What others ask of the inventory bar

void MainSessionGui::updateInventoryBar() {
    if (InventoryBar* bar = inventoryBar()) bar->updateInventoryBar();
}

void MainSessionGui::deselectCurrentInventoryBarItem() {
    if (InventoryBar* bar = inventoryBar()) bar->deselectCurrentItem();
}

void MainSessionGui::cancelInventoryItemDragging() {
    if (InventoryBar* bar = inventoryBar()) bar->cancelItemDragging();
}

void MainSessionGui::setIBItemDragTutorialModeEnabled(bool enabled) {
    if (InventoryBar* bar = inventoryBar()) bar->setIsItemDragTutorialEnabled(enabled);
}

void MainSessionGui::showPickUpReceivedItemAnim() {
    InventoryBar* bar = inventoryBar();
    if (!bar || !bar->isExistPickUpReceivedItem()) return;
    const auto isInPlainView = [this] { return !isDialogActive() && !isPhoneGuiOpened() && pauseReasons_.empty(); };
    if (isInPlainView()) {
        if (bar->showPickUpReceivedItemAnim()) switcher_.switchViewStateTo(MGVS_EMPTY);
        return;
    }
    // It doesn't burst into a talk, and comes when that is over; over the memories' map, which may end it, there is no room to give it in.
    schedule("item_awaits_view", [this, isInPlainView](float) {
        if (!isInPlainView() || !sceneAppeared_ || !sessionLogic_) return;
        unschedule("item_awaits_view");
        showPickUpReceivedItemAnim();
    });
}

bool MainSessionGui::insistOnReceivedItem() {
    if (!openCloseups_.empty()) return false;
    setReceivedItemWndLocked(false);
    showPickUpReceivedItemAnim();
    return inventoryBar() && inventoryBar()->getReceivedItemButton();
}

void MainSessionGui::closeReceivedItemWindow() {
    delInfoBadgeLock("RECEIVING_ITEM"); // nothing lands
    if (InventoryBar* bar = inventoryBar()) bar->closeReceivedItemWindow();
}

void MainSessionGui::setReceivedItemWndLocked(bool locked) {
    if (InventoryBar* bar = inventoryBar()) bar->setIsReceivedItemWndLocked(locked);
}

bool MainSessionGui::isIntentoryItemInVisibleArea(const std::string& itemID) const {
    const InventoryBar* bar = inventoryBar();
    return bar && bar->isItemInVisibleArea(itemID);
}

void MainSessionGui::scrollInventoryBarItemtoVisibleArea(const std::string& itemID, float duration) {
    if (InventoryBar* bar = inventoryBar()) bar->scrollItemToVisibleArea(itemID, duration);
}

void MainSessionGui::scrollMultipleInventoryBarItemstoVisibleArea(const std::vector<std::string>& itemIDs, float duration) {
    if (InventoryBar* bar = inventoryBar()) bar->scrollMultipleItemsToVisibleArea(itemIDs, duration);
}

// --- What the bar reports

void MainSessionGui::onOpenInvItemCloseup(const std::string& itemID, const std::string& closeupID, const engine::Vec2& position) {
    notifyListeners(&MainSessionGuiListener::onOpenInvItemCloseup, itemID, closeupID, position);
}

void MainSessionGui::onDropInvItem(const std::string& itemID, int count, const std::vector<engine::Vec2>& points) {
    notifyListeners(&MainSessionGuiListener::onDropInvItem, itemID, count, points);
}

void MainSessionGui::onIBItemAdded(const std::string& itemID) {
    delInfoBadgeLock("RECEIVING_ITEM");
    notifyListeners(&MainSessionGuiListener::onIBItemAdded, itemID);
}

void MainSessionGui::onIBItemFlyStart(const std::string& itemID, const engine::Vec2&) {
    if (GameSession* scene = session()) scene->addUniqueTouchLock(itemID + "_FLYING");
    locker_.lockFor(itemID + "_FLYING");
}

// An item that was used never flew back, and has none.
void MainSessionGui::releaseFlightLocks(const std::string& itemID) {
    if (GameSession* scene = session()) scene->delUniqueTouchLock(itemID + "_FLYING");
    locker_.unlockFor(itemID + "_FLYING");
}

void MainSessionGui::onStartDraggItem() {
    stopBlackBar();
    if (tutorialProxy_) tutorialProxy_->onStartDraggItem();
    notifyListeners(&MainSessionGuiListener::onStartDraggItem);
}

void MainSessionGui::onFinishDraggItem(const std::string& itemID) {
    notifyListeners(&MainSessionGuiListener::onFinishDraggItem, itemID);
    releaseFlightLocks(itemID);
    if (tutorialProxy_) tutorialProxy_->onFinishDraggItem(itemID);
}

void MainSessionGui::onItemReceivedWndOpening() {
    addInfoBadgeLock("RECEIVING_ITEM");
    if (tutorialProxy_) tutorialProxy_->onItemReceivedWndOpening();
    notifyListeners(&MainSessionGuiListener::onItemReceivedWndOpening);
}

// It may have stayed open while its room was left.
void MainSessionGui::onItemReceivedWndStartClosing() {
    switcher_.switchViewStateTo(sessionLogic_ ? stateOfScene(sessionLogic_->getSceneType(), MGVS_LOCATION) : MGVS_LOCATION);
}

void MainSessionGui::onItemReceivedWndClosed() {
    if (tutorialProxy_) tutorialProxy_->onItemReceivedWndClosed();
    notifyListeners(&MainSessionGuiListener::onItemReceivedWndClosed);
}

// --- While the quests show what has changed, other news waits

void MainSessionGui::onQuestsAutoUpdateStart(bool lockReceivedItems, const std::string& objectiveID) {
    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    if (lockReceivedItems) setReceivedItemWndLocked(true);
    if (!CollectiblesManager::getInstance().isExplorationModeOn()) {
        addInfoBadgeLock("QUEST_UPDATE");
        runAfter(tuning.achBadgeDelayForQuestPanel, [this] { delInfoBadgeLock("QUEST_UPDATE"); });
    }
    if (MemoriesManager::isMemoryStoryPopupObjectiveChanged(objectiveID)) runAfter(tuning.storyPopupShowDelayForQuestPanel, [this] { showMemoriesStoryPopup(); });
}

void MainSessionGui::onQuestsAutoUpdateFinish(const std::string&) {
    if (!openCloseups_.empty()) return;
    setReceivedItemWndLocked(false);
    showPickUpReceivedItemAnim();
}
