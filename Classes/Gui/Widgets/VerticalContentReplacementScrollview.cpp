#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"

#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Resources/SessionCreators.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <cmath>

using engine::ScrollEvent;

namespace {

const SessionNode<VerticalContentReplacementScrollview> recyclingList{"VCR_SCROLLVIEW"};

constexpr float overScrollReturnSeconds = 1;

} // namespace

VerticalContentReplacementScrollview::VerticalContentReplacementScrollview() {
    // Before the view's own, which keeps the wheel to itself.
    const auto wheel = engine::MouseListener::create();
    wheel->onScroll = [this](engine::MouseEvent& event) {
        if (isTouchEnabled() && canBeTouchedAt(event.location) && hitTest(event.location)) becomeScrollMaster();
    };
    engine::Stage::get().events().add(wheel, *this);
}

VerticalContentReplacementScrollview::~VerticalContentReplacementScrollview() = default;

bool VerticalContentReplacementScrollview::init() {
    if (!QVScrollView::init()) return false;
    setup();
    return true;
}

void VerticalContentReplacementScrollview::setup() {
    setEventCallback([this](engine::ScrollView&, ScrollEvent event) { movementCallback(event); });
}

// --- The slider

void VerticalContentReplacementScrollview::setSlider(SliderWithMoveLimiter* slider) { slider_ = slider; }

float VerticalContentReplacementScrollview::getSliderPercent(float innerHeight, float viewHeight, float y) {
    const float room = innerHeight - viewHeight;
    return room > 0 ? (room + y) / room * 100 : 0;
}

void VerticalContentReplacementScrollview::moveSlider(float innerHeight, float viewHeight, float y) {
    if (slider_) slider_->setOffsetPercent(getSliderPercent(innerHeight, viewHeight, y));
}

void VerticalContentReplacementScrollview::handlePressLogic(engine::Touch& touch) {
    QVScrollView::handlePressLogic(touch);
    becomeScrollMaster();
}

void VerticalContentReplacementScrollview::becomeScrollMaster() {
    scrollMaster_ = true;
    if (!slider_) return;
    slider_->setAsScrollMaster(false);
    if (!slider_->isAutoScrolling()) return;
    slider_->stopScrolling();
    moveSlider(getInnerContainerSize().height, getContentSize().height, getInnerContainerPosition().y);
}

// --- Changing the list

void VerticalContentReplacementScrollview::resizePanels(size_t count) {
    for (size_t i = count; i < panels_.size(); ++i) releaseNode(panels_[i]);
    panels_.resize(count);
}

void VerticalContentReplacementScrollview::setupScrollWithPanelHeights(const std::vector<float>& heights) {
    resizePanels(heights.size());
    for (size_t i = 0; i < heights.size(); ++i) panels_[i].height = heights[i];
    layOutPanels();
}

void VerticalContentReplacementScrollview::setupScrollWithNodeVector(const Children& nodes) {
    const Children kept = nodes; // they may be the children of this or another node
    resizePanels(kept.size());
    for (size_t i = 0; i < kept.size(); ++i) {
        if (kept[i]) {
            releaseNode(panels_[i]);
            panels_[i] = {.height = kept[i]->getContentSize().height, .node = kept[i]};
            takeNode(kept[i]);
        }
        panels_[i].unique = true;
    }
    layOutPanels();
}

void VerticalContentReplacementScrollview::setupScrollWithPanelsSize() {
    panels_.clear();
    pool_.clear();
    for (const auto& child : getChildren()) panels_.push_back({.height = child->getContentSize().height, .node = child});
    layOutPanels();
}

void VerticalContentReplacementScrollview::insertPanelsAt(int position, int count, float height) {
    if (position < 0 || position > getPanelCount() || count < 0) return;
    panels_.insert(panels_.begin() + position, static_cast<size_t>(count), {.height = height});
    layOutPanels();
}

void VerticalContentReplacementScrollview::insertUniquePanelAt(int position, engine::RefPtr<engine::Node> node) {
    if (!node || position < 0 || position > getPanelCount()) return;
    panels_.insert(panels_.begin() + position, {.height = node->getContentSize().height, .unique = true, .node = node});
    takeNode(node);
    layOutPanels();
}

void VerticalContentReplacementScrollview::deletePanelAt(int position) {
    if (position < 0 || position >= getPanelCount()) return;
    sPanelInfo& panel = panels_[position];
    if (panel.node && !panel.unique) std::exchange(panel.node, nullptr)->removeFromParent();
    removePanelsInRange(position, position + 1);
}

void VerticalContentReplacementScrollview::removePanelsInRange(int first, int last) {
    if (first < 0 || first >= getPanelCount() || last < first || last > getPanelCount()) return;
    for (int i = first; i < last; ++i) releaseNode(panels_[i]);
    panels_.erase(panels_.begin() + first, panels_.begin() + last);
    layOutPanels();
}

void VerticalContentReplacementScrollview::clearContent(bool removeNodes) {
    resizePanels(0);
    if (removeNodes)
        for (const auto& node : std::exchange(pool_, {})) node->removeFromParent();
    layOutPanels();
}

// --- Laying out

void VerticalContentReplacementScrollview::fitContent() {
    if (panels_.empty()) return QVScrollView::fitContent();
    layingOut_ = true;
    QVScrollView::fitContent();
    layOutPanels();
}

void VerticalContentReplacementScrollview::layOutPanels() {
    layingOut_ = true;
    updateInnerContainer();
    layingOut_ = false;
    updateAllPanels();
}

