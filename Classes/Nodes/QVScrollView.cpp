#include "Classes/Nodes/QVScrollView.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Resources/SessionCreators.h"
#include "engine/actions/Easing.h"

#include <cmath>

using engine::Vec2;

namespace {

const SessionNode<QVScrollView> scrollViewNode{"QV_SCROLLVIEW"};

} // namespace

void QVScrollView::onNodeSetup() {
    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    accelerationRate_ = std::max(tuning.qvScrollViewAccelerationRate, 0.0f);
    maxAcceleration_ = std::max(tuning.qvScrollViewMaxAcceleration, 0.0f);
    decelerationTime_ = std::max(tuning.qvScrollViewDecelerationTime, 0.0f);
    if (tuning.qvScrollViewTouchTimeThreshold > 0) setTouchTotalTimeThreshold(tuning.qvScrollViewTouchTimeThreshold);
}

// --- Flicks

void QVScrollView::handleMoveLogic(engine::Touch& touch) {
    if (isPressed()) flung_ = false;
    ScrollView::handleMoveLogic(touch);
}

void QVScrollView::startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity) {
    if (std::exchange(flung_, true)) return;
    startAutoScroll(delta * (boost_ + 1), calculateAutoScrollTimeByInitialSpeed(initialVelocity.length()), true);
    startBoost_ = boost_ = std::min(maxAcceleration_, boost_ + accelerationRate_);
    boostTimeLeft_ = decelerationTime_;
}

float QVScrollView::calculateAutoScrollTimeByInitialSpeed(float speed) const { return std::sqrt(std::sqrt(speed / 5)); }

void QVScrollView::update(float seconds) {
    updateShadowsOpacity();
    if (boostTimeLeft_ > 0) {
        boostTimeLeft_ = std::max(boostTimeLeft_ - seconds, 0.0f);
        boost_ = startBoost_ * static_cast<float>(engine::Curve(engine::Ease::QuinticOut)(boostTimeLeft_ / decelerationTime_));
    }
    ScrollView::update(seconds);
}

// --- Shadows

void QVScrollView::updateShadowsOpacity() {
    if (!upperShadow_ || !bottomShadow_) return;
    const float height = getContentSize().height, fullAt = height / shadingCoefficient_;
    const float range = std::max(getInnerContainerSize().height - height, 0.0f);
    const float fromTop = std::clamp(range + getInnerContainerPosition().y, 0.0f, range);
    const auto opacityAt = [&](float distance) { return static_cast<uint8_t>(distance < fullAt ? distance / fullAt * 255 : 255); };
    upperShadow_->setOpacity(opacityAt(fromTop));
    bottomShadow_->setOpacity(opacityAt(range - fromTop));
}
