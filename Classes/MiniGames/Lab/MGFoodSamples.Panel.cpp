#include "Classes/MiniGames/Lab/MGFoodSamples.h"

#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/input/Events.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::TouchPhase;
using engine::Vec2;
using engine::Widget;

namespace {

constexpr size_t visibleSampleSlots = 3;
constexpr const char* flightLock = "SAMPLE_FLIES_BACK";

float gapHeight() { return screenSize().height * 0.025f; }

// How far a stretch must move to lie within another, with a point to spare.
float shiftInto(float from, float to, float low, float high) { return to > high ? high - to - 1 : from < low ? low - from + 1 : 0; }

} // namespace

void MGFoodSamples::initPanelTouches() {
    for (Node* merger : mergers_)
        listenToTouches(merger, {.began = [this, merger](Touch& touch) { return onMergerPanelTouchBegan(*merger, touch); },
                                 .moved = [this](Touch& touch) {
                                     setDragNodePositionInMonitorBounds(touch.location);
                                     checkDragNodeInScrollViewBounds(touch.location);
                                 },
                                 .ended = [this](Touch& touch) { onMergerPanelTouchEnded(touch); }});
    if (auto* layer = nodeOf<Widget>("black_layer"))
        layer->setTouchCallback([this](Widget&, TouchPhase phase) {
            if (phase == TouchPhase::Ended) onBlackLayerTouchEnd();
        });

    holder_ = nodeOf("samples_panel/holder");
    panel_ = holder_ ? nodeOf<engine::ScrollView>("samples_panel") : nullptr;
    if (!panel_) return;
    // It gets only those touches that turn out to be no drag.
    panel_->setTouchEnabled(false);
    panel_->setInertiaEnabled(true);
    panel_->setEventCallback([this](engine::ScrollView&, engine::ScrollEvent event) { onSamplesPanelScrolled(event); });
    listenToTouches(panel_, {.began = [this](Touch& touch) { return panel_->isVisible() && isOver(*panel_, touch.location); },
                             .moved = [this](Touch& touch) { onSamplesPanelTouchMoved(touch); },
                             .ended = [this](Touch& touch) { onSamplesPanelTouchEnded(touch); }});
    for (const bool downwards : {false, true})
        if (auto* button = nodeOf<Widget>(downwards ? "cr_arrow_bot" : "cr_arrow_top"))
            button->setTouchCallback([this, downwards](Widget&, TouchPhase phase) {
                if (phase == TouchPhase::Began || phase == TouchPhase::Ended) onSamplesPanelButtonPressed(downwards, phase == TouchPhase::Began);
            });
}

bool MGFoodSamples::isOver(const Node& node, const Vec2& world) const { return node.getBoundingBox().contains(root_->convertToNodeSpace(world)); }
float MGFoodSamples::getSlotHeight() const { return sampleHeight_ + gapHeight(); }

// --- Layout and scrolling

void MGFoodSamples::initSamplesPanel(bool updateArrows) {
    if (!panel_) return;
    const engine::Size view = panel_->getContentSize();
    const size_t count = panelSamples_.size();
    panel_->setInnerContainerSize({view.width, count > visibleSampleSlots ? static_cast<float>(count) * getSlotHeight() - gapHeight() : view.height});
    hide(holder_);
    float y = panel_->getInnerContainerSize().height - sampleHeight_ / 2;
    for (Node* sample : panelSamples_) {
        show(sample);
        sample->setOpacity(255);
        sample->setPosition(view.width / 2, y);
        y -= getSlotHeight();
    }
    if (updateArrows) updateSamplesPanelArrows();
}

