#include "Classes/MiniGames/Arcade/MGKatSuitcase.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"

#include <algorithm>
#include <cfloat>

using namespace engine;

namespace {

constexpr size_t coilsOfASpring = 7;

// More than 60 degrees from level.
bool isSteep(const Vec2& way) { return std::abs(way.y) > std::abs(way.x) / 0.57735026f; }

} // namespace

// --- Opening

void MGKatSuitcase::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    lock_ = shown("lock");
    lockpick_ = nodeOf("lock/lockpick");
    pinsBlock_ = nodeOf("lock/pins_block");
    if (lockpick_ && pinsBlock_) {
        initMGParams();
        initPinsData();
    }
    if (isPlayable()) {
        helpPointer_ = NodeHelper::getChild<QVTutorialArrow>("help_1", lock_);
        lockpickContact_ = getGraphPoints(lockpick_, "CONTACT");
        loadMGState();
        listenToTouches("touch_layer", {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                                        .moved = [this](Touch& touch) { onTouchMoved(touch); },
                                        .ended = [this](Touch&) { onTouchEnded(false); },
                                        .cancelled = [this](Touch&) { onTouchEnded(true); }});
        setIsTouchLock(false);
    } else {
        logError("[MGKatSuitcase] the lock of %s can't be picked", sceneID.c_str());
    }
    // A skip that was paid and left goes on.
    onIsSkipMGQuestionDialogFinishClosing();
}

void MGKatSuitcase::initMGParams() {
    setting("secret_sequence").into(secretSequence_);
    setting("pins").into(pinsCount_);
    setting("pins_drop_max_time").into(pinsDropMaxTime_);
    setting("lockpick_fix_anchors").into(lockpickFixAnchors_);
    setting("lockpick_rotate_time").into(lockpickRotateTime_);
    setting("skip_lockpick_rotate_time").into(skipLockpickRotateTime_);
    setting("skip_lockpick_move_time").into(skipLockpickMoveTime_);
    setting("next_help_pointer_animation_delay").into(nextHelpPointerAnimationDelay_);
    setting("win_light_animation_time").into(winLightAnimationTime_);
    setting("gravity_factor").into(gravityFactor_);
    setting("spring_compression").into(springCompression_);
    setting("spring_max_rotate").into(springMaxRotate_);
    setting("align_highlights").into(alignHighlights_);
    checkSensitive_ = lengthForScreen(setting("check_sensitive"), checkSensitive_);
    pickSensitive_ = lengthForScreen(setting("pick_sensitive"), pickSensitive_);

    std::vector<float> lines;
    setting("pin_movement_interval").into(lines);
    lines.resize(2);
    restLine_ = lines[0] * pinsBlock_->getContentSize().height;
    topLine_ = lines[1] * pinsBlock_->getContentSize().height;
}

void MGKatSuitcase::initPinsData() {
    for (int number = 1; number <= pinsCount_; ++number) {
        Node* node = pinsBlock_->getChildByName("pin_" + std::to_string(number));
        if (!node) continue;
        sPinData& pin = pins_.emplace_back(sPinData{node, getGraphPoints(node, "CONTACT"), {}});
        for (Vec2& point : pin.contact) point = convertPoint(point, *node, *pinsBlock_);

        auto* coil = NodeHelper::getChild<Sprite>("spring_box|spring", node);
        if (!coil) continue;
        pin.springs.push_back(coil);
        while (pin.springs.size() < coilsOfASpring) {
            const auto copy = NodeHelper::copyNode(coil, std::to_string(pin.springs.size()), false);
            coil->getParent()->addChild(copy);
            pin.springs.push_back(copy.get());
        }
    }
}

bool MGKatSuitcase::isPlayable() const {
    const auto isPin = [this](int number) { return number >= 1 && static_cast<size_t>(number) <= pins_.size(); };
    const std::vector<float>& anchors = lockpickFixAnchors_;
    return !secretSequence_.empty() && std::ranges::all_of(secretSequence_, isPin) && highestSetPosition() > 0 &&
           anchors.size() >= std::max<size_t>(pins_.size(), 2) && anchors[0] > anchors[1] && anchors[0] > anchors.back() &&
           lockpickRotateTime_.size() >= 2 && skipLockpickRotateTime_.size() >= 2;
}

void MGKatSuitcase::loadMGState() {
    secretIndex_ = std::min(static_cast<size_t>(std::max(savedSecretIndex.get(), 0)), secretSequence_.size() - 1);
    for (size_t place = 0; place < secretSequence_.size(); ++place) {
        sPinData& pin = pins_[static_cast<size_t>(secretSequence_[place] - 1)];
        setPinFixed(pin, place < secretIndex_);
        placePin(pin, pin.fixed ? topFor(pin) : restLine_);
    }
}

