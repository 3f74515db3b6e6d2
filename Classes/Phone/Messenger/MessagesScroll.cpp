#include "Classes/Phone/Messenger/MessagesScroll.h"

#include "Classes/Phone/PhoneViews.h"
#include "Classes/Resources/SessionCreators.h"
#include "engine/actions/Changes.h"

#include <ranges>

using namespace engine;
using namespace phone;

namespace {
constexpr int moveTag = 0, hideBarTag = 101;
const SessionNode<MessagesScroll> messagesScroll{"MESSAGES_SCROLL"};
}

void MessagesScroll::onNodeSetup() {
    NotRestrictedScrollView::onNodeSetup();
    setScrollBarEnabled(false);
    setStuckCompensationMoveEnable(true);
    setScrollEventHandler([this](Touch* touch, eScrollEvent event) { onScrollEvent(*touch, event); });
    setEventCallback([this](ScrollView&, ScrollEvent event) {
        if (event == ScrollEvent::AutoScrollEnded) hideScrollBarSoon();
    });
}

// --- The stack

Node* MessagesScroll::createPanel(float height, float y) {
    const auto panel = Node::create();
    panel->setContentSize({getContentSize().width, height});
    panel->setPositionY(y);
    addChild(panel);
    return panel.get();
}

float MessagesScroll::adaptMessagesScrollForContent() {
    float y = gap_;
    for (sScrollPanelInfo& panel : panels_ | std::views::reverse) panel.restingY = std::exchange(y, y + panel.node->getContentSize().height + gap_);
    setInnerContainerSize({getContentSize().width, y});
    return y;
}

Node* MessagesScroll::pushPanelToBottomOfMessagesScroll(float height) {
    panels_.push_back({createPanel(height, gap_), gap_});
    adaptMessagesScrollForContent();
    return panels_.back().node;
}

Node* MessagesScroll::pushPanelToTopOfMessagesScroll(float height) {
    const float y = adaptMessagesScrollForContent();
    panels_.push_front({createPanel(height, y), y});
    adaptMessagesScrollForContent();
    return panels_.front().node;
}

void MessagesScroll::delMessagesScrollBottomElement() {
    if (panels_.empty()) return;
    panels_.back().node->removeFromParent();
    panels_.pop_back();
    adaptMessagesScrollForContent();
    placeMessagesScrollContectToPosition();
}

void MessagesScroll::cleanupMessagesPanels() {
    for (const sScrollPanelInfo& panel : std::exchange(panels_, {})) panel.node->removeFromParent();
    adaptMessagesScrollForContent();
}

void MessagesScroll::resizeScrollPanel(Node* panel, float height) {
    if (!std::ranges::count(panels_, panel, &sScrollPanelInfo::node)) return;
    panel->setContentSize({panel->getContentSize().width, height});
    adaptMessagesScrollForContent();
}

void MessagesScroll::resizeMessagesScroll(const Size& size) {
    setContentSize(size);
    adaptMessagesScrollForContent();
    scrollMessagesScrollToBottom();
}

// --- Moving

void MessagesScroll::placeMessagesScrollContectToPosition() {
    for (const sScrollPanelInfo& panel : panels_) {
        panel.node->stopAllActionsByTag(moveTag);
        panel.node->setPositionY(panel.restingY);
    }
}

float MessagesScroll::animScrollContentMoveUpBeforePanel(float distance, const Node* last) {
    placeMessagesScrollContectToPosition();
    const float seconds = std::abs(distance) * 0.5f / std::max(getContentSize().width, 1.0f);
    for (const sScrollPanelInfo& panel : panels_) {
        if (panel.node == last) break;
        panel.node->setPositionY(panel.restingY - distance);
        runAnew(panel.node, moveTag, moveTo(seconds, {0, panel.restingY}));
    }
    return seconds;
}

void MessagesScroll::scrollMessagesScrollToBottom() {
    stopAutoScroll();
    setInnerContainerPosition({});
}

// --- The finger. The bar only shows while it scrolls.

void MessagesScroll::onScrollEvent(const Touch& touch, eScrollEvent event) {
    if (event == PRESS) {
        stopAllActionsByTag(hideBarTag);
        setScrollBarEnabled(true);
    }
    if (event == RELEASE && !isAutoScrolling()) hideScrollBarSoon();

    if (!bussyAnim_ || !bussyAnimEnabled_ || loading_) {
        if (event == STUCK_TOP && listener_) listener_->onMsgScrollStuckOnTop();
    } else if (event == STUCK_TOP) {
        bussyAnim_->pull(touch.location.y);
    } else if (event == RELEASE || event == MOVE) {
        bussyAnim_->finishUpdateAnim();
    }
}

void MessagesScroll::hideScrollBarSoon() { after(*this, getScrollBarAutoHideTime(), [this] { setScrollBarEnabled(false); }, hideBarTag); }

void MessagesScroll::setupBussyAnim(Node* node) {
    bussyAnim_ = dynamic_cast<MsgBussyAnim*>(node);
    if (!bussyAnim_) return;
    bussyAnim_->setAnimDirection(MsgBussyAnim::DOWN);
    bussyAnim_->setBussyAnimListener(this);
}

void MessagesScroll::resetBussyAnim() {
    bussyAnimEnabled_ = true;
    loading_ = false;
    if (bussyAnim_) bussyAnim_->reset();
}

void MessagesScroll::onBussyAnimStartLoadAnim() {
    loading_ = true;
    if (listener_) listener_->onMsgScrollBussyAnimStartLoadAnim();
}

void MessagesScroll::onBussyAnimFinishLoadAnim() {
    loading_ = false;
    if (listener_) listener_->onMsgScrollBussyAnimFinishLoadAnim();
}