void MGFoodSamples::updateSamplesPanelArrows() {
    if (!panel_) return;
    const bool scrolls = panel_->getInnerContainerSize().height > panel_->getContentSize().height;
    const float percent = panel_->getScrolledPercent().y;
    for (const bool downwards : {false, true}) {
        const std::string arrow = downwards ? "arrow_bot" : "arrow_top";
        const bool active = scrolls && (downwards ? percent < arrowBottomLimit_ : percent > arrowTopLimit_);
        if (std::exchange(arrowsActive_[downwards], active) == active) continue;
        act(arrow, active ? "action_on_active" : "action_on_inactive");
        if (auto* button = nodeOf<Widget>("cr_" + arrow)) button->setTouchEnabled(active);
    }
}

void MGFoodSamples::onSamplesPanelButtonPressed(bool downwards, bool pressed) {
    const float percent = panel_->getScrolledPercent().y;
    if (!pressed) return panel_->scrollToPercentVertical(std::clamp(percent + (downwards ? autoScrollStep_ : -autoScrollStep_), 0.0f, 100.0f), 0.35f, true);
    const float end = downwards ? 100 : 0, pages = panel_->getInnerContainerSize().height / panel_->getContentSize().height;
    panel_->scrollToPercentVertical(end, std::abs(end - percent) / 100 * scrollingTotalTime_ * pages, false);
}

void MGFoodSamples::onSamplesPanelScrolled(engine::ScrollEvent event) {
    if (event == engine::ScrollEvent::AutoScrollEnded && std::exchange(introScrollLock_, false)) setBusy(false);
    if (event == engine::ScrollEvent::Scrolling) updateSamplesPanelArrows();
}

// --- Out of the panel. A finger that sets off sideways takes a sample along; any other scrolls.

void MGFoodSamples::onSamplesPanelTouchMoved(Touch& touch) {
    Event event;
    if (touchMode_ == TouchMode::Dragging) return setDragNodePositionInMonitorBounds(touch.location);
    if (touchMode_ == TouchMode::Scrolling) return panel_->onTouchMoved(touch, event);

    const Vec2 way = root_->convertToNodeSpace(touch.location) - root_->convertToNodeSpace(touch.start);
    if (way.length() < screenSize().width * 0.01f) return;
    if (std::abs(way.x) <= std::abs(way.y)) {
        touchMode_ = TouchMode::Scrolling;
        panel_->onTouchBegan(touch, event);
    } else if ((dragNode_ = findDragNode(touch.start))) {
        touchMode_ = TouchMode::Dragging;
        playAnySound("FS_UP", 1, 2);
        show(holder_);
        holder_->setPosition(dragNode_->getPosition());
        BCommonHelper::changeParentNode(dragNode_, root_);
        setDragNodePositionInMonitorBounds(touch.location);
    }
}

void MGFoodSamples::onSamplesPanelTouchEnded(Touch& touch) {
    const TouchMode mode = std::exchange(touchMode_, TouchMode::Undecided);
    if (Event event; mode == TouchMode::Scrolling) panel_->onTouchEnded(touch, event);
    if (mode != TouchMode::Dragging) return;
    playAnySound("FS_DOWN", 1, 2);
    hide(holder_);
    if (placeSampleToMergerByTouch(touch.location)) onSampleDrop(*dragNode_);
    else playSampleFlyBackSamplesPanel(*dragNode_);
    dragNode_ = nullptr;
}

Node* MGFoodSamples::findDragNode(const Vec2& world) const {
    const Vec2 point = panel_->getInnerContainer()->convertToNodeSpace(world);
    for (const auto& child : panel_->getChildren())
        if (child->getCustomID() == "SAMPLE" && child->isVisible() && child->getBoundingBox().contains(point)) return child.get();
    return nullptr;
}

void MGFoodSamples::setDragNodePositionInMonitorBounds(const Vec2& world) {
    dragNode_->setPosition(root_->convertToNodeSpace(world));
    const Node* zone = nodeOf("monitor_zone");
    if (!zone) return;
    const engine::Rect box = dragNode_->getBoundingBox(), bounds = zone->getBoundingBox();
    const Vec2 shift(shiftInto(box.minX(), box.maxX(), bounds.minX(), bounds.maxX()), shiftInto(box.minY(), box.maxY(), bounds.minY(), bounds.maxY()));
    dragNode_->setPosition(dragNode_->getPosition() + shift);
}

