// The finger on an item: a touch shows its name, a move to the right lifts it out.
#include "Classes/Inventory/InventoryBar.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

using engine::Event;
using engine::Touch;
using engine::Vec2;

namespace {

constexpr std::string_view itemPanelPrefix = "panel_";

std::string itemPanelName(const std::string& itemID) { return std::string(itemPanelPrefix) + itemID; }

Vec2 placeInWorld(const engine::Node& node) { return node.convertToWorldSpaceFromAnchor({}); }

} // namespace

void InventoryBar::initIBItemsListener() {
    itemsTouchListener_ = engine::TouchListener::create();
    itemsTouchListener_->onBegan = [this](Touch& touch, Event& event) { return onItemTouchBegan(touch, event); };
    itemsTouchListener_->onMoved = [this](Touch& touch, Event&) { onItemTouchMoved(touch); };
    itemsTouchListener_->onEnded = [this](Touch& touch, Event&) { onItemTouchEnded(touch); };
    itemsTouchListener_->onCancelled = [this](Touch&, Event&) { onItemTouchCanceled(); };
    engine::Stage::get().events().add(itemsTouchListener_, -4); // before the column, and before a tutorial's shade
}

bool InventoryBar::onItemTouchBegan(const Touch& touch, Event& event) {
    if (touch.id != 0 || getOpacity() == 0 || !isRunning() || !isVisibleWithAncestors()) return false;
    if (dragItemSprite_) event.stop(); // it is still flying back
    sIBItemCell* cell = dragItemSprite_ ? nullptr : findTouchedCell(touch.location);
    if (!cell || (actionsController_ && actionsController_->checkNotFinishedStoryActions())) {
        unhighlightItem();
        return false;
    }

    touchedCell_ = cell;
    touchState_ = PRESSED;
    cell->cellView->stopAllActionsByTag(UnhighlightTag);
    if (cell != highlightedCell_) {
        highlightItem();
        if (cell->itemInfo) playSpecSound(SSG_INVENTORY_ITEMS, cell->itemInfo->extractSound);
    }
    if (cell->itemInfo && (isItemDragTutorialEnabled_ || !containerView_->hitTest(touch.location))) {
        event.stop();
        startDragging(touch);
    }
    return true;
}

// A cell may be touched beside the column, but not above or below it.
InventoryBar::sIBItemCell* InventoryBar::findTouchedCell(const Vec2& world) const {
    const float y = containerView_->convertToNodeSpace(world).y;
    if (y <= 0 || y >= containerView_->getContentSize().height) return nullptr;
    for (const auto& cell : cells_) {
        const Node* area = cell->cellView->getChildByName("click_area");
        if (area && area->getBoundingBox().contains(cell->cellView->convertToNodeSpace(world))) return cell.get();
    }
    return nullptr;
}

void InventoryBar::onItemTouchMoved(const Touch& touch) {
    const Vec2 way = touch.location - touch.start;
    if (touchState_ == PRESSED && touchedCell_->itemInfo && way.length() > moveThreshold_ && way.normalized().x > 0.3f) return startDragging(touch);
    if (touchState_ != DRAGGING || !dragItemSprite_) return;
    dragItemSprite_->stopAllActionsByTag(LiftTag);
    dragItemSprite_->setPosition(calcDragItemOffsetPos(touch));
}

void InventoryBar::onItemTouchEnded(const Touch& touch) {
    if (touchState_ == PRESSED) return releasePressedCell();
    if (touchState_ != DRAGGING) return;
    const engine::RefPtr<InventoryBar> alive = this;
    const std::string itemID = touchedCell_->itemId;
    std::vector<Vec2> points = {touch.location};
    if (dragItemSprite_) points.push_back(placeInWorld(*dragItemSprite_));

    // A scene that takes the item ends the drag before the flight has begun.
    cancelItemDragging();
    const int count = InventorySystem::getInstance().getItemCount(itemID);
    listeners_.each([&](InventoryBarListener& listener) { listener.onDropInvItem(itemID, count, points); });
}

