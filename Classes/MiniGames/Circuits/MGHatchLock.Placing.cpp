#include "Classes/MiniGames/Circuits/MGHatchLock.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"

#include <algorithm>
#include <climits>

using namespace sessions;

namespace {

constexpr engine::Color3 fitting{245, 230, 200}, refused{215, 110, 75}, gripping{125, 190, 120};

void previewGear(const MGHatchLock::sGear& gear, const engine::Vec2& place, float angle, int zOrder, const engine::Color3& color) {
    if (!gear.silhouette) return;
    gear.silhouette->setVisible(true);
    gear.silhouette->setOpacity(204);
    gear.silhouette->setColor(color);
    gear.silhouette->setPosition(place);
    gear.silhouette->setRotation(angle);
    gear.silhouette->setLocalZ(zOrder);
}

} // namespace

const MGHatchLock::sAttachPoint* MGHatchLock::closeAttachPoint(const sGear& gear) const {
    const auto distance = [&](const sAttachPoint& point) { return point.node->getPosition().distance(gear.node->getPosition()); };
    const auto nearest = std::ranges::min_element(attachPoints_, {}, distance);
    return nearest != attachPoints_.end() && distance(*nearest) < gear.radius + catcherRadius_ ? &*nearest : nullptr;
}

bool MGHatchLock::onTouchBegan(const Touch& touch) {
    const Vec2 place = getSession()->convertToNodeSpace(touch.location);
    sGear* picked = nullptr;
    for (sGear& gear : gears_)
        if (gear.touchable && gear.node->getPosition().distance(place) <= gear.radius && gear.zeroZOrder > (picked ? picked->zeroZOrder : 0)) picked = &gear;
    if (!picked || isBusy_ || (isAutoRotating_ && picked->sense != 0)) return false;

    draggedGear_ = picked;
    picked->attachPoint = nullptr;
    picked->sense = 0;
    picked->node->stopAllActionsByTag(landingTag);
    picked->node->setLocalZ(INT_MAX);
    act(picked->node, "up");
    playAnySound("MG_HATCH_GEAR_UP", 1, 3);
    dismissHint();
    if (!isAutoRotating_) {
        checkGraph();
        if (!locks_[0].linked || !locks_[1].linked) returnLocksToInitState();
    }
    onTouchMoved(touch);
    return true;
}

// Up and to the left, where the finger doesn't hide it.
void MGHatchLock::onTouchMoved(const Touch& touch) {
    if (!draggedGear_) return;
    const Vec2 half = middleOf(draggedGear_->node->getContentSize());
    draggedGear_->node->setPosition(getSession()->convertToNodeSpace(touch.location) + Vec2(-half.x, half.y));
    showSilhouette();
}

// By a loose gear in the way, or by teeth that are moving.
bool MGHatchLock::isDropBlocked(const sAttachPoint& point) const {
    const gears::Wheel dropped{point.node->getPosition(), draggedGear_->radius};
    return std::ranges::any_of(gears_, [&](const sGear& gear) {
        const gears::Wheel wheel = gear.getWheel();
        if (!wheel.placed) return false;
        return (gear.touchable && gear.homeNode && gears::collides(wheel, dropped, toothDepth_)) ||
               (isAutoRotating_ && gear.sense != 0 && gears::meshes(wheel, dropped, toothDepth_));
    });
}

void MGHatchLock::offAllSilhouettes() {
    for (const sGear& gear : gears_) hide(gear.silhouette);
}

void MGHatchLock::showSilhouette() {
    offAllSilhouettes();
    const sGear& dragged = *draggedGear_;
    const sAttachPoint* point = closeAttachPoint(dragged);
    if (!point) return;
    if (const sGear* occupant = getGearOn(*point)) return previewGear(*occupant, occupant->lastPosition, occupant->node->getRotation(), 1000, refused);
    const Vec2 place = point->node->getPosition();
    const bool fits = point->maxSize >= dragged.size && !isDropBlocked(*point);
    previewGear(dragged, place, point->getDegree(dragged.size), 1001, fits ? fitting : refused);
    for (const sGear& gear : gears_)
        if (fits && gear.getWheel().placed && gears::meshes(gear.getWheel(), {place, dragged.radius}, toothDepth_))
            previewGear(gear, gear.lastPosition, gear.node->getRotation(), std::min(gear.node->getLocalZ(), INT_MAX - 2) + 1, gripping);
}

void MGHatchLock::onTouchEnded() {
    if (!draggedGear_) return;
    sGear& gear = *draggedGear_;
    offAllSilhouettes();
    const sAttachPoint* point = closeAttachPoint(gear);
    const bool isPlaced = point && point->maxSize >= gear.size && !getGearOn(*point) && !isDropBlocked(*point);
    if (isPlaced && point->node->getPosition().distance(gear.lastPosition) >= onTheSpot) playAnySound("MG_HATCH_GEAR_ATTACH", 1, 3);
    else playAnySound("MG_HATCH_GEAR_BACK", 1, 2);
    if (isPlaced) {
        gear.attachPoint = point;
        rotate(gear, point->getDegree(gear.size));
        moveToDest(gear, point->node->getPosition(), gear.attachZOrder);
        placeGearCounter.set(placeGearCounter + 1);
    } else {
        moveToDest(gear, (gear.homeNode ? gear.homeNode : gear.node)->getPosition(), gear.zeroZOrder);
    }
    saveDataGear(gear);
    draggedGear_ = nullptr;
}

// Its shadow waits for it there.
void MGHatchLock::moveToDest(sGear& gear, const Vec2& place, int zOrder) {
    constexpr float speed = 10000;
    gear.lastPosition = place;
    if (gear.shadow) gear.shadow->setPosition(place + gear.shadowOffset);
    const float seconds = place.distance(gear.node->getPosition()) / speed;
    gear.node->runAction(engine::sequence(engine::moveTo(seconds, place), engine::callWithNode([this, zOrder](Node& node) {
        const auto settle = engine::callWithNode([zOrder](Node& landed) { landed.setLocalZ(zOrder); });
        node.runAction(engine::sequence(engine::delay(act(&node, "down").seconds()), settle))->setTag(landingTag);
    })))->setTag(landingTag);
}

// In a skip, above all others, and turned to its teeth only on arrival.
void MGHatchLock::flyByItself(sGear& gear, const Vec2& place, int zOrder) {
    gear.lastPosition = place;
    gear.node->setLocalZ(INT_MAX - 1);
    hide(gear.shadow);
    if (gear.shadow) gear.shadow->setPosition(place + gear.shadowOffset);
    gear.node->runAction(engine::sequence(engine::moveTo(skipSpeed_, place), engine::call([this, &gear, zOrder] {
        if (gear.attachPoint) rotate(gear, gear.attachPoint->getDegree(gear.size));
        gear.node->setLocalZ(zOrder);
        show(gear.shadow);
    })));
}
