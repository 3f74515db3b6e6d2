// How the column moves: by its arrows, under a finger, and one action after another.
#include "Classes/Inventory/InventoryBar.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

using engine::Event;
using engine::Touch;

void InventoryBar::setupScrollView() {
    containerView_ = NodeHelper::getChild<engine::ScrollView>("container", this);
    if (!containerView_) {
        addChild(containerView_ = engine::ScrollView::create());
        containerView_->setContentSize(getContentSize());
        containerView_->setAnchorPoint({0.5f, 0.5f});
        containerView_->setPosition(getContentSize().toVec() / 2);
    }
    engine::ScrollView& view = *containerView_;
    view.setContentSize({view.getContentSize().width, cellPitch() * static_cast<float>(visibleCellsCount_)});
    view.setDirection(engine::ScrollView::Direction::Vertical);
    view.setScrollBarEnabled(false);
    view.setTouchEnabled(false); // a finger may mean to drag an item instead

    const auto touches = engine::TouchListener::create();
    touches->onBegan = [this](Touch& touch, Event&) { return onContainerTouchBegan(touch); };
    touches->onMoved = [this](Touch& touch, Event&) { onContainerTouchMoved(touch); };
    touches->onEnded = [this](Touch&, Event&) { onContainerTouchEnded(true); };
    touches->onCancelled = [this](Touch&, Event&) { onContainerTouchEnded(false); };
    engine::Stage::get().events().add(touches, view);
}

void InventoryBar::setupTouchCallbacks() {
    auto* top = NodeHelper::getChild<Widget>("arrow_top_click", this);
    auto* bottom = NodeHelper::getChild<Widget>("arrow_bottom_click", this);
    if (!top || !bottom) return;
    arrowTop_ = top;
    arrowBottom_ = bottom;
    for (const auto& [arrow, direction] : {std::pair(top, UP), std::pair(bottom, DOWN)}) {
        arrow->setSwallowingTouches(false);
        arrow->setTouchCallback([this, direction](Widget&, engine::TouchPhase phase) {
            if (phase == engine::TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
            if (phase == engine::TouchPhase::Ended) pushIBAction([this, direction] { return moveInnerContainer(direction); });
        });
    }
}

void InventoryBar::setInteractionLock(bool locked) {
    // A listener that is switched off never hears the finger leave.
    if (locked) {
        cancelItemDragging();
        if (touchState_ == PRESSED) releasePressedCell();
    }
    setTouchEnabled(!locked);
    if (itemsTouchListener_) itemsTouchListener_->setEnabled(!locked);
    for (Widget* arrow : {arrowTop_.get(), arrowBottom_.get()})
        if (arrow) arrow->setTouchEnabled(!locked);
}

// --- What can be seen

bool InventoryBar::isItemInVisibleArea(const std::string& itemID) const {
    const int cell = findCell(itemID);
    return cell >= topVisibleCell_ && cell < topVisibleCell_ + visibleCellsCount_;
}

engine::Widget* InventoryBar::getArrowTowards(const std::string& itemID) const {
    const int cell = findCell(itemID);
    if (cell < 0 || isItemInVisibleArea(itemID)) return nullptr;
    return cell < topVisibleCell_ ? arrowTop_.get() : arrowBottom_.get();
}

float InventoryBar::restingY(int topCell) const { return -cellSpacing_ - static_cast<float>(lastTopCell() - topCell) * cellPitch(); }

float InventoryBar::scrolledCells() const { return cellPitch() > 0 ? (containerView_->getInnerContainerPosition().y - restingY(0)) / cellPitch() : 0; }

void InventoryBar::recalcVisibleItemsIteratorsByPos() { topVisibleCell_ = std::clamp(static_cast<int>(std::lround(scrolledCells())), 0, lastTopCell()); }

// An arrow shows once the better part of a cell is hidden beyond it.
void InventoryBar::updateArrows() {
    if (!arrowTop_ || !arrowBottom_) return;
    arrowTop_->setVisible(scrolledCells() > 0.5f);
    arrowBottom_->setVisible(scrolledCells() < static_cast<float>(lastTopCell()) - 0.5f);
}

// --- Scrolling by itself

void InventoryBar::scrollTo(int topCell, float seconds, const std::string& lock) {
    if (touchState_ == SCROLLING) touchState_ = IDLE;
    topVisibleCell_ = std::clamp(topCell, 0, lastTopCell());
    scrollLocker_.addUniqueLock(lock);
    const float range = containerView_->getInnerContainerSize().height - containerView_->getContentSize().height;
    containerView_->scrollToPercentVertical(range > 0 ? 100 + 100 * restingY(topVisibleCell_) / range : 0, seconds, false);
    stopAllActionsByTag(ScrollEndTag);
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { finishScrolling(); })))->setTag(ScrollEndTag);
}