void InventoryBar::onItemTouchCanceled() {
    if (touchState_ == PRESSED) releasePressedCell();
    cancelItemDragging();
}

void InventoryBar::releasePressedCell() {
    constexpr float nameShowTime = 3;
    touchedCell_ = nullptr;
    touchState_ = IDLE;
    if (!highlightedCell_) return;
    Widget& view = *highlightedCell_->cellView;
    view.stopAllActionsByTag(UnhighlightTag);
    view.runAction(engine::sequence(engine::delay(nameShowTime), engine::call([this] { unhighlightItem(); })))->setTag(UnhighlightTag);
}

// --- Dragging

void InventoryBar::startDragging(const Touch& touch) {
    if (touchedCell_ != highlightedCell_) highlightItem();
    touchState_ = DRAGGING;
    const sInvItemInfo* item = touchedCell_->itemInfo;
    if (!item) return;
    if (!isSpecSoundAlreadyPlaying(SSG_INVENTORY_ITEMS, item->extractSound)) playSpecSound(SSG_INVENTORY_ITEMS, item->extractSound);

    Node* layer = isItemDragTutorialEnabled_ ? BGameManager::getInstance()->getSceneManager()->getCurrentScene() : getParent();
    dragItemSprite_ = layer ? createItemViewIcon(*item) : nullptr;
    if (!dragItemSprite_) return;
    MetricEventsManager::getInstance().reportEvent(eMetricType::INVENTORY_ITEM_PICKUP, {{"item_id", item->id}});
    layer->addChild(dragItemSprite_, isItemDragTutorialEnabled_ ? 5001 : 1100, item->id);
    dragItemSprite_->setPosition(layer->convertToNodeSpace(placeInWorld(*touchedCell_->cellView)));
    dragItemSprite_->runAction(engine::moveTo(0.1, calcDragItemOffsetPos(touch)))->setTag(LiftTag);
    if (Node* picture = touchedCell_->cellView->getChildByName("item_icon")) picture->setOpacity(18);
    listeners_.each([](InventoryBarListener& listener) { listener.onStartDraggItem(); });
}

// Clear of the finger, and never over the top of the screen.
Vec2 InventoryBar::calcDragItemOffsetPos(const Touch& touch) const {
    if (!dragItemSprite_->getParent()) return {};
    const float height = engine::Stage::get().screen().getDesignSize().height;
    const Vec2 place = dragItemSprite_->getParent()->convertToNodeSpace(touch.location) + DataManager::getInstance().getGameMainInfo().itemDragRoffsets * height;
    return {place.x, std::min(place.y, height - dragItemSprite_->getBoundingBox().size.height / 2)};
}

void InventoryBar::cancelItemDragging() {
    if (touchState_ != DRAGGING) return;
    touchState_ = IDLE;
    if (dragItemSprite_ && dragItemSprite_->getParent()) flyDraggedItemBack();
    else removeDragItem();
}

void InventoryBar::flyDraggedItemBack() {
    const sInvItemInfo& item = *touchedCell_->itemInfo;
    stopSpecSound(SSG_INVENTORY_ITEMS, item.extractSound);
    const Vec2 start = dragItemSprite_->getPosition();
    const Vec2 end = dragItemSprite_->getParent()->convertToNodeSpace(placeInWorld(*touchedCell_->cellView));
    const auto begin = [this, &item, start] { listeners_.each([&](InventoryBarListener& listener) { listener.onIBItemFlyStart(item.id, start); }); };
    const auto land = [this, &item, placeInCell = touchedCell_->cellView->getAnchorInPoints()] {
        playSpecSound(SSG_INVENTORY_ITEMS, item.putSound);
        removeDragItem();
        notifyFlyFinish(item.id, placeInCell);
    };
    dragItemSprite_->stopAllActions();
    dragItemSprite_->runAction(engine::sequence(engine::call(begin), createFlight(start, end), engine::call(land)));
}