void MGKatSuitcase::setSecretIndex(size_t index) {
    secretIndex_ = index;
    savedSecretIndex.set(static_cast<int>(index));
}

// --- Gestures

bool MGKatSuitcase::onTouchBegan(const Touch& touch) {
    if (touchLocked_) return false;
    stopHelpPointer();
    gestureOrigin_ = touch.location;
    gestureState_ = GESTURE_TOUCHED;
    return true;
}

void MGKatSuitcase::onTouchMoved(const Touch& touch) {
    if (touchLocked_ || isGameWin()) return;
    readGesture(touch);
    if (gestureState_ == GESTURE_LIFT) liftBy(touch);
    else if (gestureState_ == GESTURE_SLIDE) lockpickMove(touch);
}

void MGKatSuitcase::readGesture(const Touch& touch) {
    const Vec2 way = touch.location - gestureOrigin_, step = touch.delta();
    if (gestureState_ == GESTURE_TOUCHED && way.length() > pickSensitive_) gestureState_ = GESTURE_UNDECIDED;
    if (gestureState_ == GESTURE_UNDECIDED && way.length() > checkSensitive_) return beginGesture(way);

    const bool changes = gestureState_ == GESTURE_LIFT ? way.y * liftDirection_ < 0 && !isSteep(step) : gestureState_ == GESTURE_SLIDE && isSteep(step);
    if (!changes || step.length() <= checkSensitive_) return;
    gestureOrigin_ = touch.previous;
    beginGesture(step);
}

void MGKatSuitcase::beginGesture(const Vec2& way) {
    gestureState_ = isSteep(way) ? GESTURE_LIFT : GESTURE_SLIDE;
    liftDirection_ = !isSteep(way) ? 0 : way.y > 0 ? 1 : -1;
}

void MGKatSuitcase::liftBy(const Touch& touch) {
    const auto heightOf = [this](const Vec2& place) {
        const bool isBeyondOrigin = (place.y - gestureOrigin_.y) * liftDirection_ < 0;
        return lock_->convertToNodeSpace(isBeyondOrigin ? gestureOrigin_ : place).y;
    };
    const float height = heightOf(touch.location);
    float amount = (height - heightOf(touch.previous)) * liftDirection_;
    if (std::abs(amount) <= FLT_EPSILON) return;
    if (amount < 0) {
        // The finger may have gone on after a pin stopped the pick, and must come back that far first.
        const float slack = std::abs(height - heightOf(gestureOrigin_)) + leverLength() * std::sin(radians(lockpick_->getRotation()));
        amount = std::min(amount + std::max(slack, 0.0f), 0.0f);
    }
    switchHelpPointer("help_2", "help_1");
    lockpickRotate(amount);
}

void MGKatSuitcase::lockpickMove(const Touch& touch) {
    switchHelpPointer("help_1", "help_2");
    const float way = lock_->convertToNodeSpace(touch.location).x - lock_->convertToNodeSpace(touch.previous).x;
    const float wanted = lockpick_->getAnchorPoint().x - way / lockpick_->getContentSize().width;
    const float anchor = std::clamp(wanted, lockpickFixAnchors_.back(), lockpickFixAnchors_.front());
    lockpick_->setRotation(0);
    if (anchor == wanted) onLockpickStartedMoving();
    setAnchorX(anchor);
}

void MGKatSuitcase::setAnchorX(float x) { lockpick_->setAnchorPoint({x, lockpick_->getAnchorPoint().y}); }

void MGKatSuitcase::onTouchEnded(bool cancelled) {
    const bool wasTap = std::exchange(gestureState_, GESTURE_NONE) == GESTURE_TOUCHED && !cancelled;
    if (std::exchange(touchLocked_, true)) return;
    if (!wasTap) return lockpickDrop();
    switchHelpPointer("help_2", "help_1");
    autoLockpickRotate();
}

void MGKatSuitcase::setIsTouchLock(bool locked) {
    touchLocked_ = locked;
    if (locked) return;
    helpPointerAnimationPlay();
    if (isMGSkipping()) startAutoPlay();
}

void MGKatSuitcase::helpPointerAnimationPlay() {
    if (!helpPointer_) return;
    QVTutorialArrow* arrow = helpPointer_;
    arrow->setPlayPercent(0);
    arrow->setVisible(true);
    const auto pass = sequence(call([arrow] { arrow->setPlayPercent(0); }), delay(0.5), call([arrow] { arrow->play(); }),
                               delay(nextHelpPointerAnimationDelay_ - 0.5));
    arrow->runAction(repeatForever(pass))->setTag(HelpLoop);
}

void MGKatSuitcase::stopHelpPointer() {
    if (!helpPointer_) return;
    helpPointer_->stopAllActionsByTag(HelpLoop);
    helpPointer_->setVisible(false);
    helpPointer_->stop();
}

