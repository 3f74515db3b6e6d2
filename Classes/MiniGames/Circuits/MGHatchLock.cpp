#include "Classes/MiniGames/Circuits/MGHatchLock.h"

#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"

#include <algorithm>

using namespace sessions;

namespace {

const SceneLogic<MGHatchLock> hatchLock{"MG_HATCH_LOCK", {"DEFAULT"}};

} // namespace

// --- Opening

void MGHatchLock::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    param("catcher_radius").numberInto(catcherRadius_);
    param("rotate_speed").numberInto(rotateSpeed_);
    param("rotate_angle_threshold").numberInto(rotateAngleThreshold_);
    param("delay_between_sequence_sounds").numberInto(soundDelay_);
    param("skip_speed").numberInto(skipSpeed_);
    param("lock_final_anchor").numberInto(lockFinalAnchor_);
    initGears();
    playable_ = initLocks() && mainGear_ && rotateSpeed_ > 0;
    if (!playable_) return engine::logError("[MGHatchLock] the lock lacks a bolt, a fixed gear or a speed");
    handleNodes_ = {nodeOf("gear_handle"), nodeOf("gear_handle_sh")};
    listenToTouches("background", {
        .began = [this](Touch& touch) { return onTouchBegan(touch); },
        .moved = [this](Touch& touch) { onTouchMoved(touch); },
        .ended = [this](Touch&) { onTouchEnded(); },
        .swallows = false,
    });
    loadData();
    saveAllData();
    initAttachPoints();
    updateAttachedGear();
    checkGraph();
    if (!locks_[0].linked || !locks_[1].linked) returnLocksToInitState();
    enable("cr_handle");
}

void MGHatchLock::initGears() {
    if (!param("gears").is<BValue::Map>()) return;
    Vec2 shadowRatio;
    if (!param("shadow_offset_ratio_x").into(shadowRatio.x) || !param("shadow_offset_ratio_y").into(shadowRatio.y)) shadowRatio = {};
    gears_.reserve(param("gears").value().getValueMap().size());
    for (const auto& [key, value] : param("gears").value().getValueMap()) {
        Node* node = nodeOf("gear_" + key);
        if (!node) continue;
        const Setting entry(value);
        const auto named = [&](const char* part) { return nodeOf("gear_" + entry[part].valueOr<std::string>("")); };
        sGear& gear = gears_.emplace_back(sGear{node, named("silhouette"), named("shadow"), nodeOf("gear_" + key + "_zero")});
        entry["size"].into(gear.size);
        entry["touchable"].into(gear.touchable);
        entry["zero_zorder"].into(gear.zeroZOrder);
        entry["attach_zorder"].into(gear.attachZOrder);
        gear.degreePerTooth = 360.0f / static_cast<float>(std::max(entry["teeth_count"].valueOr(1), 1));
        gear.radius = node->getContentSize().height * std::abs(node->getScaleY()) / 2;
        gear.shadowOffset = shadowRatio * node->getBoundingBox().size.width;
        gear.lastPosition = node->getPosition();
        node->setLocalZ(gear.zeroZOrder);
        show(node, gear.shadow);
        if (key == "40_1") toothDepth_ = node->getContentSize().height / 4;
        if (key == "85") mainGear_ = &gear;
    }
}

bool MGHatchLock::initLocks() {
    for (sLock& lock : locks_) {
        lock.node = getChildByPath(nodeOf(lock.clip), lock.bolt);
        const auto gear = std::ranges::find(gears_, nodeOf(lock.gearName), &sGear::node);
        if (!lock.node || gear == gears_.end()) return false;
        lock.gear = &*gear;
    }
    // As far as the rim of the upper bolt's gear travels, in lengths of the bolt; both as wide as they lie there.
    float ratio = 0;
    param("unlock_ratio").numberInto(ratio);
    const sLock& upper = locks_[0];
    const float radius = upper.gear->node->getBoundingBox().size.width / 2, length = std::max(upper.node->getBoundingBox().size.width, 1.0f);
    anchorPerTooth_ = ratio * radius * engine::radians(upper.gear->degreePerTooth) / length;
    return anchorPerTooth_ > 0;
}

void MGHatchLock::initAttachPoints() {
    if (!param("gear_points").is<BValue::Map>()) return;
    for (const auto& [key, value] : param("gear_points").value().getValueMap()) {
        Node* node = nodeOf("gear_point_" + key);
        if (!node) continue;
        const Setting entry(value);
        sAttachPoint& point = attachPoints_.emplace_back(sAttachPoint{node, entry["max_size"].valueOr(0), entry["fin_size"].valueOr(staysEmpty)});
        for (int size = 0; size <= point.maxSize; ++size) entry["default_gear_degree"][std::to_string(size)].numberInto(point.defaultGearDegrees.emplace_back());
    }
}

void MGHatchLock::updateAttachedGear() {
    for (const sAttachPoint& point : attachPoints_)
        for (sGear& gear : gears_) {
            if (gear.lastPosition.distance(point.node->getPosition()) >= onTheSpot) continue;
            gear.attachPoint = &point;
            gear.node->setLocalZ(gear.attachZOrder);
        }
}

