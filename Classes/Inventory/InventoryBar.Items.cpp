// Items arrive in their cells and leave them.
#include "Classes/Inventory/InventoryBar.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/render/Sprite.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

using engine::call;
using engine::delay;
using engine::sequence;
using engine::Vec2;

namespace {

constexpr float scrollTimeToNewItem = 0.5f;

bool isItemHeld(const std::string& itemID) { return InventorySystem::getInstance().getItemCount(itemID) > 0; }

} // namespace

// --- Arriving

void InventoryBar::onInventorySystemAddItem(const std::string& itemID, int, const Vec2& startPoint) {
    const sInvItemInfo* item = DataManager::getInstance().getItemInfo(itemID);
    if (!item) return;
    cacheItemSounds(*item);
    // Even what doesn't fly waits its turn: the free cell may be the one that another item is on its way to.
    pushIBAction([this, item, startPoint] { return item->showAnimation ? addItemAnimated(*item, startPoint) : addItem(*item); });
}

void InventoryBar::onInventorySystemAddSeveralItems(const std::map<std::string, Vec2>& items) {
    for (const auto& entry : items) {
        const sInvItemInfo* item = DataManager::getInstance().getItemInfo(entry.first);
        if (!item) continue;
        cacheItemSounds(*item);
        pushIBAction([this, item, startPoint = entry.second] { return addItemAnimated(*item, startPoint); });
    }
}

void InventoryBar::onRestoreUnhandledItemCallbacks(const std::string& itemID) {
    listeners_.each([&](InventoryBarListener& listener) { listener.onIBItemAdded(itemID); });
}

int InventoryBar::getOrCreateItemCellToAddItem(const std::string& itemID) {
    if (const int own = findCell(itemID); own >= 0) return own;
    if (const int free = findCell("empty"); free >= 0) return free;
    createItemCells(1);
    return cellCount() - 1;
}

InventoryBar::Steps InventoryBar::addItem(const sInvItemInfo& item) {
    if (!isItemHeld(item.id)) return nullptr;
    const int cell = getOrCreateItemCellToAddItem(item.id);
    setupItemCell(*cells_[cell], item);
    updateItemCellViewState(*cells_[cell]);
    return bringIntoView(cell, scrollTimeToNewItem) ? delay(scrollTimeToNewItem) : nullptr;
}

InventoryBar::Steps InventoryBar::addItemAnimated(const sInvItemInfo& item, const Vec2& startPoint) {
    const int cell = getOrCreateItemCellToAddItem(item.id);
    const bool scrolls = bringIntoView(cell, scrollTimeToNewItem);
    const float flight = createAndLaunchAddingFlyItemIcon(item, startPoint, getFlyItemDestPos(cell));
    return sequence(delay(flight), call([this, &item] { onItemLanded(item); }), delay(scrolls ? std::max(scrollTimePerCell, scrollTimeToNewItem - flight) : 0));
}

// Where the cell will be, in the space of the bar's parent, once the column has come to rest, and the bar too, which may slide in by its anchor.
Vec2 InventoryBar::getFlyItemDestPos(int cell) const {
    const Vec2 world = containerView_->convertToWorldSpace(cells_[cell]->cellView->getPosition() + Vec2(0, restingY(topVisibleCell_)));
    const Vec2 wayToGo = getAnchorInPoints() - restingAnchor_;
    return getParent() ? getParent()->convertToNodeSpace(world) + wayToGo : Vec2();
}

float InventoryBar::createAndLaunchAddingFlyItemIcon(const sInvItemInfo& item, const Vec2& startPoint, const Vec2& destination) {
    const auto icon = createItemViewIcon(item);
    if (!icon || !getParent()) return 0;
    icon->setPosition(getParent()->convertToNodeSpace(startPoint));
    getParent()->addChild(icon, 1000);

    const auto flight = createFlight(icon->getPosition(), destination);
    const engine::WeakPtr<InventoryBar> bar = this; // the icon isn't its child
    const auto start = [bar, &item, startPoint] {
        if (bar) bar->listeners_.each([&](InventoryBarListener& listener) { listener.onIBItemFlyStart(item.id, startPoint); });
    };
    const auto finish = [bar, &item, destination] {
        if (!bar) return;
        bar->playSpecSound(SSG_INVENTORY_ITEMS, item.putSound);
        bar->notifyFlyFinish(item.id, destination);
    };
    icon->runAction(sequence(call(start), flight, call(finish), engine::removeSelf()));
    return static_cast<float>(flight->getDuration());
}