void MGKatSuitcase::switchHelpPointer(Name learnt, Name next) {
    if (!helpPointer_) return;
    helpPointer_ = NodeHelper::getChild<QVTutorialArrow>(next, lock_);
    removeNode("lock/" + learnt);
}

// --- Playing by itself

void MGKatSuitcase::runMGSkipBehavior() {
    lockMainGui();
    if (!isPlayable()) {
        MGCompleteFinishCondition();
        return leaveMG();
    }
    if (!touchLocked_) startAutoPlay();
}

void MGKatSuitcase::startAutoPlay() {
    if (std::exchange(autoPlay_, true)) return;
    stopHelpPointer();
    helpPointer_ = nullptr;
    nextAutoStep();
}

void MGKatSuitcase::nextAutoStep() {
    if (!isGameWin()) autoLockpickMove();
}

void MGKatSuitcase::autoLockpickMove() {
    const float from = lockpick_->getAnchorPoint().x, to = getNextFixAnchor();
    const float duration = skipLockpickMoveTime_ * std::abs((to - from) / (lockpickFixAnchors_[1] - lockpickFixAnchors_[0]));
    playSound("LOCKPICK_SLIDE");
    every("MOVE", 0, [=, this, elapsed = 0.0f](float seconds) mutable {
        elapsed += seconds;
        if (elapsed < duration) return setAnchorX(std::lerp(from, to, elapsed / duration));
        setAnchorX(to);
        stopTimer("MOVE");
        autoLockpickRotate();
    });
}

void MGKatSuitcase::autoLockpickRotate() {
    const std::vector<float>& times = autoPlay_ ? skipLockpickRotateTime_ : lockpickRotateTime_;
    const float first = lockpickFixAnchors_.front(), last = lockpickFixAnchors_.back();
    const float duration = std::lerp(times[0], times[1], (lockpick_->getAnchorPoint().x - last) / (first - last));
    every("ROTATE", 0, [=, this, elapsed = 0.0f](float seconds) mutable {
        elapsed += seconds;
        onLockpickStartedMoving();
        if (elapsed < duration) {
            lockpick_->setRotation(-90 * elapsed / duration);
            if (pinsMoveUp()) return;
        }
        stopTimer("ROTATE");
        lockpickDrop();
    });
}

// --- Winning

void MGKatSuitcase::winMG() {
    if (!isMGSkipping()) achieveWin();
    lockMainGui();
    stopHelpPointer();
    helpPointer_ = nullptr;
    for (int number = 1; number <= pinsCount_; ++number) {
        Node* highlight = pinsBlock_->getChildByName("highlight_" + std::to_string(number));
        if (!highlight) continue;
        highlight->setVisible(true);
        if (alignHighlights_) highlight->setPositionY(topLine_);
        Node* light = highlight->getChildByName("white_light");
        if (!light) continue;
        light->runAction(moveTo(winLightAnimationTime_, {highlight->getContentSize().width, light->getPositionY()}));
        onceAfter("UNLOCK_SOUND", 0.2f, [this] { playAlone("LOCK_UNLOCK"); });
    }
    const auto springOpen = eased({Ease::ElasticOut, 0.3}, moveBy(0.5, {-0.23f * lock_->getContentSize().width, 0}));
    lock_->runAction(sequence(delay(winLightAnimationTime_), springOpen, call([this] {
        unlockMainGui();
        leaveMG();
    })));
}

void MGKatSuitcase::achieveWin() { achieve("ACH_LOCKPICKER", pinsDropped ? 1 : 0); }

// --- Sounds

void MGKatSuitcase::onPinStartedRaising() {
    if (!isTimerRunning("RAISING")) playAlone("SPRING_RAISING");
    onceAfter("RAISING", 0.05f, [] {});
}

void MGKatSuitcase::onLockpickStartedMoving() {
    if (!isTimerRunning("SLIDING")) playSound("LOCKPICK_SLIDE");
    onceAfter("SLIDING", 0.1f, [this] { stopSound("LOCKPICK_SLIDE"); });
}

void MGKatSuitcase::playAlone(Name sound) {
    stopAllMGSounds();
    playSound(sound);
}

void MGKatSuitcase::stopAllMGSounds() {
    for (const char* sound : {"LOCKPICK_SLIDE", "SPRING_IN", "LOCK_UNLOCK", "SPRING_RAISING", "SPRING_DROPPING"}) stopSound(sound);
    runAfter(0.2f, [this] {
        if (isTimerRunning("SLIDING")) playSound("LOCKPICK_SLIDE");
    });
}

const SceneLogic<MGKatSuitcase> katSuitcase{"MG_KAT_SUITCASE", {"DEFAULT"}};
