#include "Classes/Gui/Widgets/CircleProgressBarController.h"

#include "Classes/Memories/MemoriesManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/BGDManager.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int arcSteps = 480;
constexpr float arcStep = 360.0f / arcSteps;
constexpr float maxLevelLead = 0.75f; // of the whole circle
constexpr std::string_view fillKey = "progress_upd";

} // namespace

CircleProgressBarController::CircleProgressBarController(BDrawNode* drawNode, float startAngle) : drawNode_(drawNode), startAngle_(startAngle) { init(); }

CircleProgressBarController::~CircleProgressBarController() {
    if (drawNode_ && filling_) drawNode_->unschedule(fillKey);
}

void CircleProgressBarController::init() {
    if (!drawNode_) return;
    center_ = drawNode_->getContentSize().toVec() / 2;
    radius_ = std::max(center_.x, center_.y);
    drawNode_->setIsSolidDraw(true);
    drawNode_->clearRenderer();
}

void CircleProgressBarController::setProgress(float progress, bool animated) {
    if (filling_ || !(progress >= 0 && progress <= 1.0000001f)) return;
    target_ = progress;
    if (!animated) {
        current_ = progress;
        return drawProgress();
    }
    if (!drawNode_) return;
    filling_ = true;
    drawNode_->schedule(fillKey, [this](float seconds) { fill(seconds); });
    showParticle(true);
}

void CircleProgressBarController::resetProgress() {
    current_ = target_ = 0;
    if (drawNode_) drawNode_->clearRenderer();
}

void CircleProgressBarController::setFinishCallback(std::function<void()> callback) {
    if (!filling_ && callback) finishCallbacks_.push_back(std::move(callback));
}

void CircleProgressBarController::fill(float seconds) {
    current_ = std::min(current_ + fillingSpeed_ * seconds, target_);
    drawProgress();
    if (current_ < target_) return;
    filling_ = false;
    drawNode_->unschedule(fillKey);
    showParticle(false);
    if (finishCallbacks_.empty()) return;
    // Last: it may end this controller.
    const std::function<void()> callback = std::move(finishCallbacks_.front());
    finishCallbacks_.pop_front();
    callback();
}

// --- Drawing

engine::Vec2 CircleProgressBarController::pointAt(float degrees, float distance) const {
    return center_ + engine::Vec2(std::cos(engine::radians(degrees)), std::sin(engine::radians(degrees))) * distance;
}

void CircleProgressBarController::drawProgress() {
    if (!drawNode_) return;
    drawNode_->setDrawType(DNT_POLY);
    drawNode_->setDrawInfo(updateDrawInfo());
    updateAnimNodePosition();
}

BValue CircleProgressBarController::updateDrawInfo() const {
    const float shown = current_ + (MemoriesManager::getInstance().getMemoriesProgress().isMaxLevel() ? maxLevelLead : 0);
    BValue::Vector numbers{center_.x, center_.y};
    float covered = 0;
    for (int step = 0; step <= arcSteps && covered <= shown; ++step, covered += arcStep / 360) {
        const engine::Vec2 point = pointAt(startAngle_ - arcStep * static_cast<float>(step), radius_);
        numbers.insert(numbers.end(), {point.x, point.y});
    }
    return numbers;
}

// --- The spark

void CircleProgressBarController::calculateParticleOffset() {
    if (particle_ && radius_ > 0) particleOffset_ = particle_->getContentSize().width / 2 / radius_;
}

void CircleProgressBarController::showParticle(bool shown) {
    if (!particle_) return;
    BGameManager::getInstance()->getBGDManager()->playActionTrack(particle_.get(), shown ? "show" : "hide");
    auto* skeleton = dynamic_cast<BSpineAnimation*>(particle_.get());
    if (!skeleton) return;
    if (!shown) return skeleton->clearTrack(0);
    skeleton->playTrack("idle", SLM_LOOP);
    skeleton->setAnimationPaused(false);
}

void CircleProgressBarController::updateAnimNodePosition() {
    if (!particle_) return;
    calculateParticleOffset();
    const float angle = particleOffsetAngle_ + startAngle_ - current_ * 360;
    const engine::Vec2 place = pointAt(angle, radius_ * (1 - particleOffset_ / 2));
    particle_->setPosition(drawNode_->getParent() ? drawNode_->getNodeToParentTransform().apply(place) : engine::Vec2());
    particle_->setRotation(-angle);
}
