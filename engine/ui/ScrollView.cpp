#include "engine/ui/ScrollView.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <cmath>

namespace engine {

namespace {

// How far a finger may stray while it taps, as a share of the screen's height.
constexpr float straying = 0.02f;
// How much harder a container is to pull once it is past its end.
constexpr float resistance = 0.5f;
// How far a fling carries it past its end, as a share of the view, and in which time.
constexpr float overshoot = 0.12f, overshootSeconds = 0.15f;
constexpr float bounceSeconds = 0.5f;
constexpr float barFadeSeconds = 0.25f;
constexpr size_t rememberedMoves = 5;
// How far a notch of the mouse's wheel takes it, as a share of the view.
constexpr float wheelStep = 0.2f, wheelSeconds = 0.2f;

// Slows down from five times the average speed.
constexpr float initialSlope = 5;
float attenuate(float progress) { return 1 - std::pow(1 - progress, initialSlope); }

} // namespace

bool ScrollView::init() {
    if (!Layout::init()) return false;
    setClippingEnabled(true);
    inner_ = Node::create();
    verticalBar_ = ScrollBar::create();
    horizontalBar_ = ScrollBar::create();
    addProtectedChild(inner_);
    addProtectedChild(verticalBar_, 1);
    addProtectedChild(horizontalBar_, 1);
    setTouchEnabled(true);
    const auto mouse = MouseListener::create();
    mouse->onScroll = [this](MouseEvent& event) { onWheel(event); };
    Stage::get().events().add(mouse, *this);
    return true;
}

void ScrollView::onEnter() {
    Layout::onEnter();
    scheduleUpdate(); // again, where it was taken away and cleaned up
}

void ScrollView::setDirection(Direction direction) { direction_ = direction; }

void ScrollView::notifyScroll(ScrollEvent event) {
    const EventCallback callback = callback_;
    if (callback) callback(*this, event);
}

// --- The container

void ScrollView::setInnerContainerSize(const Size& size) {
    askedInnerSize_ = size;
    resizeInnerContainer(inner_->getPositionY() + inner_->getContentSize().height);
}

void ScrollView::resizeInnerContainer(float top) {
    const Size view = getContentSize(), asked = askedInnerSize_;
    const Size size(std::max(asked.width, view.width), std::max(asked.height, view.height));
    inner_->setContentSize(size);
    setInnerContainerPosition(withinBounds({inner_->getPositionX(), top - size.height}));
}

void ScrollView::setInnerContainerPosition(const Vec2& position) {
    if (inner_->getPosition() == position) return;
    inner_->setPosition(position);
    notifyScroll(ScrollEvent::ContainerMoved);
}

void ScrollView::fitContent() {
    Layout::fitContent();
    if (!inner_) return;
    const float before = std::exchange(viewHeight_, getContentSize().height);
    resizeInnerContainer(inner_->getPositionY() + inner_->getContentSize().height + viewHeight_ - before);
}

// How far the container can move.
Vec2 ScrollView::range() const {
    const Size whole = getInnerContainerSize(), view = getContentSize();
    return {std::max(0.0f, whole.width - view.width), std::max(0.0f, whole.height - view.height)};
}

Vec2 ScrollView::getHowMuchOutOfBoundary(const Vec2& addition) const {
    const Vec2 position = getInnerContainerPosition() + addition;
    return withinBounds(position) - position;
}

Vec2 ScrollView::withinBounds(const Vec2& position) const {
    const Vec2 room = range();
    return {std::clamp(position.x, -room.x, 0.0f), std::clamp(position.y, -room.y, 0.0f)};
}

void ScrollView::moveInnerContainer(const Vec2& delta, bool canStartBounceBack) {
    Vec2 position = getInnerContainerPosition() + delta;
    const Vec2 bounded = withinBounds(position);
    // Sums of fractions miss the ends by a hair, and lists ask whether they are there.
    if (!bounces_ || std::abs(bounded.x - position.x) < 0.001f) position.x = bounded.x;
    if (!bounces_ || std::abs(bounded.y - position.y) < 0.001f) position.y = bounded.y;
    setInnerContainerPosition(position);
    notifyScroll(ScrollEvent::Scrolling);
    if (canStartBounceBack) startBounceBackIfNeeded();
}

// --- Fingers

bool ScrollView::isScrolling(const Vec2& way) { return way.length() > straying * Stage::get().screen().getDesignSize().height; }

void ScrollView::setEnabled(bool enabled) {
    Layout::setEnabled(enabled);
    if (!enabled) dropFinger();
}

void ScrollView::dropFinger() {
    const RefPtr<ScrollView> alive(this);
    Layout::dropFinger();
    intercepting_ = false;
    if (!std::exchange(pressed_, false)) return;
    if (std::exchange(dragging_, false)) notifyScroll(ScrollEvent::Ended);
    startBounceBackIfNeeded();
}

bool ScrollView::onTouchBegan(Touch& touch, Event& event) {
    if (!Layout::onTouchBegan(touch, event)) return false;
    // Whoever was told may have taken the finger from the view again, which then hears no more of it.
    if (!intercepting_ && isHighlighted()) handlePressLogic(touch);
    return true;
}

void ScrollView::onTouchMoved(Touch& touch, Event& event) {
    Layout::onTouchMoved(touch, event);
    if (pressed_ && !intercepting_) handleMoveLogic(touch);
}

void ScrollView::onTouchEnded(Touch& touch, Event& event) {
    Layout::onTouchEnded(touch, event);
    if (pressed_ && !intercepting_) handleReleaseLogic(touch);
}

void ScrollView::onTouchCancelled(Touch& touch, Event& event) {
    Layout::onTouchCancelled(touch, event);
    if (pressed_ && !intercepting_) handleReleaseLogic(touch);
}

void ScrollView::onChildTouched(TouchPhase phase, Widget& child, Touch& touch) {
    // A list within this one scrolls by itself.
    if (dynamic_cast<ScrollView*>(&child)) return;
    const RefPtr<ScrollView> alive(this);
    if (phase == TouchPhase::Began) intercepting_ = isTouchEnabled() && isEnabled() && direction_ != Direction::None;
    if (!intercepting_) return Layout::onChildTouched(phase, child, touch);

    if (phase == TouchPhase::Began) return handlePressLogic(touch);
    if (phase == TouchPhase::Moved) {
        // The list may be turned.
        const auto from = toOwnSpace(touch.start), to = toOwnSpace(touch.location);
        const Vec2 way = from && to ? alongDirection(*to - *from) : Vec2();
        if (!dragging_ && !isScrolling(convertToWorldSpace(way) - convertToWorldSpace({}))) return;
        child.loseFinger();
        return handleMoveLogic(touch);
    }
    if (pressed_) handleReleaseLogic(touch);
    intercepting_ = false;
}

void ScrollView::handlePressLogic(Touch&) {
    pressed_ = true;
    autoScroll_.running = false;
    moves_.clear();
    lastMoveTime_ = Stage::get().time();
}

void ScrollView::handleMoveLogic(Touch& touch) {
    if (!pressed_) return;
    const auto now = toOwnSpace(touch.location), before = toOwnSpace(touch.previous);
    if (!now || !before) return handleReleaseLogic(touch);
    Vec2 delta = alongDirection(*now - *before);
    gatherTouchMove(delta);
    if (delta == Vec2()) return;

    if (!std::exchange(dragging_, true)) notifyScroll(ScrollEvent::Began);
    const Vec2 back = getHowMuchOutOfBoundary(delta);
    if (back.x * delta.x < 0) delta.x *= resistance;
    if (back.y * delta.y < 0) delta.y *= resistance;
    moveInnerContainer(delta, false);
}

void ScrollView::handleReleaseLogic(Touch& touch) {
    if (!std::exchange(pressed_, false)) return;
    const auto now = toOwnSpace(touch.location), before = toOwnSpace(touch.previous);
    if (now && before) gatherTouchMove(alongDirection(*now - *before));
    const bool dragged = std::exchange(dragging_, false);
    if (dragged) notifyScroll(ScrollEvent::Ended);
    if (startBounceBackIfNeeded() || !inertia_ || !dragged) return;

    const Vec2 velocity = calculateTouchMoveVelocity();
    if (velocity == Vec2()) return;
    const float seconds = calculateAutoScrollTimeByInitialSpeed(velocity.length());
    startAttenuatingAutoScroll(velocity * (seconds / initialSlope), velocity);
}

void ScrollView::gatherTouchMove(const Vec2& delta) {
    const double now = Stage::get().time();
    moves_.push_back({delta, now - std::exchange(lastMoveTime_, now)});
    if (moves_.size() > rememberedMoves) moves_.pop_front();
}

Vec2 ScrollView::calculateTouchMoveVelocity() const {
    Vec2 way;
    double seconds = 0;
    for (const TouchMove& move : moves_) {
        way += move.delta;
        seconds += move.seconds;
    }
    return seconds > 0 && seconds < touchTimeThreshold_ ? way / static_cast<float>(seconds) : Vec2();
}

void ScrollView::onWheel(MouseEvent& event) {
    if (pressed_ || !isTouchEnabled() || !canBeTouchedAt(event.location) || !hitTest(event.location)) return;
    const Size& view = getContentSize();
    // A list that lies on its side turns with the same wheel.
    const bool sideways = !scrollsVertically() && event.scroll.x == 0;
    const Vec2 turned = sideways ? Vec2(-event.scroll.y, 0) : event.scroll;
    const Vec2 way = alongDirection({-turned.x * view.width * wheelStep, -turned.y * view.height * wheelStep});
    // Quick turns add up.
    const Vec2 from = autoScroll_.running ? autoScroll_.start + autoScroll_.delta : getInnerContainerPosition();
    const Vec2 to = withinBounds(from + way);
    if (to == from) return; // a list around this one may go on
    event.stop();
    startAutoScroll(to - getInnerContainerPosition(), wheelSeconds, true);
}

// --- By itself

float ScrollView::calculateAutoScrollTimeByInitialSpeed(float speed) const { return std::sqrt(std::sqrt(speed / 5)); }

void ScrollView::startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity) {
    startAutoScroll(delta, calculateAutoScrollTimeByInitialSpeed(initialVelocity.length()), true);
}