// Ends whatever the finger is doing with a cell, at once.
void InventoryBar::removeDragItem() {
    const sIBItemCell* cell = std::exchange(touchedCell_, nullptr);
    if (!cell) return;
    touchState_ = IDLE;
    unhighlightItem();
    if (!dragItemSprite_) return;

    // An item that is used up stays faint while its cell fades away.
    const std::string itemID = cell->itemId;
    Node* picture = cell->cellView->getChildByName("item_icon");
    if (picture && InventorySystem::getInstance().getItemCount(itemID) > 0) picture->setOpacity(255);
    std::exchange(dragItemSprite_, nullptr)->removeFromParent();
    listeners_.each([&](InventoryBarListener& listener) { listener.onFinishDraggItem(itemID); });
}

// --- The highlight

void InventoryBar::highlightItem() {
    unhighlightItem();
    highlightedCell_ = touchedCell_;
    setCellHighlighted(*highlightedCell_->cellView, true);
    const sInvItemInfo* item = highlightedCell_->itemInfo;
    if (!item) return;

    // One that is still fading out comes back.
    engine::RefPtr<Node> panel = getChildByName(itemPanelName(item->id));
    if (!panel && (panel = createFromTemplate(itemPanelInfo_))) addChild(panel, panel->getLocalZ(), itemPanelName(item->id));
    if (!panel) return;
    if (auto* label = NodeHelper::getChild<engine::Label>("lbl_item_name", panel.get()))
        label->setString(BGameManager::getInstance()->getStringManager()->getString(item->nameID));
    panel->setPosition(panelX_, convertToNodeSpace(placeInWorld(*highlightedCell_->cellView)).y);
    panel->setOpacity(0);
    panel->setVisible(true);
    panel->stopAllActions();
    panel->runAction(engine::fadeIn(highlightTime));
}

void InventoryBar::unhighlightItem() {
    const sIBItemCell* cell = std::exchange(highlightedCell_, nullptr);
    if (!cell) return;
    cell->cellView->stopAllActionsByTag(UnhighlightTag);
    setCellHighlighted(*cell->cellView, false);
    Node* panel = getChildByName(itemPanelName(cell->itemId));
    if (!panel) return;
    panel->stopAllActions();
    panel->runAction(engine::sequence(engine::fadeOut(highlightTime), engine::removeSelf()));
}

// The cell has a frame of its own; the one frame that reaches beyond the column lies outside its clipping.
void InventoryBar::setCellHighlighted(Widget& cellView, bool highlighted) {
    const float scale = highlighted ? DataManager::getInstance().getGameMainInfo().invBarScaleCell : 1;
    cellView.stopAllActionsByTag(GrowTag);
    cellView.runAction(engine::scaleTo(highlightTime, scale))->setTag(GrowTag);

    Node* ownFrame = cellView.getChildByName("cell_frame");
    const Node* sample = cellView.getChildByName("cell_highlight_sample");
    if (!ownFrame || !highlightFrame_ || !sample) return;
    if (highlighted) highlightFrame_->setPosition(convertToNodeSpace(placeInWorld(*sample)));
    for (Node* frame : {ownFrame, highlightFrame_.get()}) {
        frame->stopAllActions();
        frame->runAction(highlighted ? engine::fadeIn(highlightTime) : engine::fadeOut(3 * highlightTime));
        if (!highlighted) continue;
        frame->setOpacity(0);
        frame->setVisible(true);
    }
    highlightFrame_->runAction(engine::scaleTo(highlightTime, scale * containerView_->getScaleX(), scale * containerView_->getScaleY()));
}

void InventoryBar::immediatelyHideAllItemPanels() {
    for (const auto& child : Children(getChildren()))
        if (child->getName().starts_with(itemPanelPrefix)) removeChild(child.get());
}