const MGHatchLock::sGear* MGHatchLock::getGearOn(const sAttachPoint& point) const {
    const auto gear = std::ranges::find(gears_, &point, &sGear::attachPoint);
    return gear == gears_.end() ? nullptr : &*gear;
}

// --- Saving

void MGHatchLock::loadData() {
    for (sGear& gear : gears_) {
        const std::string& name = gear.node->getName();
        if (saveDataInited) gear.lastPosition = loadPoint(name + "_lastPosition_x", name + "_lastPosition_y");
        gear.node->setPosition(gear.lastPosition);
        if (gear.shadow) gear.shadow->setPosition(gear.lastPosition + gear.shadowOffset);
        rotate(gear, saveDataInited ? profile().getSessionFloat(name + "_rotation", 0) : gear.node->getRotation());
    }
    for (const sLock& lock : locks_) lock.node->setAnchorPoint({profile().getSessionFloat(lock.saveKey, lockedAnchor), 0.5f});
}

void MGHatchLock::saveDataGear(const sGear& gear) const {
    const std::string& name = gear.node->getName();
    savePoint(name + "_lastPosition_x", name + "_lastPosition_y", gear.lastPosition);
    profile().setSessionFloat(name + "_rotation", gear.node->getRotation());
}

void MGHatchLock::saveAllData() const {
    for (const sGear& gear : gears_) saveDataGear(gear);
    for (const sLock& lock : locks_) profile().setSessionFloat(lock.saveKey, isAutoRotating_ ? lockedAnchor : lock.getAnchor());
    saveDataInited.set();
}

// --- The end

void MGHatchLock::runMGSkipBehavior() {
    sendUniqueMetrics(0);
    if (!playable_) return leaveMG();
    lockTouches();
    isBusy_ = true;
    stopRotateCogs();
    for (const sLock& lock : locks_) lock.node->setAnchorPoint({lockedAnchor, 0.5f});
    putGearsRight();
}

void MGHatchLock::putGearsRight() {
    for (sGear& gear : gears_)
        if (gear.touchable && gear.attachPoint && gear.attachPoint->finSize != gear.size) gear.attachPoint = nullptr;
    bool isAnyAttached = false, isAnyMoved = false;
    for (const sAttachPoint& point : attachPoints_) {
        if (point.finSize == staysEmpty || getGearOn(point)) continue;
        const auto gear = std::ranges::find_if(gears_, [&](const sGear& one) { return one.touchable && !one.attachPoint && one.size == point.finSize; });
        if (gear == gears_.end()) continue;
        gear->attachPoint = &point;
        flyByItself(*gear, point.node->getPosition(), gear->attachZOrder);
        isAnyAttached = true;
    }
    for (sGear& gear : gears_) {
        if (gear.attachPoint || !gear.homeNode || gear.lastPosition.distance(gear.homeNode->getPosition()) <= onTheSpot) continue;
        if (const sAttachPoint* point = closeAttachPoint(gear); point && !getGearOn(*point)) {
            gear.attachPoint = point;
            continue;
        }
        flyByItself(gear, gear.homeNode->getPosition(), gear.zeroZOrder);
        isAnyMoved = true;
    }
    playAnySound("MG_HATCH_GEAR_UP", 1, 3);
    if (isAnyAttached) runAfter(skipSpeed_, [this] { playAnySound("MG_HATCH_GEAR_ATTACH", 1, 3); });
    runAfter(isAnyAttached || isAnyMoved ? 2 : 0.3f, [this] { openByItself(); });
}

void MGHatchLock::openByItself() {
    for (const sGear& gear : gears_) {
        const float angle = gear.node->getRotation();
        if (gear.attachPoint) rotate(gear, angle + gears::remainShift(angle, gear.attachPoint->getDegree(gear.size), gear.degreePerTooth));
    }
    checkGraph();
    if (!locks_[0].linked || !locks_[1].linked) engine::logError("[MGHatchLock] the solution doesn't reach both bolts");
    runChain(opening, lockFinalAnchor_, [this] { runFinalSequence(); });
}

void MGHatchLock::runFinalSequence() {
    lockTouches();
    isBusy_ = true;
    // The finger is still on the handle.
    sendUniqueMetrics(1);
    if (!isMGSkipping() && std::ranges::any_of(gears_, [](const sGear& gear) { return gear.homeNode && !gear.attachPoint; })) achieve("ACH_SPARE_PARTS");
    MGCompleteFinishCondition();
    act(locks_[1].clip, "final");
    runAfter(act(locks_[0].clip, "final").seconds() + 1, leaving());
}

void MGHatchLock::sendUniqueMetrics(int unsavedTurns) {
    if (std::exchange(metricsSent_, true)) return;
    reportCount(eMetricType::MG_HATCH_LOCK_GEAR_COUNT, placeGearCounter);
    reportCount(eMetricType::MG_HATCH_LOCK_HANDLE_COUNT, handleMovedCounter + unsavedTurns);
}