void ScrollView::startAutoScroll(const Vec2& delta, float seconds, bool attenuated) {
    autoScroll_ = {.running = true, .attenuated = attenuated, .start = getInnerContainerPosition(), .delta = delta, .seconds = seconds};
}

void ScrollView::stopAutoScroll() { autoScroll_.running = false; }

bool ScrollView::startBounceBackIfNeeded() {
    const Vec2 back = bounces_ ? getHowMuchOutOfBoundary() : Vec2();
    if (back == Vec2()) return false;
    startAutoScroll(back, bounceSeconds, true);
    autoScroll_.braked = true;
    if (back.y != 0) notifyScroll(back.y > 0 ? ScrollEvent::BouncedTop : ScrollEvent::BouncedBottom);
    if (back.x != 0) notifyScroll(back.x < 0 ? ScrollEvent::BouncedLeft : ScrollEvent::BouncedRight);
    return true;
}

void ScrollView::update(float seconds) {
    const RefPtr<ScrollView> alive(this);
    if (autoScroll_.running) processAutoScroll(seconds);
    updateBars(seconds);
}

void ScrollView::processAutoScroll(float seconds) {
    AutoScroll& scroll = autoScroll_;
    scroll.elapsed += seconds;
    const float progress = scroll.seconds > 0 ? std::min(scroll.elapsed / scroll.seconds, 1.0f) : 1;
    Vec2 target = scroll.start + scroll.delta * (scroll.attenuated ? attenuate(progress) : progress);
    const Vec2 end = scroll.start + scroll.delta, bounded = withinBounds(target), most = getContentSize().toVec() * overshoot;
    const auto notTooFar = [&](Vec2 place) {
        return Vec2(std::clamp(place.x, bounded.x - most.x, bounded.x + most.x), std::clamp(place.y, bounded.y - most.y, bounded.y + most.y));
    };
    const bool leaves = bounded != target && !scroll.braked;
    if (leaves) target = notTooFar(target);
    // Held back at its ends, there is nothing more to come.
    const bool blocked = !bounces_ && (scroll.delta.x == 0 || bounded.x != target.x) && (scroll.delta.y == 0 || bounded.y != target.y);
    scroll.running = progress < 1 && !blocked;
    moveInnerContainer(target - getInnerContainerPosition(), !scroll.running);

    // Whoever was told may have started something else.
    if (!scroll.running) return notifyScroll(ScrollEvent::AutoScrollEnded);
    if (!leaves || scroll.elapsed == 0) return;
    startAutoScroll(notTooFar(end) - target, overshootSeconds, true);
    scroll.braked = true;
}

