/*
 * Holds a whole number from 0 up to a maximum and shows it as a bar filled up to a ball. A touch
 * goes through moveTo, which turns its place into a value and hands it to setPercent; fitContent
 * then lays out the bar, the fill and the balls from that value. Which of the three balls is seen
 * depends on the press state, through showBall. Only moves by finger are told to the callback.
 */
#include "engine/ui/Slider.h"

#include "engine/ui/Look.h"

#include <cmath>

namespace engine {

bool Slider::init() {
    // They are made before anything else because getOwnSize and fitContent use them without a null
    // check.
    for (auto& look : looks_) look = makeLook();
    if (!Widget::init()) return false;
    for (const auto& look : looks_) addProtectedChild(look, lookZ);
    setScale9Enabled(true);
    showBall(Ball, 1);
    setTouchEnabled(true);
    return true;
}

bool Slider::setPicture(Look look, const Picture& picture) {
    const bool shown = picture.showOn(*looks_[look]);
    refreshSize();
    // showBall chooses by which pictures exist, so a new picture can change the choice.
    refreshPressState();
    return shown;
}

void Slider::setScale9Enabled(bool enabled) {
    looks_[Bar]->setScale9Enabled(enabled);
    looks_[Progress]->setScale9Enabled(enabled);
    setSizeFromContent(!enabled);
}

void Slider::setPercent(int percent) {
    percent_ = std::clamp(percent, 0, maxPercent_);
    fitContent();
}

void Slider::setMaxPercent(int percent) {
    maxPercent_ = std::max(percent, 1);
    // A lowered maximum pulls the value along: 80 of 100 becomes 50 after setMaxPercent(50). The
    // maximum is at least 1, as fitContent divides by it.
    setPercent(percent_);
}

float Slider::getPercentAt(const Vec2& world) const {
    const auto place = toOwnSpace(world);
    const float width = getContentSize().width;
    // With a width of 200 and a maximum of 100, x = 50 gives 25 and x = 250 gives 125. Where no
    // place can be worked out, the present value comes back and the ball stays put.
    return place && width > 0 ? place->x / width * static_cast<float>(maxPercent_) : static_cast<float>(percent_);
}

void Slider::fitContent() {
    const Size& size = getContentSize();
    const float share = static_cast<float>(percent_) / static_cast<float>(maxPercent_);
    fill(*looks_[Bar], size);
    showShare(*looks_[Progress], size, share);
    for (const Look ball : {Ball, BallPressed, BallDisabled}) looks_[ball]->setPosition({size.width * share, size.height / 2});
}

void Slider::showBall(Look look, float zoom) {
    const Look shown = hasPicture(look) ? look : Ball;
    for (const Look ball : {Ball, BallPressed, BallDisabled}) {
        looks_[ball]->setVisible(ball == shown);
        looks_[ball]->setScale(zoom);
    }
    const bool grey = look == BallDisabled && shown == Ball;
    looks_[Ball]->setState(grey ? Scale9Sprite::State::Grey : Scale9Sprite::State::Normal);
}

// --- Fingers

bool Slider::hitTest(const Vec2& world) const {
    if (Widget::hitTest(world)) return true;
    const auto place = toOwnSpace(world);
    return place && looks_[Ball]->getBoundingBox().contains(*place);
}

bool Slider::onTouchBegan(Touch& touch, Event& event) {
    if (!Widget::onTouchBegan(touch, event)) return false;
    notifySlider(SliderEvent::BallPressed);
    moveTo(touch.location);
    return true;
}

void Slider::onTouchMoved(Touch& touch, Event& event) {
    Widget::onTouchMoved(touch, event);
    if (isEnabled()) moveTo(touch.location);
}

void Slider::moveTo(const Vec2& world) {
    const int before = percent_;
    // Clamped before it is rounded, so a finger far beyond the bar gives an end value, and 24.6
    // gives 25.
    setPercent(static_cast<int>(std::lround(std::clamp(getPercentAt(world), 0.0f, static_cast<float>(maxPercent_)))));
    if (percent_ != before) notifySlider(SliderEvent::PercentChanged);
}

void Slider::notifySlider(SliderEvent event) {
    // A copy is called, since the handler may set another callback and so destroy the one that is
    // running.
    const EventCallback callback = callback_;
    if (callback) callback(*this, event);
}

void Slider::copyFrom(const Widget& other) {
    const auto& slider = static_cast<const Slider&>(other);
    for (size_t i = 0; i < looks_.size(); ++i) copyLook(*looks_[i], *slider.looks_[i]);
    callback_ = slider.callback_;
    maxPercent_ = slider.maxPercent_;
    percent_ = slider.percent_;
    zoomScale_ = slider.zoomScale_;
    Widget::copyFrom(other);
    refreshPressState();
}

} // namespace engine