void VerticalContentReplacementScrollview::updateInnerContainer() {
    panelsHeight_ = 0;
    for (const sPanelInfo& panel : panels_) panelsHeight_ += panel.height;
    float edge = std::max(panelsHeight_, getContentSize().height);
    for (sPanelInfo& panel : panels_) {
        panel.top = edge;
        panel.bottom = edge -= panel.height;
    }
    setInnerContainerSize({getInnerContainerSize().width, panelsHeight_});
}

engine::Vec2 VerticalContentReplacementScrollview::getInnerContainerRealPosition() const {
    const float spare = getContentSize().height - panelsHeight_;
    return spare > 0 ? engine::Vec2(0, spare) : getInnerContainerPosition();
}

// From those that were in view last, so that a step costs the same however long the list is.
std::pair<int, int> VerticalContentReplacementScrollview::findVisibleRange() const {
    const float bottom = -getInnerContainerPosition().y, top = bottom + getContentSize().height;
    const int count = getPanelCount();
    int first = std::min(firstVisible_, count);
    while (first > 0 && panels_[first - 1].bottom < top) --first;
    while (first < count && panels_[first].bottom >= top) ++first;
    int end = first;
    while (end < count && panels_[end].top > bottom) ++end;
    return {first, end};
}

void VerticalContentReplacementScrollview::updateAllPanels() {
    std::tie(firstVisible_, endVisible_) = findVisibleRange();
    for (int i = 0; i < getPanelCount(); ++i)
        if (!isIndexInVisibleBounds(i)) hidePanel(panels_[i]);
    for (int i = firstVisible_; i < endVisible_; ++i) showPanel(i);
}

void VerticalContentReplacementScrollview::updateAllVisibleContent() {
    for (int i = firstVisible_; i < endVisible_; ++i)
        if (panels_[i].node) fillPanel(i);
}

// --- Scrolling

void VerticalContentReplacementScrollview::movementCallback(ScrollEvent event) {
    if (event != ScrollEvent::Scrolling && event != ScrollEvent::ContainerMoved && event != ScrollEvent::Began) return;
    limitOverScroll();
    const float y = getInnerContainerPosition().y;
    if (std::exchange(previousY_, y) == y) return;
    if (!layingOut_) onScrollPanelScrolled();

    const float innerHeight = getInnerContainerSize().height, viewHeight = getContentSize().height;
    if (listener_) listener_->onScrollViewInnerContainerMoved(innerHeight, viewHeight, y);
    if (scrollMaster_) moveSlider(innerHeight, viewHeight, y);
}

// The gap at an end is never more than half the view.
void VerticalContentReplacementScrollview::limitOverScroll() {
    const float gap = getHowMuchOutOfBoundaryVertical(), half = getContentSize().height / 2;
    if (std::abs(gap) <= half) return;
    setInnerContainerPosition({getInnerContainerPosition().x, gap > 0 ? half - getInnerContainerSize().height : half});
    if (gap > 0) scrollToTop(overScrollReturnSeconds, true);
    else scrollToBottom(overScrollReturnSeconds, true);
}

// Those that leave go first, so that their nodes serve those that come.
void VerticalContentReplacementScrollview::onScrollPanelScrolled() {
    const int oldFirst = firstVisible_, oldEnd = endVisible_;
    std::tie(firstVisible_, endVisible_) = findVisibleRange();
    for (int i = oldFirst; i < std::min(oldEnd, getPanelCount()); ++i)
        if (!isIndexInVisibleBounds(i)) hidePanel(panels_[i]);
    for (int i = firstVisible_; i < endVisible_; ++i)
        if (i < oldFirst || i >= oldEnd) showPanel(i);
}

// --- Nodes

void VerticalContentReplacementScrollview::showPanel(int index) {
    if (!panels_[index].node) {
        engine::RefPtr<engine::Node> node;
        if (!pool_.empty()) {
            node = std::move(pool_.back());
            pool_.pop_back();
        }
        if (!node && listener_) node = listener_->onCreatePanelNodeHook(index);
        if (!node) node = engine::Node::create();
        takeNode(node);
        panels_[index].node = std::move(node);
        fillPanel(index);
    }
    // The listener may have changed the list.
    if (index >= getPanelCount() || !panels_[index].node) return;
    const sPanelInfo& panel = panels_[index];
    const float anchorY = panel.node->getAnchorPoint().y;
    panel.node->setVisible(true);
    panel.node->setAnchorPoint({0, anchorY});
    panel.node->setPositionY(panel.bottom + panel.height * anchorY);
}

void VerticalContentReplacementScrollview::fillPanel(int index) {
    const sPanelInfo panel = panels_[index];
    if (listener_ && !panel.unique) listener_->onPanelNodeSetup(panel.node.get(), index, panel.height);
    panel.node->setContentSize({panel.node->getContentSize().width, panel.height});
    panel.node->setVisible(true);
}

void VerticalContentReplacementScrollview::hidePanel(sPanelInfo& panel) {
    if (listener_) listener_->onBeforePanelNodeHide(panel.node.get());
    releaseNode(panel);
}

void VerticalContentReplacementScrollview::releaseNode(sPanelInfo& panel) {
    if (!panel.node) return;
    panel.node->setVisible(false);
    if (!panel.unique) pool_.push_back(std::exchange(panel.node, nullptr));
}

void VerticalContentReplacementScrollview::takeNode(const engine::RefPtr<engine::Node>& node) {
    if (!node->getParent()) addChild(node);
    else if (node->getParent() != getInnerContainer()) BCommonHelper::changeParentNode(node.get(), this);
}