// To the holder. The lock is its own, for the drop that sends it may also solve the stage.
void MGFoodSamples::playSampleFlyBackSamplesPanel(Node& sample) {
    show(holder_);
    if (Node* zone = nodeOf("monitor_zone")) SceneHelper::changeParentNodeWithPositionRecalc(&sample, zone);
    const Vec2 target = convertPoint(holder_->getPosition(), *panel_->getInnerContainer(), *sample.getParent());
    const float seconds = sampleReturnSpeed_ * sample.getPosition().distance(target) / screenSize().width;
    addTouchLock(flightLock);
    sample.runAction(engine::moveTo(seconds, target));
    runAfter(seconds, [this, flown = engine::RefPtr(&sample)] {
        flown->stopAllActions();
        BCommonHelper::changeParentNode(flown.get(), panel_);
        flown->setPosition(holder_->getPosition());
        hide(holder_);
        delTouchLock(flightLock);
    });
}

// --- Out of a merger

bool MGFoodSamples::onMergerPanelTouchBegan(Node& merger, const Touch& touch) {
    if (solved_ || !panel_ || merger.getChildren().size() != 1 || !isOver(merger, touch.location)) return false;
    playAnySound("FS_UP", 1, 2);
    sourceMerger_ = &merger;
    dragNode_ = merger.getChildren().front().get();
    saveMerger(merger, nullptr);
    BCommonHelper::changeParentNode(dragNode_, root_);
    dragNode_->setOpacity(255);
    dragNode_->setPosition(root_->convertToNodeSpace(touch.location));
    updatePattern();
    keptScrollPosition_ = panelSamples_.size() > visibleSampleSlots ? std::optional(panel_->getInnerContainerPosition()) : std::nullopt;
    return true;
}

void MGFoodSamples::checkDragNodeInScrollViewBounds(const Vec2& world) {
    const auto layOut = [this](float growth) {
        initSamplesPanel(false);
        if (keptScrollPosition_) panel_->setInnerContainerPosition(*keptScrollPosition_ - Vec2(0, growth));
    };
    if (std::erase(panelSamples_, holder_) > 0) layOut(0);
    if (!isOver(*panel_, world)) return;
    panelSamples_.insert(findGap(world), holder_);
    layOut(getSlotHeight());
}

// Before the first sample below the finger; but not where a scrolled panel would cut it off.
std::vector<Node*>::iterator MGFoodSamples::findGap(const Vec2& world) {
    const Node& content = *panel_->getInnerContainer();
    const float y = content.convertToNodeSpace(world).y, bottom = -content.getPositionY(), top = bottom + panel_->getContentSize().height;
    const auto gap = std::ranges::find_if(panelSamples_, [y](const Node* sample) { return sample->getPositionY() < y; });
    if (!keptScrollPosition_ || gap == panelSamples_.begin()) return gap;
    if (gap == panelSamples_.end()) return panelSamples_.back()->getBoundingBox().minY() < bottom - 1 ? gap - 1 : gap;
    return (*gap)->getBoundingBox().maxY() > top + 1 ? gap + 1 : gap;
}

void MGFoodSamples::onMergerPanelTouchEnded(const Touch& touch) {
    playAnySound("FS_DOWN", 1, 2);
    checkDragNodeInScrollViewBounds(touch.location);
    if (isOver(*panel_, touch.location)) {
        BCommonHelper::changeParentNode(dragNode_, panel_);
        dragNode_->setPosition(holder_->getPosition());
        std::ranges::replace(panelSamples_, holder_, dragNode_);
        hide(holder_);
    } else {
        if (!placeSampleToMergerByTouch(touch.location)) placeSampleToMerger(*sourceMerger_, *dragNode_);
        onSampleDrop(*dragNode_);
    }
    updateSamplesPanelArrows();
    dragNode_ = sourceMerger_ = nullptr;
}
