#include "Classes/Nodes/Animations/QVSeqAnimation.h"

#include "Classes/Nodes/Animations/PackFrames.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <cmath>

using Adjustment = eQVSeqAnimationAdjustment;

QVSeqAnimation::QVSeqAnimation() = default;
QVSeqAnimation::~QVSeqAnimation() = default;

engine::RefPtr<QVSeqAnimation> QVSeqAnimation::create(const std::string& resourceID) { return engine::make<QVSeqAnimation>(resourceID); }

bool QVSeqAnimation::init(const std::string& resourceID) {
    frames_ = loadPackFrames(resourceID);
    if (frames_.empty()) return false;
    std::ranges::sort(frames_, {}, &sPackFrame::name);
    setAnchorPoint({0.5f, 0.5f});
    sprite_ = engine::Sprite::create();
    addChild(sprite_);
    updateAnimState(false);
    return true;
}

// --- Playing

void QVSeqAnimation::play() {
    if (std::exchange(playing_, true)) return;
    paused_ = false;
    scheduleUpdate();
    if (listener_) listener_->onQVSeqAnimationStarted(this);
}

void QVSeqAnimation::animIfacePlay(bool looped, const std::string&) {
    setIsLooped(looped);
    play();
}

void QVSeqAnimation::stop() {
    const engine::RefPtr<Node> alive(this);
    playing_ = paused_ = false;
    unscheduleUpdate();
    setCurTime(0);
    if (listener_) listener_->onQVSeqAnimationFinished(this);
}

// Entering wakes any node, and so one that its view has paused.
void QVSeqAnimation::onEnter() {
    Node::onEnter();
    paused_ = false;
}

void QVSeqAnimation::update(float seconds) {
    if (paused_) return;
    if (time_ + seconds < fullTime_) setCurTime(time_ + seconds);
    else if (looped_) setCurTime(0);
    else stop();
}

// --- Settings

void QVSeqAnimation::setIsPlayBackwards(bool backwards) {
    if (std::exchange(backwards_, backwards) == backwards) return;
    std::ranges::reverse(frames_);
    updateAnimState(true);
}

void QVSeqAnimation::setCrossFadePercent(float part) {
    crossFade_ = std::clamp(part, 0.0f, 1.0f);
    updateAnimState(false);
}

void QVSeqAnimation::setFullTime(float seconds) {
    fullTime_ = seconds;
    updateAnimState(false);
}

void QVSeqAnimation::setCurTime(float seconds) {
    time_ = seconds;
    updateAnimState(false);
}

void QVSeqAnimation::setAdjustment(Adjustment adjustment) {
    adjustment_ = adjustment;
    updateAnimAdjustment();
}

void QVSeqAnimation::setContentSize(const engine::Size& size) {
    Node::setContentSize(size);
    updateAnimAdjustment();
}

// --- Showing

void QVSeqAnimation::updateAnimState(bool force) {
    const auto count = static_cast<float>(frames_.size());
    const float place = time_ / fullTime_ * count;
    const int index = static_cast<int>(place > -1 && place < count ? place : count - 1);
    sprite_->setOpacity(crossFadeOpacity());
    if (std::exchange(shownFrame_, index) == index && !force) return;
    sprite_->setSpriteFrame(frames_[index].frame);
    updateAnimAdjustment();
    if (listener_) listener_->onQVSeqAnimationFrameChanged(this, index, frames_[index].name);
}

// Counted in whole milliseconds.
uint8_t QVSeqAnimation::crossFadeOpacity() const {
    const float frameTime = fullTime_ / static_cast<float>(frames_.size());
    if (crossFade_ <= 0.001f || frameTime < 0.001f) return 255;
    const float inFrame = std::fmod(std::trunc(time_ * 1000), std::trunc(frameTime * 1000)) / 1000;
    const float fromEdge = 0.5f - std::abs(frameTime * 0.5f - inFrame) / frameTime;
    return static_cast<uint8_t>(std::clamp(fromEdge / crossFade_ * 0.5f, 0.0f, 1.0f) * 255);
}

void QVSeqAnimation::updateAnimAdjustment() {
    if (!sprite_) return;
    sprite_->setPosition(getContentSize().toVec() / 2);
    sprite_->setScale(1);
    if (adjustment_ == Adjustment::FULL) BCommonHelper::adjustNodeToSize(sprite_.get(), getContentSize());
    else if (adjustment_ != Adjustment::NONE) BCommonHelper::adjustNodeToSizeProportionally(sprite_.get(), getContentSize(), adjustment_ == Adjustment::PROP_DOWNSCALE);
}

// --- In views

namespace {

const NTypeInfo sequenceInfo{
    .type = NT_SEQ_ANIMATION, .name = "QVSeqAnimation", .schema = {NT_SEQ_ANIMATION, NT_ANIMATION, NT_NODE},
    .edit = {3, 1, 2, 0}, .save = {3, 1, 2, 0}, .crossTarget = {3, 1, 2, 0}, .defaults = heldAt(0.5f),
};

NParam<QVSeqAnimation> crossFadeParam() {
    NParam<QVSeqAnimation> row = param("cf_percent", 0.1f, &QVSeqAnimation::setCrossFadePercent, &QVSeqAnimation::getCrossFadePercent);
    row.refresh = {{NT_SEQ_ANIMATION, {2}}};
    return row;
}

const std::vector<NParam<QVSeqAnimation>> sequenceParams{
    param("full_time", 3.0f, &QVSeqAnimation::setFullTime, &QVSeqAnimation::getFullTime),
    param("backwards", false, &QVSeqAnimation::setIsPlayBackwards, &QVSeqAnimation::isPlayBackwards),
    crossFadeParam(),
    listParam("adjustment", Adjustment::NONE, &QVSeqAnimation::setAdjustment, &QVSeqAnimation::getAdjustment,
              {{"NONE", 0}, {"PROP_DOWNSCALE", 1}, {"PROP_FULL", 2}, {"FULL", 3}}),
};

class NAQVSeqAnimation : public NAPackNode<QVSeqAnimation> {
public:
    NAQVSeqAnimation() : NAPackNode(sequenceInfo, sequenceParams, "Sequence Pack") {}
};
const GameNodeAdapter<NAQVSeqAnimation> sequenceAdapter;

} // namespace
