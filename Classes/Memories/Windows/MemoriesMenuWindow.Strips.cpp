#include "Classes/Memories/Windows/MemoriesMenuWindow.h"

#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Nodes/QVScrollView.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

using namespace memoryWindows;
using engine::Ease;
using engine::Node;

namespace {

constexpr std::string_view shadowsKey = "UPDATE_SHADOWS";
constexpr float restAfterChange = 0.357f, shortestDrag = 50;

float timeFor(float distance, float speed) { return speed > 0 ? distance / speed : 0; }

} // namespace

void MemoriesMenuWindow::parseWindowParams() {
    const auto number = [this](Name key) { return getFloatValueFromWndParams(key); };
    motion_ = {.openSpeed = number("open_speed"), .closeSpeed = number("close_speed"), .scrollSpeed = number("scroll_speed"), .easeRate = number("ease_rate"),
               .squareCoefficient = number("scroll_activation_coef_square") / 100, .memoryGap = number("dist_mem"),
               .easeType = getStringValueFromWndParams("ease_type")};
    for (int point = 1; point <= 5; ++point)
        if (const float percent = number("scroll_point_activation_" + std::to_string(point)); percent > 0) motion_.activationPoints.push_back(percent / 100);
}

// --- Measures

float MemoriesMenuWindow::stripWidthOf(Node* memory) {
    const Node* frame = NodeHelper::getChild("clipper|act_scroll", memory);
    return frame ? frame->getContentSize().width : 0;
}

// A short way is gone more slowly.
float MemoriesMenuWindow::getCorrectScrollSpeedWithDistance(float distance) const {
    for (const float point : motion_.activationPoints)
        if (distance <= point * list_->getContentSize().width)
            return motion_.scrollSpeed * point * (GuiManager::getUISkinAdaptive() == "SQUARE" ? motion_.squareCoefficient : 1);
    return motion_.scrollSpeed;
}

float MemoriesMenuWindow::scrollPlaceOf(Node& memory) const {
    return std::clamp(closedListWidth_ + stripWidthOf(&memory) - list_->getContentSize().width, 0.0f, basePositions_.at(&memory));
}

float MemoriesMenuWindow::scrollTimeTo(float x) const {
    const float distance = std::abs(list_->getInnerContainerPosition().x + x);
    return timeFor(distance, getCorrectScrollSpeedWithDistance(distance));
}

float MemoriesMenuWindow::scrollRange() const { return std::max(list_->getInnerContainerSize().width - list_->getContentSize().width, 0.0f); }

std::vector<Node*> MemoriesMenuWindow::memoriesRightOf(const Node& memory) const {
    std::vector<Node*> found;
    for (const auto& other : list_->getChildren())
        if (const auto base = basePositions_.find(other.get()); base != basePositions_.end() && base->second > basePositions_.at(&memory)) found.push_back(other.get());
    return found;
}

// --- Opening and closing a strip

void MemoriesMenuWindow::slide(Node& node, float x, float seconds, float delay) {
    const Ease ease = motion_.easeType == "inout" ? Ease::PowerInOut : motion_.easeType == "in" ? Ease::PowerIn : Ease::PowerOut;
    ++runningAnimations_;
    node.runAction(engine::sequence(engine::delay(delay), engine::eased({ease, motion_.easeRate}, engine::moveTo(seconds, {x, node.getPositionY()})),
                                    engine::call([this] { onOpenMemoryScrollAnimationCompleted(); })));
}

void MemoriesMenuWindow::switchOpenMemory(Node& tapped) {
    if (!stripOf(&tapped)) return;
    Node* next = &tapped == openMemory_ ? nullptr : &tapped;
    beginStripChange();
    if (openMemory_) closeMemoryActs(next);
    if ((openMemory_ = next)) openMemoryActs();
}

void MemoriesMenuWindow::beginStripChange() {
    list_->stopAutoScroll();
    enableMemoryNodes(false);
    animationRunning_ = true;
    schedule(shadowsKey, [this](float) { updateBorderShadows(); });
}

// The list scrolls first.
void MemoriesMenuWindow::openMemoryActs() {
    const float width = stripWidthOf(openMemory_), sliding = timeFor(width, motion_.openSpeed);
    setTouchEnabled(openMemory_, true);
    list_->setInnerContainerSize({closedListWidth_ + width, list_->getInnerContainerSize().height});

    const float shift = openMemory_->getPositionX() - basePositions_.at(openMemory_); // by a strip that still closes
    const float target = scrollPlaceOf(*openMemory_), scrolling = scrollTimeTo(target + shift);
    slide(*list_->getInnerContainer(), -target, scrolling);
    if (scrollRange() > 0) slider_->startAutoMoveSlider(target / scrollRange() * 100, scrolling);
    slide(*stripOf(openMemory_), stripBaseX_, sliding, scrolling);
    after(*this, scrolling, [this, sliding] { revealStrip(sliding); });
    if (firstTutorialPending_) tutorials().onPlayerAction();
}

