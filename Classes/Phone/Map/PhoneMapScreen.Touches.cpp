#include "Classes/Phone/Map/PhoneMapScreen.h"

#include "Classes/Nodes/QVMapLocationNode.h"
#include "Classes/Phone/PhoneViews.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Widget.h"

using namespace engine;
using namespace phone;

namespace {
constexpr const char* momentumKey = "PhoneMapScreen::updateScrollMomentum";
constexpr float momentumTick = 0.01f, velocityFactor = 0.6f, decay = 0.95f;
}

void PhoneMapScreen::setupTouchListeners() {
    touches_->setSwallowing(true);
    touches_->setEnabled(false);
    touches_->onBegan = [this](Touch& touch, Event&) { return onMapContainerTouchBegan(touch); };
    touches_->onMoved = [this](Touch& touch, Event&) { onMapContainerTouchMoved(touch); };
    touches_->onEnded = [this](Touch& touch, Event&) {
        if (scrolling_) onMapScreenScrollEnded();
        else if (!isTouchSpent_) onMapScreenTouchEnded(touch.location);
    };
    touches_->onCancelled = [this](Touch&, Event&) {
        if (scrolling_) onMapScreenScrollEnded();
    };
    Stage::get().events().add(touches_, *area_);

    zoomNode_->setZoomEventListenerNodeListener(this);
    zoomNode_->setZoomEventListenerNodeActive(false);
    zoomNode_->setContentSize(area_->getContentSize());
    addChild(zoomNode_, area_->getLocalZ() + 1000);
}

void PhoneMapScreen::setMapScreenTouchesEnable(bool enabled) {
    touches_->setEnabled(enabled);
    zoomNode_->setZoomEventListenerNodeActive(enabled);
    for (const auto& [level, data] : levels_) {
        if (data.button) data.button->setTouchEnabled(enabled);
        for (QVCatcherNode* arrow : data.arrows) arrow->setIsTouchEnabled(enabled);
        for (const auto& [sceneID, location] : data.locations) location->setLocationTouchEnabled(enabled);
    }
}

// --- Dragging

bool PhoneMapScreen::onMapContainerTouchBegan(const Touch& touch) {
    if (!isWorldPointInMapScreen(touch.location)) return false;
    scrolling_ = isTouchSpent_ = false;
    momentum_ = {};
    return true;
}

void PhoneMapScreen::onMapContainerTouchMoved(const Touch& touch) {
    if (isTouchSpent_ || !isWorldPointInMapScreen(touch.location)) return;
    legend_.close();
    scrolling_ = scrolling_ || touch.location.distance(touch.start) > ofScreenHeight(params_.scrollStartOffsetRelativeLimit);
    if (!scrolling_) return;

    const Vec2 delta = touch.delta();
    if (viewState_ == ZOOMED) {
        momentum_.velocity = delta * velocityFactor;
        // Put off by every move: a finger that rests before it is lifted flings nothing.
        schedule(momentumKey, [this](float seconds) { updateScrollMomentum(seconds); }, momentumTick, Scheduler::forever, 2 * momentumTick);
        return container_->setPosition(container_->getPosition() + clampMoveDeltaForLevelsContainerByBoundaries(delta));
    }
    const float off = getDeltaFromLevelCenterToScreenCenter(level_).y;
    const bool pastTheEnd = levels_.empty() || (level_ == levels_.rbegin()->first && off >= 0 && delta.y < 0) || (level_ == levels_.begin()->first && off <= 0 && delta.y > 0);
    container_->setPositionY(container_->getPositionY() + delta.y * (pastTheEnd ? 0.1f : 1));
}

void PhoneMapScreen::onMapScreenScrollEnded() {
    scrolling_ = false;
    if (viewState_ == ZOOMED) {
        momentum_.active = momentum_.velocity != Vec2();
        return handleNeedingOfLocationTweaking();
    }
    const Vec2 move = getOverviewPosition(level_) - container_->getPosition();
    if (move.length() > 1) runMove(ALIGN, move, 4, 0.2f);
}

