#include "Classes/MiniGames/Circuits/MGHatchLock.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"

#include <algorithm>

using namespace sessions;

// --- The chain. Gears that grip each other turn by the same number of teeth.

std::vector<int> MGHatchLock::drive(const sGear& driver) const {
    std::vector<gears::Wheel> wheels;
    for (const sGear& gear : gears_) wheels.push_back(gear.getWheel());
    return gears::drive(wheels, static_cast<size_t>(&driver - gears_.data()), toothDepth_);
}

void MGHatchLock::checkGraph() {
    const std::vector<int> senses = drive(*mainGear_);
    for (size_t i = 0; i < gears_.size(); ++i) gears_[i].sense = senses[i];
    for (sLock& lock : locks_) {
        lock.linked = lock.gear->sense != 0;
        if (lock.linked) lock.sense = lock.gear->sense;
    }
}

void MGHatchLock::rotate(const sGear& gear, float angle) const {
    const bool isMain = &gear == mainGear_;
    for (Node* node : {gear.node, gear.shadow, isMain ? handleNodes_[0] : nullptr, isMain ? handleNodes_[1] : nullptr})
        if (node) node->setRotation(angle);
}

void MGHatchLock::turnChain(float teeth) {
    for (const sGear& gear : gears_)
        if (gear.sense != 0) rotate(gear, gear.node->getRotation() + teeth * gear.degreePerTooth * static_cast<float>(gear.sense));
}

// Each gear to its own rest, so that one put on later fits between its teeth.
void MGHatchLock::alignChain() {
    every("TURNING", 0, [this](float seconds) {
        constexpr float mainGearZeroAngle = 9;
        bool isAligned = true;
        for (const sGear& gear : gears_) {
            if (!gear.getWheel().placed) continue;
            const float rest = &gear == mainGear_ ? mainGearZeroAngle : gear.attachPoint ? gear.attachPoint->getDegree(gear.size) : 0;
            const float way = gears::remainShift(gear.node->getRotation(), rest, gear.degreePerTooth), reach = rotateSpeed_ * gear.degreePerTooth * seconds;
            rotate(gear, gear.node->getRotation() + std::clamp(way, -reach, reach));
            isAligned &= std::abs(way) <= reach;
        }
        if (!isAligned) return;
        stopRotateCogs();
        saveAllData();
    });
}

void MGHatchLock::stopRotateCogs() {
    stopTimer("TURNING");
    isAutoRotating_ = false;
}

// The chain turns by itself, and the bolts slide with it, until both stand at the anchor.
void MGHatchLock::runChain(int direction, float endAnchor, Sequel sequel) {
    isAutoRotating_ = true;
    every("TURNING", 0, [=, this](float seconds) {
        constexpr float loopDelayFactor = 1.1f;
        const float teeth = rotateSpeed_ * seconds, reach = teeth * anchorPerTooth_;
        turnChain(teeth * static_cast<float>(direction));
        playTurnSound(soundDelay_ * loopDelayFactor);
        bool isThere = true;
        for (const sLock& lock : locks_) {
            const float way = endAnchor - lock.getAnchor();
            lock.node->setAnchorPoint({lock.getAnchor() + std::clamp(way, -reach, reach), 0.5f});
            isThere &= std::abs(way) <= reach;
        }
        if (!isThere) return;
        const Sequel next = sequel;
        stopRotateCogs();
        next();
    });
}

void MGHatchLock::playTurnSound(float interval) {
    if (isTimerRunning("TICK")) return;
    playAnySound("MG_HATCH_TICK", 1, 5);
    onceAfter("TICK", interval, [] {});
}

// --- The handle

bool MGHatchLock::isHandleFree(const QVCatcherNode* catcher) const { return playable_ && catcher->checkCatcherName("cr_handle") && !isBusy_ && !isAutoRotating_; }

void MGHatchLock::onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event*) {
    lastHandlePoint_ = getSession()->convertToNodeSpace(touch->location);
    if (isHandleFree(catcher)) dismissHint();
}

void MGHatchLock::onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (!isHandleFree(catcher) || draggedGear_) return;
    const Vec2 point = getSession()->convertToNodeSpace(touch->location);
    const Vec2 from = lastHandlePoint_ - mainGear_->lastPosition, to = point - mainGear_->lastPosition;
    const float anticlockwise = engine::degrees(std::atan2(from.cross(to), from.dot(to)));
    if (std::abs(anticlockwise) < rotateAngleThreshold_) return;
    lastHandlePoint_ = point;
    handleMoved_ = true;
    dismissHint();
    stopRotateCogs();
    checkGraph();
    const float mostTeeth = rotateSpeed_ / 60, teeth = std::clamp(-anticlockwise / mainGear_->degreePerTooth, -mostTeeth, mostTeeth);
    turnChain(teeth);
    playTurnSound(soundDelay_);
    shiftLocks(teeth);
}

void MGHatchLock::onHandleReleased() {
    if (!std::exchange(handleMoved_, false)) return;
    if (!isBusy_ && !isAutoRotating_) {
        alignChain();
        if (locks_[0].linked != locks_[1].linked) returnLocksToInitState();
    }
    handleMovedCounter.set(handleMovedCounter + 1);
    saveAllData();
}

// --- The bolts

void MGHatchLock::shiftLocks(float teeth) {
    const auto driven = std::ranges::find(locks_, true, &sLock::linked);
    if (driven == locks_.end()) return;
    const float anchor = driven->getAnchor() + teeth * anchorPerTooth_;
    for (const sLock& lock : locks_)
        if (lock.linked) lock.node->setAnchorPoint({std::min(std::max(anchor, lockFinalAnchor_), lockedAnchor), 0.5f});
    if (anchor > lockedAnchor) return springBack();
    if (anchor >= lockFinalAnchor_) return;
    if (locks_[0].linked && locks_[1].linked) return runFinalSequence();
    lockTouches();
    returnLocksToInitState();
}

void MGHatchLock::springBack() {
    isBusy_ = true;
    playSound("MG_HATCH_CANT_TURN");
    act(handleNodes_[1], "return");
    act(handleNodes_[0], "return").locked().then([this] {
        isBusy_ = false;
        alignChain();
        showHint("BB_17_MG_1");
    });
}

// A bolt that slides back turns whatever still hangs on its gear.
void MGHatchLock::returnLocksToInitState() {
    int openLocks = 0;
    for (const sLock& lock : locks_) openLocks += lock.getAnchor() < lockedAnchor - FLT_EPSILON;
    if (openLocks == 0) return unlockTouches();
    for (sGear& gear : gears_) gear.sense = 0;
    for (const sLock& lock : locks_) {
        if (lock.getAnchor() >= lockedAnchor - FLT_EPSILON || lock.gear->sense != 0) continue;
        const std::vector<int> senses = drive(*lock.gear);
        for (size_t i = 0; i < gears_.size(); ++i) gears_[i].sense += senses[i] * lock.sense;
    }
    runChain(closing, lockedAnchor, [this, openLocks] {
        unlockTouches();
        saveAllData();
        alignChain();
        if (openLocks == 1) showHint("BB_17_MG_2");
    });
    saveAllData();
}

void MGHatchLock::showHint(Name textID) {
    showIdleBBT(textID);
    isHintShown_ = true;
}

void MGHatchLock::dismissHint() {
    if (std::exchange(isHintShown_, false) && hud()) hud()->skipCurrentBBT();
}