void InventoryBar::finishScrolling() {
    stopAllActionsByTag(ScrollEndTag);
    containerView_->stopAutoScroll();
    containerView_->setInnerContainerPosition({0, restingY(topVisibleCell_)});
    updateArrows();
    scrollLocker_.delUniqueLock("IB_SCROLL_LOCK");
    scrollLocker_.delUniqueLock("IB_MULTIPLE_SCROLL_LOCK");
}

bool InventoryBar::bringIntoView(int cell, float seconds) {
    const int top = std::clamp(topVisibleCell_, cell - visibleCellsCount_ + 1, cell);
    if (top == topVisibleCell_) return false;
    scrollTo(top, seconds);
    return true;
}

// As low in the window as the column allows.
void InventoryBar::scrollItemToVisibleArea(const std::string& itemID, float seconds) {
    if (const int cell = findCell(itemID); cell >= 0) scrollTo(cell - visibleCellsCount_ + 1, seconds);
}

void InventoryBar::scrollMultipleItemsToVisibleArea(const std::vector<std::string>& itemIDs, float seconds) {
    const auto distance = [this](int cell) { return std::abs(2 * (cell - topVisibleCell_) - (visibleCellsCount_ - 1)); }; // from the window's middle
    int farthest = -1;
    for (int cell = 0; cell < cellCount(); ++cell)
        if (std::ranges::count(itemIDs, cells_[cell]->itemId) && (farthest < 0 || distance(cell) > distance(farthest))) farthest = cell;
    // No farther than it must, or the others leave the window.
    if (farthest >= 0) scrollTo(std::clamp(topVisibleCell_, farthest - visibleCellsCount_ + 1, farthest), seconds, "IB_MULTIPLE_SCROLL_LOCK");
}

InventoryBar::Steps InventoryBar::moveInnerContainer(eMoveDirection direction) {
    const int cell = direction == UP ? topVisibleCell_ - 1 : topVisibleCell_ + visibleCellsCount_;
    if (cell < 0 || cell >= cellCount()) return nullptr;
    bringIntoView(cell, scrollTimePerCell);
    return engine::delay(scrollTimePerCell);
}

InventoryBar::Steps InventoryBar::alignInnerContainerPos() {
    recalcVisibleItemsIteratorsByPos();
    const float seconds = 2 * scrollTimePerCell * std::abs(scrolledCells() - static_cast<float>(topVisibleCell_));
    scrollTo(topVisibleCell_, seconds);
    return engine::delay(seconds);
}

// --- Under a finger. The items hear of it first, and say whether it has landed on a cell.

bool InventoryBar::onContainerTouchBegan(const Touch& touch) {
    if (touch.id != 0 || getOpacity() == 0 || !isVisibleWithAncestors() || !containerView_->hitTest(touch.start)) return false;
    storyActionsPending_ = actionsController_ && actionsController_->checkNotFinishedStoryActions();
    return true;
}

void InventoryBar::onContainerTouchMoved(const Touch& touch) {
    if (storyActionsPending_) return;
    if (touchState_ == PRESSED && !isIBInAction_ && touch.location.distance(touch.start) > moveThreshold_) {
        unhighlightItem();
        immediatelyHideAllItemPanels();
        touchedCell_ = nullptr;
        touchState_ = SCROLLING;
    }
    if (touchState_ != SCROLLING) return;
    engine::ScrollView& view = *containerView_;
    const float y = view.getInnerContainerPosition().y + (view.convertToNodeSpace(touch.location) - view.convertToNodeSpace(touch.previous)).y;
    view.setInnerContainerPosition({0, std::clamp(y, view.getContentSize().height - view.getInnerContainerSize().height, 0.0f)});
    updateArrows();
}

void InventoryBar::onContainerTouchEnded(bool lifted) {
    if (std::exchange(storyActionsPending_, false) && lifted) return actionsController_->processNotFinishedStoryActions();
    if (touchState_ != SCROLLING) return;
    touchState_ = IDLE;
    pushIBAction([this] { return alignInnerContainerPos(); });
}

// --- The queue

void InventoryBar::pushIBAction(IBAction action) {
    ibActions_.push_back(std::move(action));
    // The column is taken from under the finger.
    if (touchState_ == SCROLLING) {
        touchState_ = IDLE;
        ibActions_.push_front([this] { return alignInnerContainerPos(); });
    }
    onIBActionsUpdate();
}

void InventoryBar::onIBActionsUpdate() {
    while (!isIBInAction_ && !ibActions_.empty()) {
        const IBAction action = std::move(ibActions_.front());
        ibActions_.pop_front();
        isIBInAction_ = true;
        const Steps steps = action();
        isIBInAction_ = bool(steps);
        if (!steps) continue;
        runAction(engine::sequence(steps, engine::call([this] {
            isIBInAction_ = false;
            onIBActionsUpdate();
        })));
    }
}
