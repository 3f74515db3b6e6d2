#include "engine/ui/Widget.h"

#include "engine/input/EventDispatcher.h"
#include "engine/render/Program.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

namespace engine {

bool Widget::init() {
    if (!Node::init()) return false;
    setAnchorPoint({0.5f, 0.5f});
    return true;
}

// --- State

void Widget::setEnabled(bool enabled) {
    enabled_ = enabled;
    if (!enabled) loseFinger();
    setBright(enabled);
}

void Widget::setBright(bool bright) {
    bright_ = bright;
    updatePressState();
}

void Widget::setBrightStyle(BrightStyle style) {
    style_ = style;
    updatePressState();
}

void Widget::setHighlighted(bool highlighted) {
    highlighted_ = highlighted;
    setBrightStyle(highlighted ? BrightStyle::Highlight : BrightStyle::Normal);
}

Widget::PressState Widget::pressState() const {
    if (!bright_) return PressState::Disabled;
    return style_ == BrightStyle::Highlight ? PressState::Pressed : PressState::Normal;
}

void Widget::updatePressState() {
    if (shownState_ != pressState()) refreshPressState();
}

void Widget::refreshPressState() {
    shownState_ = pressState();
    switch (shownState_) {
    case PressState::Normal: return onPressStateChangedToNormal();
    case PressState::Pressed: return onPressStateChangedToPressed();
    case PressState::Disabled: return onPressStateChangedToDisabled();
    }
}

// --- Fingers

void Widget::setTouchEnabled(bool enabled) {
    if (enabled == isTouchEnabled()) return;
    EventDispatcher& events = Stage::get().events();
    if (!enabled) {
        events.remove(std::exchange(touches_, nullptr).get());
        return dropFinger();
    }
    touches_ = TouchListener::create();
    touches_->setSwallowing(swallowing_);
    touches_->onBegan = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    touches_->onMoved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    touches_->onEnded = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    touches_->onCancelled = [this](Touch& touch, Event& event) { onTouchCancelled(touch, event); };
    events.add(touches_, *this);
}

void Widget::setSwallowingTouches(bool swallowing) {
    swallowing_ = swallowing;
    if (touches_) touches_->setSwallowing(swallowing);
}

std::optional<Vec2> Widget::toOwnSpace(const Vec2& world) const { return placeOn(*this, world); }

bool Widget::hitTest(const Vec2& world) const {
    const auto place = toOwnSpace(world);
    return place && Rect({}, getContentSize()).contains(*place);
}

bool Widget::canBeTouchedAt(const Vec2& world) const {
    if (!enabled_ || !isVisible()) return false;
    for (const Node* above = getParent(); above; above = above->getParent()) {
        const auto* widget = dynamic_cast<const Widget*>(above);
        if (!above->isVisible() || !above->showsChildrenAt(world) || (widget && !widget->enabled_)) return false;
    }
    return true;
}

bool Widget::onTouchBegan(Touch& touch, Event&) {
    if (!canBeTouchedAt(touch.location) || !hitTest(touch.location)) return false;
    const RefPtr<Widget> alive(this);
    pressed_ = true;
    fingerLost_ = false;
    touchBegan_ = touchMoved_ = touch.location;
    setHighlighted(true);
    if (propagating_) passToParent(TouchPhase::Began, *this, touch);
    notify(TouchPhase::Began);
    return true;
}

void Widget::onTouchMoved(Touch& touch, Event&) {
    if (!pressed_) return;
    const RefPtr<Widget> alive(this);
    touchMoved_ = touch.location;
    const bool inside = !fingerLost_ && hitTest(touch.location);
    if (inside != highlighted_) setHighlighted(inside);
    if (propagating_) passToParent(TouchPhase::Moved, *this, touch);
    notify(TouchPhase::Moved);
}

void Widget::onTouchEnded(Touch& touch, Event&) { finishTouch(touch, true); }

void Widget::onTouchCancelled(Touch& touch, Event&) { finishTouch(touch, false); }

void Widget::finishTouch(Touch& touch, bool lifted) {
    if (!std::exchange(pressed_, false)) return;
    const RefPtr<Widget> alive(this);
    touchEnded_ = touch.location;
    const bool clicked = lifted && !fingerLost_ && canBeTouchedAt(touch.location) && hitTest(touch.location);
    setHighlighted(false);
    if (propagating_) passToParent(lifted ? TouchPhase::Ended : TouchPhase::Cancelled, *this, touch);
    if (clicked) onClicked();
    notify(clicked ? TouchPhase::Ended : TouchPhase::Cancelled);
    const ClickCallback callback = clickCallback_;
    if (clicked && callback) callback(*this);
}

void Widget::loseFinger() {
    if (!pressed_ || fingerLost_) return;
    fingerLost_ = true;
    setHighlighted(false);
}

void Widget::dropFinger() {
    if (!std::exchange(pressed_, false)) return;
    setHighlighted(false);
    Touch touch{0, touchMoved_, touchMoved_, touchBegan_};
    if (propagating_) passToParent(TouchPhase::Cancelled, *this, touch);
}

void Widget::notify(TouchPhase phase) {
    // The call may well set another callback.
    const TouchCallback callback = touchCallback_;
    if (callback) callback(*this, phase);
}

void Widget::passToParent(TouchPhase phase, Widget& sender, Touch& touch) {
    for (Node* above = getParent(); above; above = above->getParent())
        if (auto* widget = dynamic_cast<Widget*>(above)) return widget->onChildTouched(phase, sender, touch);
}

void Widget::onChildTouched(TouchPhase phase, Widget& child, Touch& touch) {
    if (propagating_) passToParent(phase, child, touch);
}

void Widget::pause() {
    Node::pause();
    dropFinger();
}

void Widget::onExit() {
    dropFinger();
    Node::onExit();
}

// --- Size

void Widget::setSizeFromContent(bool fromContent) {
    sizeFromContent_ = fromContent;
    refreshSize();
}

void Widget::setContentSize(const Size& size) {
    givenSize_ = size;
    refreshSize();
}

void Widget::refreshSize() {
    const RefPtr<Widget> alive(this); // lists tell of the change
    const Size own = getOwnSize();
    const bool fromContent = own != Size() && (sizeFromContent_ || givenSize_ == Size());
    Node::setContentSize(fromContent ? own : givenSize_);
    fitContent();
}

void Widget::setProgramState(RefPtr<ProgramState> state) {
    for (const auto& look : getProtectedChildren()) look->setProgramState(state);
    Node::setProgramState(std::move(state));
}

// --- Clones

RefPtr<Widget> Widget::clone() const {
    auto copy = createEmptyClone();
    copy->copyFrom(*this);
    for (const auto& child : getChildren())
        if (const auto* widget = dynamic_cast<const Widget*>(child.get())) copy->addChild(widget->clone(), child->getLocalZ(), child->getTag());
    return copy;
}

void Widget::copyFrom(const Widget& other) {
    setName(other.getName());
    setTag(other.getTag());
    setLocalZ(other.getLocalZ());
    setGlobalZ(other.getGlobalZ());
    setSkinID(other.getSkinID());
    setCustomID(other.getCustomID());
    setTypeID(other.getTypeID());
    setIsUseResEars(other.isUseResEars());
    setIsAutoCreate(other.isAutoCreate());

    setPosition(other.getPosition());
    setAnchorPoint(other.getAnchorPoint());
    setScaleX(other.getScaleX());
    setScaleY(other.getScaleY());
    setRotationAngles(other.getRotationX(), other.getRotationY());
    setSkewX(other.getSkewX());
    setSkewY(other.getSkewY());
    setTilt(other.getTilt());

    setVisible(other.isVisible());
    setOpacity(other.getOpacity());
    setColor(other.getColor());
    setCascadeOpacity(other.isCascadeOpacity());
    setCascadeColor(other.isCascadeColor());
    setOpacityModifiesColor(other.isOpacityModifiesColor());
    setProgramState(RefPtr<ProgramState>(other.getProgramState()));

    sizeFromContent_ = other.sizeFromContent_;
    setContentSize(other.givenSize_);
    touchCallback_ = other.touchCallback_;
    clickCallback_ = other.clickCallback_;
    setPropagatingTouches(other.propagating_);
    setSwallowingTouches(other.swallowing_);
    setTouchEnabled(other.isTouchEnabled());
    setEnabled(other.enabled_);
    setBright(other.bright_);
    setBrightStyle(other.style_);
}

} // namespace engine
