#include "Classes/MiniGames/Arcade/LockContact.h"
#include "Classes/MiniGames/Arcade/MGKatSuitcase.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Node.h"

#include <algorithm>
#include <cfloat>

using namespace engine;

namespace {

constexpr float maxLiftStep = 2.5f;

} // namespace

// --- Measures, all in the block's space

float MGKatSuitcase::sPinData::y() const { return pin->getPositionY(); }
float MGKatSuitcase::sPinData::height() const { return pin->getContentSize().height; }

float MGKatSuitcase::leverLength() const { return (1 - lockpick_->getAnchorPoint().x) * lockpick_->getContentSize().width; }

float MGKatSuitcase::highestSetPosition() const {
    float highest = 0;
    for (const sPinData& pin : pins_) highest = std::max(highest, topFor(pin));
    return highest;
}

std::vector<Vec2> MGKatSuitcase::getLockpickContactVertices() const {
    std::vector<Vec2> vertices = lockpickContact_;
    for (Vec2& vertex : vertices) vertex = convertPoint(vertex, *lockpick_, *pinsBlock_);
    return vertices;
}

MGKatSuitcase::Support MGKatSuitcase::supportOf(const sPinData& pin, const std::vector<Vec2>& pick) {
    const Vec2 point = lock_contact::getContactPoint(pick, pin.contact);
    return {point, lock_contact::baseOn(pin.contact, point)};
}

// A pin never sinks below the rest line, nor a set one below the top.
float MGKatSuitcase::heightOn(const sPinData& pin, float base) const { return std::max(base, pin.fixed ? topFor(pin) : restLine_); }
bool MGKatSuitcase::isCarried(const sPinData& pin, float base) const { return base >= heightOn(pin, base); }

bool MGKatSuitcase::isPickedWrongPin(int index) const {
    return static_cast<size_t>(index) >= pins_.size() || (!pins_[static_cast<size_t>(index)].fixed && expectedPin() != index + 1);
}

// --- Lifting and lowering

void MGKatSuitcase::lockpickRotate(float amount) {
    if (amount == 0) return;
    const int steps = amount > maxLiftStep ? static_cast<int>(amount / maxLiftStep) + 1 : 1;
    for (int step = 0; step < steps && (amount < 0 || pinsMoveUpAllowed()); ++step) {
        const float sine = amount / static_cast<float>(steps) / leverLength() + std::sin(radians(-lockpick_->getRotation()));
        lockpick_->setRotation(-degrees(std::asin(std::clamp(sine, 0.0f, 1.0f))));
        if (amount > 0) pinsMoveUp();
        else pinsMoveDown();
        onLockpickStartedMoving();
    }
}

bool MGKatSuitcase::pinsMoveUpAllowed() const {
    const std::vector<Vec2> pick = getLockpickContactVertices();
    return std::ranges::none_of(pins_, [&](const sPinData& pin) { return supportOf(pin, pick).base >= topFor(pin); });
}

bool MGKatSuitcase::pinsMoveUp() {
    const std::vector<Vec2> pick = getLockpickContactVertices();
    int raised = -1;
    bool goesOn = true;
    for (int index = static_cast<int>(pins_.size()) - 1; index >= 0; --index) {
        sPinData& pin = pins_[static_cast<size_t>(index)];
        const auto [point, base] = supportOf(pin, pick);
        if (!checkContactPoint(point)) continue;
        if (raised == -1 && base >= restLine_ && !(pin.fixed && base < pin.y())) {
            onPinStartedRaising();
            raised = index;
        }
        placePin(pin, heightOn(pin, base));
        if (base < topFor(pin)) continue;
        goesOn = false;
        if (!pin.fixed && expectedPin() == index + 1) onExpectedPinAtTop(pin, raised >= pushedPinIndex_);
    }
    const bool slips = pushedPinIndex_ == -1 ? raised != -1 && isPickedWrongPin(raised) : raised < pushedPinIndex_;
    pushedPinIndex_ = raised;
    if (slips && !isMGComplete()) pinsDrop();
    return goesOn;
}

void MGKatSuitcase::onExpectedPinAtTop(sPinData& pin, bool isHeld) {
    if (isHeld) {
        setPinFixed(pin, true);
        playAlone("SPRING_IN");
    }
    setSecretIndex(secretIndex_ + 1);
    if (!isGameWin()) return;
    MGCompleteFinishCondition();
    winMG();
}

void MGKatSuitcase::pinsMoveDown() {
    const std::vector<Vec2> pick = getLockpickContactVertices();
    int carried = -1;
    for (int index = pushedPinIndex_; index >= 0; --index) {
        const sPinData& pin = pins_[static_cast<size_t>(index)];
        const auto [point, base] = supportOf(pin, pick);
        if (!checkContactPoint(point)) continue;
        if (carried == -1 && isCarried(pin, base)) carried = index;
        placePin(pin, heightOn(pin, base));
    }
    pushedPinIndex_ = carried;
}

// --- Falling

