#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"

#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float ballGlideSeconds = 0.15f, listFollowSeconds = 0.3f;
constexpr float creepMargin = 12; // percent from each end
constexpr std::string_view creepKey = "UPDATE_SLIDER_POS";

} // namespace

void SliderWithMoveLimiter::setScrollView(VerticalContentReplacementScrollview* list) { list_ = list; }

// --- The ball's way

int SliderWithMoveLimiter::getOffsetPercent(float percent) const {
    percent = std::clamp(percent, 0.0f, 100.0f); // a list that is pulled past its end has more to say
    return static_cast<int>(limit_ == 0 ? percent : 50 - (50 - percent) * limit_);
}

int SliderWithMoveLimiter::getOriginalPercent() const {
    return limit_ == 0 ? getPercent() : 50 - static_cast<int>(static_cast<float>(50 - getPercent()) / limit_ + 0.5f);
}

void SliderWithMoveLimiter::updateCorrectPercentCoef() {
    const float bar = getContentSize().width;
    limit_ = bar > 0 ? (bar - getLook(Ball)->getContentSize().width) / bar : 0;
}

void SliderWithMoveLimiter::setContentSize(const engine::Size& size) {
    Slider::setContentSize(size);
    updateCorrectPercentCoef();
    setOffsetPercent(0);
}

// --- Fingers

bool SliderWithMoveLimiter::onTouchBegan(engine::Touch& touch, engine::Event& event) {
    if (!Widget::onTouchBegan(touch, event)) return false;
    touched_ = scrollMaster_ = true;
    if (list_) list_->setAsScrollMaster(false);
    followFinger(touch.location);
    notifySlider(engine::SliderEvent::BallPressed);
    return true;
}

void SliderWithMoveLimiter::onTouchMoved(engine::Touch& touch, engine::Event&) {
    if (!touched_) return;
    noteTouchMoved(touch);
    followFinger(touch.location);
    notifySlider(engine::SliderEvent::PercentChanged);
}

void SliderWithMoveLimiter::onTouchEnded(engine::Touch& touch, engine::Event& event) {
    touched_ = false;
    Slider::onTouchEnded(touch, event);
}

void SliderWithMoveLimiter::onTouchCancelled(engine::Touch& touch, engine::Event& event) {
    touched_ = false;
    Slider::onTouchCancelled(touch, event);
}

void SliderWithMoveLimiter::dropFinger() {
    touched_ = false;
    Slider::dropFinger();
}

void SliderWithMoveLimiter::followFinger(const engine::Vec2& world) {
    const float percent = std::clamp(getPercentAt(world), 0.0f, static_cast<float>(getMaxPercent()));
    if (list_) list_->scrollToPercentVertical(std::round(percent), listFollowSeconds, true);
    startAutoScroll(getOffsetPercent(percent), ballGlideSeconds);
}

// --- Gliding

void SliderWithMoveLimiter::onEnter() {
    Slider::onEnter();
    scheduleUpdate();
}

void SliderWithMoveLimiter::update(float seconds) {
    if (gliding_) processAutoScrolling(seconds);
}

void SliderWithMoveLimiter::startAutoScroll(int target, float seconds) {
    gliding_ = true;
    glideStart_ = getPercent();
    glideTarget_ = target;
    glideSeconds_ = seconds;
    glideElapsed_ = 0;
}

void SliderWithMoveLimiter::processAutoScrolling(float seconds) {
    glideElapsed_ += seconds;
    const float progress = glideElapsed_ < glideSeconds_ ? glideElapsed_ / glideSeconds_ : 1;
    setPercent(static_cast<int>(std::lerp(static_cast<float>(glideStart_), static_cast<float>(glideTarget_), progress) + 0.5f));
    if (progress == 1 && !touched_) gliding_ = false;
    notifySlider(engine::SliderEvent::PercentChanged);
}

// --- Creeping

// Once a frame: every step is rounded to a whole percent, so that more steps would make it faster.
void SliderWithMoveLimiter::startAutoMoveSlider(float target, float seconds) {
    const auto start = static_cast<float>(getPercent());
    schedule(creepKey, [=, this](float step) { updateSliderPosition(start, target, seconds > 0 ? step / seconds : 1); });
}

void SliderWithMoveLimiter::stopAutoMoveSlider() { unschedule(creepKey); }

void SliderWithMoveLimiter::updateSliderPosition(float start, float target, float share) {
    const auto percent = static_cast<float>(getPercent());
    const float step = (std::abs(target - start) + creepMargin) * share;
    if (start > target && target <= percent) setPercent(static_cast<int>(std::max(std::floor(percent - step), creepMargin)));
    if (start < target && target > percent) setPercent(static_cast<int>(std::min(std::ceil(percent + step), 100 - creepMargin)));
}
