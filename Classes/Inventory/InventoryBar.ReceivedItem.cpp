// The window that presents the newest received item; its button lets the item fly into the bar.
#include "Classes/Inventory/InventoryBar.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

namespace {

const std::string showPopupTrack = "show_popup_wnd", hidePopupTrack = "hide_popup_wnd";

BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }

} // namespace

void InventoryBar::setupReceivedItemWindow() {
    if (!receivedItemPopup_) return;
    receivedItemPopup_->setVisible(false);
    receivedItemPopup_->setNodeExtListener(this);
    popupBackground_ = receivedItemPopup_->getChildByName("background");
    okButton_ = NodeHelper::getChild<Widget>("btn_ok", popupBackground_.get());
    if (!okButton_) return;
    okButton_->setTouchEnabled(true);
    okButton_->setSwallowingTouches(false);
    okButton_->setClickCallback([this](Widget&) { takeRewardItem(); });
}

bool InventoryBar::isExistPickUpReceivedItem() const {
    return popupBackground_ && !InventorySystem::getInstance().getLastReceivedItemID().empty() && !isReceivedItemWndLocked_ && rewardItemID_.empty();
}

bool InventoryBar::showPickUpReceivedItemAnim() {
    if (!isExistPickUpReceivedItem() || MemoriesManager::getInstance().isCurrentlyInMemoriesHO()) return false;
    const std::string itemID = InventorySystem::getInstance().getLastReceivedItemID();
    setRewardItem(itemID);
    showReceivedItemWindow();
    MetricEventsManager::getInstance().reportEvent(eMetricType::INVENTORY_ITEM_POPUP_OPEN, {{"item_id", itemID}});
    return true;
}

// An item without a picture can still be taken: there is no other way out of the window.
void InventoryBar::setRewardItem(const std::string& itemID) {
    rewardItemID_ = itemID;
    if (auto* label = NodeHelper::getChild<engine::Label>("lbl_found", popupBackground_.get()))
        label->setString(BGameManager::getInstance()->getStringManager()->getString("TTI_" + itemID));
    auto* picture = NodeHelper::getChild<engine::Sprite>("default_item", popupBackground_.get());
    if (!picture) return;
    const sInvItemInfo* item = DataManager::getInstance().getItemInfo(itemID);
    engine::SpriteFrame* frame = item ? findItemFrame(*item) : nullptr;
    if (frame) picture->setSpriteFrame(engine::RefPtr(frame));
    else picture->setTexture(engine::RefPtr<engine::Texture>());
    picture->setCustomID(itemID);
}

void InventoryBar::showReceivedItemWindow() {
    Node* window = receivedItemPopup_.get();
    // The end of the last closing would hide this item too.
    if (isReceivedItemWndClosing_) {
        views().stopActionTrack(window, hidePopupTrack);
        onNodeExtActionTrackCompleted(window, hidePopupTrack);
    }
    window->setOpacity(0);
    window->setVisible(true);
    listeners_.each([](InventoryBarListener& listener) { listener.onItemReceivedWndOpening(); });
    views().playActionTrack(window, showPopupTrack);
    runAction(engine::sequence(engine::delay(1), engine::call([this] {
        if (okButton_) views().playActionTrack(okButton_.get(), "show");
    })))->setTag(ShowButtonTag);
    playSpecSound(SSG_GUI, "FOUND_ITEM");
    KeyboardManager::getInstance().addHandlerToChain(this);
}

// What was received has to be taken, but not from below a window.
bool InventoryBar::handleBackButtonReleaseEvent() { return GuiManager::getInstance().getOpennedWindows().empty(); }

void InventoryBar::takeRewardItem() {
    if (rewardItemID_.empty()) return;
    playSpecSound(SSG_GUI, "GUI_TAP");
    const Node* picture = popupBackground_->getChildByName("default_item");
    const engine::Vec2 start = (picture ? picture : popupBackground_.get())->convertToWorldSpaceFromAnchor({});
    InventorySystem& inventory = InventorySystem::getInstance();
    if (inventory.takeItemFromReceivedItems(std::string(rewardItemID_), start)) return closeReceivedItemWindow();
    // Received in a memory that has been left meanwhile, it can't be taken any more. The HUD mustn't wait for it to land.
    IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    if (hud && inventory.getLastReceivedItemID() != rewardItemID_) hud->closeReceivedItemWindow();
}

void InventoryBar::closeReceivedItemWindow() {
    if (!popupBackground_) return;
    rewardItemID_.clear();
    isReceivedItemWndClosing_ = true;
    stopAllActionsByTag(ShowButtonTag);
    KeyboardManager::getInstance().delHandlerFromChain(this);
    listeners_.each([](InventoryBarListener& listener) { listener.onItemReceivedWndStartClosing(); });

    Node* window = receivedItemPopup_.get();
    if (!window || !isReceivedItemWndClosing_) return;
    views().stopActionTrack(window, showPopupTrack);
    if (!views().playActionTrack(window, hidePopupTrack)) onNodeExtActionTrackCompleted(window, hidePopupTrack);
}

void InventoryBar::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track != hidePopupTrack || !receivedItemPopup_) return;
    isReceivedItemWndClosing_ = false;
    receivedItemPopup_->setVisible(false);
    listeners_.each([](InventoryBarListener& listener) { listener.onItemReceivedWndClosed(); });
}

void InventoryBar::changeItemPopupOpacity(int opacity) {
    if (receivedItemPopup_) receivedItemPopup_->setOpacity(static_cast<uint8_t>(opacity));
}
