#include "Classes/Inventory/InventoryBar.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

using engine::RefPtr;

InventoryBar::InventoryBar() : AudioProvider(AudioManager::getInstance()), scrollLocker_(this) {}

InventoryBar::~InventoryBar() {
    scrollLocker_.delLockersTracker(this, false);
    InventorySystem::getInstance().delInventorySystemListener(this);
    if (receivedItemPopup_) receivedItemPopup_->clearNodeExtListener();
    if (okButton_) okButton_->setClickCallback(nullptr);
    if (dragItemSprite_) dragItemSprite_->removeFromParent();
    if (engine::Stage::exists() && itemsTouchListener_) engine::Stage::get().events().remove(itemsTouchListener_.get());
}

void InventoryBar::initInventoryBar() {
    const float screenHeight = engine::Stage::get().screen().getDesignSize().height;
    moveThreshold_ = screenHeight * DataManager::getInstance().getGameMainInfo().invBarScrollOrDragOffsetLimitRelative;
    cellSpacing_ = screenHeight * 0.015f;
    cellHeight_ = createItemView()->getContentSize().height;
    visibleCellsCount_ = GameDirector::getInstance().getAdaptiveScreenRatio() ? 3 : 4;
    baseX_ = getPositionX();
    restingAnchor_ = getAnchorInPoints();
    highlightFrame_ = getChildByName("cell_frame_highlight");
    if (Node* panel = getChildByName("panel_item_field")) {
        panelX_ = panel->getPositionX();
        removeChild(panel);
    }

    setupScrollView();
    setupTouchCallbacks();
    initIBItemsListener();
    setupReceivedItemWindow();
    setInteractionLock(isLocked());
    fillInventoryBarItems();
    InventorySystem::getInstance().addInventorySystemListener(this);
}

void InventoryBar::updateInventoryBar() {
    if (!containerView_) return;
    removeDragItem();
    unhighlightItem();
    touchState_ = IDLE;
    containerView_->removeAllChildren();
    cells_.clear();
    fillInventoryBarItems();
}

void InventoryBar::fillInventoryBarItems() {
    InventorySystem& inventory = InventorySystem::getInstance();
    if (PlayerProfile::getInstance().getCurrentGamePart().find("EXPLORATION") != std::string::npos) inventory.forceClearInventoryPanel();

    const InventorySystem::Items& items = inventory.getItemsVec();
    createItemCells(std::max(static_cast<int>(items.size()), visibleCellsCount_));
    for (size_t i = 0; i < items.size(); ++i) {
        const sInvItemInfo* item = DataManager::getInstance().getItemInfo(items[i].first);
        if (!item) continue;
        cacheItemSounds(*item);
        setupItemCell(*cells_[i], *item);
        updateItemCellViewState(*cells_[i]);
    }
    topVisibleCell_ = lastTopCell(); // where the newest items are
    finishScrolling();
}

// --- Cells

RefPtr<engine::Widget> InventoryBar::createItemView() {
    const auto view = engine::refCast<Widget>(createFromTemplate(itemTemplateInfo_));
    return view ? view : Widget::create();
}

RefPtr<engine::Node> InventoryBar::createFromTemplate(const sBGDNodeInfo& info) {
    return info.name.empty() ? nullptr : SceneHelper::createNodeWithInfo(info, nullptr);
}

engine::SpriteFrame* InventoryBar::findItemFrame(const sInvItemInfo& item) {
    if (!item.texInfo.isStringMap()) return nullptr;
    engine::SpriteFrameCache& frames = engine::Stage::get().frames();
    const std::string name = item.texInfo.at("frame_id").getString();
    if (!frames.find(name)) frames.addFromFile(BGameManager::getInstance()->getResourceManager()->getResPath(item.texInfo.at("pack_id").getString()));
    return frames.find(name);
}

RefPtr<engine::Sprite> InventoryBar::createItemViewIcon(const sInvItemInfo& item) {
    engine::SpriteFrame* frame = findItemFrame(item);
    return frame ? engine::Sprite::createWithFrame(frame) : nullptr;
}

void InventoryBar::cacheItemSounds(const sInvItemInfo& item) {
    cacheSpecSound(SSG_INVENTORY_ITEMS, item.putSound);
    cacheSpecSound(SSG_INVENTORY_ITEMS, item.extractSound);
}

void InventoryBar::createItemCells(int count) {
    for (int i = 0; i < count; ++i) {
        sIBItemCell& cell = *cells_.emplace_back(std::make_unique<sIBItemCell>());
        cell.cellView = createItemView();
        cell.cellView->setAnchorPoint({0.5f, 0.5f});
        if (Node* frame = cell.cellView->getChildByName("cell_frame"); frame && highlightFrame_) frame->setOpacity(0);
        containerView_->addChild(cell.cellView, 1);
    }
    layOutCells();
}

// The container keeps its top edge, and so the cells that were there keep their places on the screen.
void InventoryBar::layOutCells() {
    const float width = containerView_->getContentSize().width;
    containerView_->setInnerContainerSize({width, 2 * cellSpacing_ + static_cast<float>(cellCount()) * cellPitch()});
    for (int i = 0; i < cellCount(); ++i) {
        Widget& view = *cells_[i]->cellView;
        view.stopAllActionsByTag(SlideTag);
        view.setPosition(width / 2, 1.5f * cellSpacing_ + cellHeight_ / 2 + static_cast<float>(cellCount() - 1 - i) * cellPitch());
    }
}

void InventoryBar::setupItemCell(sIBItemCell& cell, const sInvItemInfo& item) {
    if (cell.itemInfo) return;
    cell.itemId = item.id;
    cell.itemInfo = &item;
    const auto icon = createItemViewIcon(item);
    if (!icon) return;
    icon->setPosition(cell.cellView->getContentSize().toVec() / 2);
    cell.cellView->addChild(icon, 5, "item_icon");
}

void InventoryBar::updateItemCellViewState(const sIBItemCell& cell) {
    const sInvItemInfo& item = *cell.itemInfo;
    if (Node* plus = cell.cellView->getChildByName("btn_plus")) plus->setVisible(!item.closeupID.empty());
    auto* count = NodeHelper::getChild<engine::Label>("lbl_items_count", cell.cellView.get());
    if (!count) return;
    count->setVisible(item.maxCount > 1);
    if (count->isVisible()) count->setString(std::to_string(InventorySystem::getInstance().getItemCount(item.id)) + "/" + std::to_string(item.maxCount));
}

int InventoryBar::findCell(const std::string& itemID) const {
    const auto cell = std::ranges::find(cells_, itemID, &sIBItemCell::itemId);
    return cell == cells_.end() ? -1 : static_cast<int>(cell - cells_.begin());
}

engine::Widget* InventoryBar::getItemCellView(const std::string& itemID) const {
    const int cell = findCell(itemID);
    return cell < 0 ? nullptr : cells_[cell]->cellView.get();
}

engine::Vec2 InventoryBar::getItemCellWorldPos(const std::string& itemID) const {
    const Widget* view = getItemCellView(itemID);
    return view ? view->convertToWorldSpaceFromAnchor({}) : engine::Vec2();
}