void ScrollView::scrollTo(const Vec2& position, float seconds, bool attenuated) {
    if (seconds > 0) return startAutoScroll(position - getInnerContainerPosition(), seconds, attenuated);
    stopAutoScroll();
    setInnerContainerPosition(position);
}

void ScrollView::scrollToPercent(const Vec2& percent, float seconds, bool attenuated) {
    const Vec2 room = range();
    scrollTo(withinBounds({-room.x * percent.x / 100, -room.y * (1 - percent.y / 100)}), seconds, attenuated);
}

void ScrollView::scrollToPercentVertical(float percent, float seconds, bool attenuated) {
    const float y = -range().y * (1 - percent / 100);
    scrollTo({getInnerContainerPosition().x, withinBounds({0, y}).y}, seconds, attenuated);
}

void ScrollView::scrollToPercentHorizontal(float percent, float seconds, bool attenuated) {
    const float x = -range().x * percent / 100;
    scrollTo({withinBounds({x, 0}).x, getInnerContainerPosition().y}, seconds, attenuated);
}

Vec2 ScrollView::getScrolledPercent() const {
    const Vec2 room = range(), position = getInnerContainerPosition();
    return {room.x > 0 ? -position.x / room.x * 100 : 0, room.y > 0 ? (1 + position.y / room.y) * 100 : 0};
}