void MGKatSuitcase::pinsDrop() {
    setSecretIndex(0);
    int dropped = 0;
    for (int index = 0; sPinData& pin : pins_) {
        const bool isOnPick = index++ <= pushedPinIndex_;
        if (!pin.fixed && (isOnPick || pin.y() - restLine_ <= FLT_EPSILON)) continue;
        if (pin.fixed) {
            playAlone("SPRING_DROPPING");
            ++dropped;
        }
        setPinFixed(pin, false);
        startFall(pin, pin.y(), restLine_, pinsDropMaxTime_ * pin.y() / highestSetPosition());
    }
    if (dropped == 0) return;
    reportMetric(eMetricType::MG_LOCKPICK_PIN_RESET, {{"scene_id", getSessionSceneID()}, {"pin_id", dropped}});
    pinsDropped.set();
}

void MGKatSuitcase::lockpickDrop() {
    const bool isLifted = lockpick_->getRotation() < -FLT_EPSILON;
    Sequence::Actions steps;
    if (isLifted) {
        pushedPinIndex_ = -1;
        bounceSoundPlayed_ = false;
        for (const sPinData& pin : pins_) {
            const float rise = pin.y() - restLine_, bounce = std::min(rise / 2, restLine_);
            if (!pin.fixed && rise > FLT_EPSILON) startFall(pin, rise + bounce, bounce, (rise + bounce) * pinsDropMaxTime_ / highestSetPosition());
        }
        steps.push_back(eased({Ease::PowerIn, gravityFactor_}, rotateTo(pinsDropMaxTime_ / 2, 0)));
        followFalls();
    }
    if (TimedAction snap = autoPlay_ ? nullptr : getMoveUnderPinFunc()) steps.push_back(snap);
    const auto goOn = [this] { autoPlay_ ? nextAutoStep() : setIsTouchLock(false); };
    if (steps.empty()) return goOn();
    steps.push_back(call(goOn));
    lockpick_->runAction(Sequence::create(steps))->setTag(Fall);
}

void MGKatSuitcase::startFall(const sPinData& pin, float depth, float bounce, float seconds) {
    if (seconds <= FLT_EPSILON || pin.pin->getActionByTag(Fall)) return;
    const auto land = [this] {
        if (!std::exchange(bounceSoundPlayed_, true)) playAlone("SPRING_BOUNCE");
    };
    const auto fall = sequence(eased({Ease::PowerIn, gravityFactor_}, moveBy(seconds, {0, -depth})), call(land), moveBy(1.0 / 15, {0, 2 * bounce}),
                               moveTo(1.0 / 30, {pin.pin->getPositionX(), restLine_}));
    pin.pin->runAction(fall)->setTag(Fall);
    followFalls();
}

void MGKatSuitcase::followFalls() {
    every("UPDATE_PINS_AND_SPRINGS", 0, [this](float) { updatePinsAndSprings(); });
}

void MGKatSuitcase::updatePinsAndSprings() {
    const std::vector<Vec2> pick = getLockpickContactVertices();
    int highest = -1;
    bool isFalling = lockpick_->getActionByTag(Fall) != nullptr;
    for (int index = static_cast<int>(pins_.size()) - 1; index >= 0; --index) {
        const sPinData& pin = pins_[static_cast<size_t>(index)];
        const auto [point, base] = supportOf(pin, pick);
        const bool falls = pin.pin->getActionByTag(Fall) != nullptr, liesOnPick = falls ? base > pin.y() : point.x > 0;
        isFalling |= falls && !liesOnPick;
        if (liesOnPick) pin.pin->stopActionByTag(Fall);
        if (liesOnPick && isCarried(pin, base)) highest = std::max(highest, index);
        placePin(pin, liesOnPick ? heightOn(pin, base) : pin.y());
    }
    pushedPinIndex_ = highest;
    if (!isFalling) stopTimer("UPDATE_PINS_AND_SPRINGS");
}

// --- What is seen of a pin

void MGKatSuitcase::setPinFixed(sPinData& pin, bool fixed) {
    pin.fixed = fixed;
    setShown(pin.pin->getChildByName("lamp"), fixed);
}

void MGKatSuitcase::placePin(const sPinData& pin, float y) {
    pin.pin->setPositionY(y);
    drawSpringForPin(pin);
}

// The coils rise with the pin; they draw together and level out, so that the topmost keeps its place.
void MGKatSuitcase::drawSpringForPin(const sPinData& pin) const {
    if (pin.springs.empty()) return;
    const Size& coil = pin.springs.front()->getContentSize();
    const float pitch = coil.height + 1, gaps = static_cast<float>(pin.springs.size() - 1);
    const float range = pitch * gaps * (springCompression_ - 1) + coil.width * std::tan(radians(springMaxRotate_)) / 2;
    const float slack = range == 0 ? 1 : 1 - (pin.y() - restLine_) / range, angle = springMaxRotate_ * slack;
    float y = (pitch + coil.width * std::tan(radians(angle))) / 2;
    for (Node* spring : pin.springs) {
        spring->setPositionY(y);
        spring->setRotation(angle);
        y += pitch * (slack * (springCompression_ - 1) + 1);
    }
}