// It overshoots a little, and falls back into the cell.
engine::RefPtr<engine::IntervalAction> InventoryBar::createFlight(const Vec2& start, const Vec2& end) {
    constexpr float speed = 1600;
    const Vec2 way = end - start;
    const float seconds = std::max(scrollTimePerCell, std::min(way.length() / speed, DataManager::getInstance().getGameMainInfo().invItemMaxFlyDuration));
    return engine::eased({engine::Ease::PowerInOut, 1.5}, engine::bezierTo(seconds, start, start + Vec2(0.8f * way.x, 1.8f * way.y), end));
}

// The last listener hears first.
void InventoryBar::notifyFlyFinish(const std::string& itemID, const Vec2& end) {
    std::deque<InventoryBarListener*> reversed;
    listeners_.each([&](InventoryBarListener& listener) { reversed.push_front(&listener); });
    for (InventoryBarListener* listener : reversed)
        if (listeners_.contains(listener)) listener->onAddingIBItemFlyFinish(itemID, end);
}

void InventoryBar::onItemLanded(const sInvItemInfo& item) {
    if (isItemHeld(item.id)) {
        sIBItemCell& cell = *cells_[getOrCreateItemCellToAddItem(item.id)];
        setupItemCell(cell, item);
        playUpdateItemCellViewEffect(cell, 0.3f);
    }
    MetricEventsManager::getInstance().reportEvent(eMetricType::INVENTORY_ITEM_PLACED, {{"item_id", item.id}});
    InventorySystem::getInstance().resetLastTakenReceivedItemID();
    onRestoreUnhandledItemCallbacks(item.id);
}

void InventoryBar::playUpdateItemCellViewEffect(const sIBItemCell& cell, float seconds) {
    Node* icon = cell.cellView->getChildByName("item_icon");
    if (!icon) return;
    const auto update = [this, itemID = cell.itemId] {
        if (const int place = findCell(itemID); place >= 0) updateItemCellViewState(*cells_[place]);
    };
    icon->runAction(sequence(engine::eased({engine::Ease::PowerInOut, 1.5}, engine::scaleTo(seconds / 2, 0.9f)), call(update),
                             engine::eased(engine::Ease::BackOut, engine::scaleTo(seconds / 2, 1))));
}

// --- Leaving

void InventoryBar::onInventorySystemRemoveItem(const std::string& itemID) {
    if (itemID.empty()) return;
    MetricEventsManager::getInstance().reportEvent(eMetricType::INVENTORY_ITEM_USED, {{"item_id", itemID}});
    onInventorySystemNotPaidUseItem(itemID);
}

// An item that is still held keeps its cell, which only pulses.
void InventoryBar::onInventorySystemNotPaidUseItem(const std::string& itemID) {
    if (itemID.empty()) return;
    removeDragItem();
    pushIBAction([this, itemID] { return deleteItemAnimated(itemID); });
}

InventoryBar::Steps InventoryBar::deleteItemAnimated(const std::string& itemID) {
    const int cell = findCell(itemID);
    if (cell < 0) return nullptr;
    const float scroll = bringIntoView(cell, scrollTimePerCell) ? scrollTimePerCell : 0;
    if (!isItemHeld(itemID) || highlightedCell_ != cells_[cell].get()) unhighlightItem();

    const auto change = [this, itemID] {
        const int place = findCell(itemID);
        if (place < 0) return;
        if (isItemHeld(itemID)) playUpdateItemCellViewEffect(*cells_[place], scrollTimePerCell);
        else deleteItemCellAndCompressContainer(place, scrollTimePerCell);
    };
    return sequence(delay(scroll), call(change), delay(scrollTimePerCell), call([this] { compressInnerContainer(); }));
}

// The gap is closed from above while cells are hidden there, else from below.
void InventoryBar::deleteItemCellAndCompressContainer(int cell, float seconds) {
    if (touchedCell_ == cells_[cell].get()) removeDragItem();
    if (highlightedCell_ == cells_[cell].get()) unhighlightItem();
    if (cellCount() == visibleCellsCount_) createItemCells(1);

    Widget& view = *cells_[cell]->cellView;
    view.setCascadeOpacity(true);
    view.runAction(sequence(engine::fadeOut(seconds), engine::removeSelf()));
    cells_.erase(cells_.begin() + cell);

    const bool fromAbove = topVisibleCell_ > 0;
    for (int moved = fromAbove ? 0 : cell; moved < (fromAbove ? cell : cellCount()); ++moved)
        cells_[moved]->cellView->runAction(engine::moveBy(seconds, {0, fromAbove ? -cellPitch() : cellPitch()}))->setTag(SlideTag);
    if (fromAbove) --topVisibleCell_;
}

void InventoryBar::compressInnerContainer() {
    layOutCells();
    finishScrolling();
}