// --- Bars

void ScrollView::setScrollBarEnabled(bool enabled) {
    barEnabled_ = enabled;
    updateBars(0);
}

void ScrollView::updateBars(float seconds) {
    barIdle_ = pressed_ || autoScroll_.running ? 0 : barIdle_ + seconds;
    const float fade = barHides_ ? std::clamp(1 - (barIdle_ - barHideTime_) / barFadeSeconds, 0.0f, 1.0f) : 1;
    const Vec2 room = range(), position = getInnerContainerPosition();
    const Size view = getContentSize(), whole = getInnerContainerSize();

    verticalBar_->setVisible(barEnabled_ && fade > 0 && scrollsVertically() && room.y > 0);
    horizontalBar_->setVisible(barEnabled_ && fade > 0 && scrollsHorizontally() && room.x > 0);
    if (verticalBar_->isVisible()) verticalBar_->show(view, true, -position.y / whole.height, view.height / whole.height);
    if (horizontalBar_->isVisible()) horizontalBar_->show(view, false, -position.x / whole.width, view.width / whole.width);
    for (const auto& bar : {verticalBar_, horizontalBar_}) bar->setOpacity(static_cast<uint8_t>(fade * 255));
}

// --- Its children are the container's

void ScrollView::addChild(RefPtr<Node> child) { inner_->addChild(std::move(child)); }
void ScrollView::addChild(RefPtr<Node> child, int localZ) { inner_->addChild(std::move(child), localZ); }
void ScrollView::addChild(RefPtr<Node> child, int localZ, int tag) { inner_->addChild(std::move(child), localZ, tag); }
void ScrollView::addChild(RefPtr<Node> child, int localZ, const std::string& name) { inner_->addChild(std::move(child), localZ, name); }
void ScrollView::removeChild(Node* child, bool cleanup) { inner_->removeChild(child, cleanup); }
void ScrollView::removeAllChildren(bool cleanup) { inner_->removeAllChildren(cleanup); }

void ScrollView::setCascadeOpacity(bool cascade) {
    Layout::setCascadeOpacity(cascade);
    inner_->setCascadeOpacity(cascade);
}

void ScrollView::setCascadeColor(bool cascade) {
    Layout::setCascadeColor(cascade);
    inner_->setCascadeColor(cascade);
}

void ScrollView::copyFrom(const Widget& other) {
    const auto& view = static_cast<const ScrollView&>(other);
    Layout::copyFrom(other);
    direction_ = view.direction_;
    bounces_ = view.bounces_;
    inertia_ = view.inertia_;
    barEnabled_ = view.barEnabled_;
    barHides_ = view.barHides_;
    barHideTime_ = view.barHideTime_;
    touchTimeThreshold_ = view.touchTimeThreshold_;
    setInnerContainerSize(view.askedInnerSize_);
    setInnerContainerPosition(view.getInnerContainerPosition());
    callback_ = view.callback_; // not before the copy is done
}

} // namespace engine
