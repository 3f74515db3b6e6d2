#include "Classes/SceneTools/SessionVisualModifier.h"

#include "Classes/Data/DataManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionSnapshot.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

using engine::Node;
using engine::RefPtr;

namespace {

constexpr int hidingBlurTag = 1;
constexpr std::string_view fishEyeSchedule = "SessionVisualModifier::updateFishEyeEffect";

float effectTime() { return DataManager::getInstance().getGameMainInfo().sceneAppearanceTime; }

} // namespace

SessionVisualModifier::SessionVisualModifier() : snapshot_(std::make_unique<SessionSnapshot>(*this)) {}
SessionVisualModifier::~SessionVisualModifier() = default;

RefPtr<SessionVisualModifier> SessionVisualModifier::create(Node* session) {
    const auto modifier = engine::make<SessionVisualModifier>();
    modifier->setGameSession(session);
    return modifier;
}

void SessionVisualModifier::removeViewEffectSprite() {
    stopAllActionsByTag(hidingBlurTag);
    unschedule(fishEyeSchedule);
    snapshot_->clear();
    effect_ = Effect::None;
}

// --- Blur

void SessionVisualModifier::setBlurMaskStepDivisor(float divisor) { snapshot_->setMaskStepDivisor(divisor); }

void SessionVisualModifier::runDynamicBlurEffect() {
    // One that is only fading makes way.
    if (getActionByTag(hidingBlurTag)) removeViewEffectSprite();
    if (effect_ != Effect::None || !session_) return;
    effect_ = Effect::Blur;
    snapshot_->startBlurring(*session_);
}

void SessionVisualModifier::stopDynamicBlurEffect() {
    if (effect_ == Effect::Blur) snapshot_->stop();
}

void SessionVisualModifier::hideBlurEffect(float seconds) {
    if (effect_ == Effect::None) return;
    snapshot_->fadeOut(seconds);
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { removeViewEffectSprite(); })))->setTag(hidingBlurTag);
}

// --- Fish-eye and zoom

void SessionVisualModifier::runFishEyeEffect() {
    if (effect_ != Effect::None || !session_) return;
    effect_ = Effect::FishEye;
    snapshot_->take(*session_, [this](engine::Sprite& picture) { startFishEye(picture); });
}

void SessionVisualModifier::startFishEye(Node& picture) {
    const auto lens = SceneHelper::createShaderState("FISH_EYE", "fishEyeCoef", fishEyeCoef_);
    if (!lens) return;
    picture.setProgramState(lens);
    schedule(fishEyeSchedule, [this, lens](float seconds) { lens->setUniform("fishEyeCoef", fishEyeCoef_ += seconds / effectTime()); }, 0.016);
}

void SessionVisualModifier::runZoomToPointEffect(const engine::Vec2& point) {
    if (!session_) return;
    const engine::Vec2 destination = session_->getPosition() * 2 - session_->convertToWorldSpace(point);
    session_->runAction(engine::spawn(engine::moveTo(effectTime(), destination), engine::scaleTo(effectTime(), 2)));
}