void PhoneMapScreen::updateScrollMomentum(float seconds) {
    if (!momentum_.active) {
        momentum_ = {};
        return unschedule(momentumKey);
    }
    momentum_.ticks += seconds / momentumTick;
    const Vec2 step = clampMoveDeltaForLevelsContainerByBoundaries(momentum_.velocity * std::pow(decay, momentum_.ticks - 1));
    container_->setPosition(container_->getPosition() + step);
    if (std::abs(step.x) >= 2 || std::abs(step.y) >= 2) return;
    handleNeedingOfLocationTweaking();
    momentum_.active = false;
}

// Brings a location back into view when none is left: the one that the map is flung towards, or else the nearest.
void PhoneMapScreen::handleNeedingOfLocationTweaking() {
    if (isAnyLocationVisibleOnMapScreenInLevel(level_)) return;
    Vec2 probe = area_->convertToWorldSpace(center_);
    Nearest best = getNearestLocation(probe, level_), last = best;
    for (int step = 1; momentum_.active && best.location && best.distance > 0.1f && step < 100 && last.distance < 1e6f; ++step) {
        probe -= momentum_.velocity.normalized() * std::max(last.distance, 1.0f);
        last = getNearestLocation(probe, level_);
        if (last.distance < best.distance) best = last;
    }
    if (best.location) runMove(LOCATION_TWEAKING, center_ - placeOf(*best.location), 1, 0.35f);
}

// --- Taps and pinches

void PhoneMapScreen::onMapScreenTouchEnded(const Vec2& world) {
    legend_.close();
    if (viewState_ == ZOOMED) return handleNeedingOfLocationTweaking();
    const Nearest nearest = getNearestLocation(world, std::nullopt);
    if (!nearest.location) return;
    if (nearest.level != level_) {
        runMapLevelSelectAction(nearest.level);
        return reportNavigation(MAP_TAP);
    }
    locationToZoom_ = nearest.location;
    switchMapViewStateTo(ZOOMED);
    report(eMetricType::PHONE_MAP_ZOOMIN_START);
}

void PhoneMapScreen::onZoomEventCatched(const Vec2& focus, float amount) {
    const bool zoomsIn = viewState_ == OVERVIEW;
    if ((zoomsIn ? amount : -amount) < 0.05f) return; // one notch of the wheel is enough
    if (zoomsIn) locationToZoom_ = getNearestLocation(focus, level_).location;
    switchMapViewStateTo(zoomsIn ? ZOOMED : OVERVIEW);
    legend_.close();
    report(zoomsIn ? eMetricType::PHONE_MAP_ZOOMIN_START : eMetricType::PHONE_MAP_ZOOMOUT_START);
}

void PhoneMapScreen::onLevelButtonClicked(eLevel level) {
    playSpecSound(SSG_GUI, "PHONE_TAP");
    legend_.close();
    if (level != level_) reportNavigation(LEVEL_BUTTON);
    if (level != level_ || viewState_ == ZOOMED) runMapLevelSelectAction(level);
}

// --- Stairs

QVMapLocationNode* PhoneMapScreen::getStairsDestination(const QVCatcherNode& arrow, const Touch& touch) const {
    const bool isTap = touch.location.distance(touch.start) < ofScreenHeight(params_.scrollStartOffsetRelativeLimit);
    return viewState_ == ZOOMED && isTap && arrow.isVisibleWithAncestors() && isWorldPointInMapScreen(touch.location) ? findLocation(arrow.getCustomID()) : nullptr;
}

void PhoneMapScreen::onQVCatcherNodeTouchBegan(QVCatcherNode* arrow, eQVCatcherType, Touch* touch, Event*) {
    if (getStairsDestination(*arrow, *touch)) playSpecSound(SSG_GUI, "PHONE_TAP");
}

// The destination comes to lie a little beyond the middle.
void PhoneMapScreen::onQVCatcherNodeTouchEnded(QVCatcherNode* arrow, eQVCatcherType, Touch* touch, Event*) {
    const QVMapLocationNode* destination = getStairsDestination(*arrow, *touch);
    if (!destination) return;
    const float y = placeOf(*destination).y;
    runMove(STAIRS_TRANSITION, {0, center_.y * (y > center_.y ? 0.65f : 1.35f) - y}, 0.5f, 0.2f);
}