void MemoriesMenuWindow::revealStrip(float seconds) {
    playTrack(NodeHelper::getChild("core", stripOf(openMemory_)), "show");
    playTrack(getCurrentMemoryActiveNode(openMemory_, "pct_arrow_closed"), "close_to_open");
    for (Node* memory : memoriesRightOf(*openMemory_)) {
        const bool follows = closingMemory_ && basePositions_.at(memory) > basePositions_.at(closingMemory_);
        if (!follows) slide(*memory, basePositions_.at(memory) + stripWidthOf(openMemory_), seconds);
    }
}

void MemoriesMenuWindow::closeMemoryActs(Node* next) {
    const float width = stripWidthOf(openMemory_);
    const bool towardsRight = next && basePositions_.at(next) > basePositions_.at(openMemory_);
    // Those to the right are back in their places by the time that the next one is at the edge.
    const float seconds = towardsRight ? scrollTimeTo(scrollPlaceOf(*next) + width) : timeFor(width, motion_.closeSpeed);
    setTouchEnabled(openMemory_, false);
    playTrack(NodeHelper::getChild("core", stripOf(openMemory_)), "hide");
    playTrack(getCurrentMemoryActiveNode(openMemory_, "pct_arrow_opened"), "open_to_close");
    slide(*stripOf(openMemory_), stripBaseX_ - width, seconds);

    if (next && !towardsRight) closingMemory_ = openMemory_;
    else for (Node* memory : memoriesRightOf(*openMemory_)) slide(*memory, basePositions_.at(memory), seconds);
    if (next) return;

    ++runningAnimations_;
    after(*this, seconds, [this] {
        const engine::Vec2 before = list_->getInnerContainerPosition();
        list_->setInnerContainerSize({closedListWidth_, list_->getInnerContainerSize().height});
        if (-before.x > scrollRange()) {
            list_->getInnerContainer()->setPosition(before);
            slider_->startAutoMoveSlider(100, scrollTimeTo(scrollRange()));
            slide(*list_->getInnerContainer(), -scrollRange(), scrollTimeTo(scrollRange()));
        }
        onOpenMemoryScrollAnimationCompleted();
    });
}

// A strip opens to the left of one that closes. Those beyond both are pushed by the one and drawn by the other.
void MemoriesMenuWindow::animateMemoryMove() {
    if (!closingMemory_) return;
    const float stripOut = stripWidthOf(closingMemory_) - (stripBaseX_ - stripOf(closingMemory_)->getPositionX());
    const float offset = closingMemory_->getPositionX() - basePositions_.at(closingMemory_) + stripOut;
    for (Node* memory : memoriesRightOf(*closingMemory_)) memory->setPositionX(basePositions_.at(memory) + offset);
}

void MemoriesMenuWindow::onOpenMemoryScrollAnimationCompleted() {
    if (--runningAnimations_ > 0) return;
    slider_->stopAutoMoveSlider();
    unschedule(shadowsKey);
    updateBorderShadows();
    updateSlider();
    setCatcherEnabled(infoButtonsDisabled_);
    closingMemory_ = nullptr;
    after(*this, restAfterChange, [this] {
        if (!firstTutorialPending_) enableMemoryNodes(true);
        animationRunning_ = false;
    });
}

// --- Scrolling

// A shadow falls where an edge of the list cuts through a memory or its strip.
void MemoriesMenuWindow::updateBorderShadows() {
    animateMemoryMove();
    if (!list_ || !leftShadow_ || !rightShadow_) return;
    const auto isCut = [this](float edge) {
        return std::ranges::any_of(list_->getChildren(), [&](const auto& memory) {
            const engine::Rect box = memory->getBoundingBox();
            return box.minX() + 0.5f <= edge && edge <= box.maxX() - 0.5f + (memory == openMemory_ ? stripWidthOf(openMemory_) : 0);
        });
    };
    const float left = -list_->getInnerContainerPosition().x;
    leftShadow_->setOpacity(isCut(left) ? 255 : 0);
    rightShadow_->setOpacity(isCut(left + list_->getContentSize().width) ? 255 : 0);
}

void MemoriesMenuWindow::updateSlider() {
    if (scrollRange() > 0) slider_->setOffsetPercent(std::clamp(-list_->getInnerContainerPosition().x / scrollRange(), 0.0f, 1.0f) * 100);
}

void MemoriesMenuWindow::scrollViewMovementCallback(engine::ScrollEvent event) {
    if (infoButtonsDisabled_) return;
    if (!sliderDragging_) updateSlider();
    updateBorderShadows();
    setCatcherEnabled(false);
    if (!drag_.began || drag_.movedList || event != engine::ScrollEvent::ContainerMoved) return;
    drag_.distance += std::abs(drag_.startX - list_->getTouchMovePosition().x);
    drag_.movedList = drag_.distance >= shortestDrag;
}

void MemoriesMenuWindow::sliderCallback() {
    sliderDragging_ = true;
    list_->jumpToPercentHorizontal(static_cast<float>(slider_->getOriginalPercent()));
    sliderDragging_ = false;
}
