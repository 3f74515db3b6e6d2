#include "Classes/Nodes/QVTutorialArrow.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Nodes/GameAdapters.h"
#include "corvel/view/adapters/CreationResource.h"
#include "engine/actions/Easing.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"

#include <cmath>

using engine::RefPtr;
using engine::Size;
using engine::Sprite;
using engine::Vec2;
using PathType = eQVTutorialArrowPathType;

RefPtr<QVTutorialArrow> QVTutorialArrow::create(LockersTracker* tracker) {
    const auto arrow = engine::make<QVTutorialArrow>();
    arrow->addLockersTracker(tracker);
    return arrow;
}

bool QVTutorialArrow::init() {
    setAnchorPoint({0.5f, 0.5f});
    return Node::init();
}

// --- Shape

void QVTutorialArrow::addPiece(engine::SpriteFrame* frame) {
    if (!frame) return;
    const auto sprite = Sprite::createWithFrame(frame);
    sprite->setOpacity(0);
    addChild(sprite);
    pieces_.push_back({sprite});
}

void QVTutorialArrow::createArrowSprite(const std::string& frame) {
    if (pieces_.empty()) addPiece(engine::Stage::get().frames().find(frame));
}

void QVTutorialArrow::createDotSprites(const std::string& frame) {
    if (pieces_.size() != 1) return;
    for (int i = 0; i < dotsCount_; ++i) addPiece(engine::Stage::get().frames().find(frame));
    scaleDots();
}

void QVTutorialArrow::scaleDots() {
    for (size_t i = 1; i < pieces_.size(); ++i)
        pieces_[i].sprite->setScale(std::lerp(1.0f, smallestDotScale_, static_cast<float>(i - 1) / static_cast<float>(dotsCount_ - 1)));
}

// Neighbours just touch.
void QVTutorialArrow::prepareMoveAction() {
    const auto halfWidth = [](const Piece& piece) {
        const Size& size = piece.sprite->getContentSize();
        return piece.sprite->getScale() * std::min(size.width, size.height) / 2;
    };
    float lead = 0;
    for (size_t i = pieces_.size(); i-- > 0;) {
        pieces_[i].lead = lead;
        const float gap = i > 0 ? halfWidth(pieces_[i]) + halfWidth(pieces_[i - 1]) : 0;
        lead += pathType_ == PathType::CIRCLE ? 2 * std::asin(gap / std::max({2 * radius(), gap, 1.0f})) : gap;
    }
}

void QVTutorialArrow::reshape() {
    scaleDots();
    prepareMoveAction();
    refresh();
}

void QVTutorialArrow::setDotsCount(int count) {
    count = std::clamp(count, 2, 9);
    if (!isWhole() || count == dotsCount_) return;
    for (; dotsCount_ > count; --dotsCount_) {
        pieces_.back().sprite->removeFromParent();
        pieces_.pop_back();
    }
    for (; dotsCount_ < count; ++dotsCount_) addPiece(pieces_[1].sprite->getSpriteFrame().get());
    reshape();
    retime();
}

void QVTutorialArrow::setScaleOfSmallestDot(float scale) {
    if (!isWhole()) return;
    smallestDotScale_ = std::clamp(scale, 0.1f, 1.0f);
    reshape();
}

void QVTutorialArrow::setPathType(PathType type) {
    pathType_ = type;
    reshape();
}

void QVTutorialArrow::setSegmentAngle(float angle) {
    segmentAngle_ = std::max(angle, 10.0f);
    refresh();
}

void QVTutorialArrow::setContentSize(const Size& size) {
    Node::setContentSize({std::max(size.width, 100.0f), std::max(size.height, 100.0f)});
    reshape();
}

// --- Timing

void QVTutorialArrow::retime() {
    playTime_ = delay_ + static_cast<float>(dotsCount_) * delayStep_ + moveTime_ + fadeTime_;
    refresh();
}

void QVTutorialArrow::setDelayTime(float seconds) {
    delay_ = std::max(seconds, 0.0f);
    retime();
}

void QVTutorialArrow::setDelayTimeStep(float seconds) {
    delayStep_ = std::max(seconds, 0.0f);
    retime();
}

void QVTutorialArrow::setFadeTime(float seconds) {
    if (seconds < 0) return;
    fadeTime_ = seconds;
    retime();
}

void QVTutorialArrow::setMoveTime(float seconds) {
    if (seconds < 0.25f) return;
    moveTime_ = seconds;
    retime();
}

void QVTutorialArrow::setEaseRate(float rate) {
    easeRate_ = std::max(rate, 1.0f);
    refresh();
}

void QVTutorialArrow::setEaseRateStep(float step) {
    easeRateStep_ = std::max(step, 0.0f);
    refresh();
}

// --- Playing

float QVTutorialArrow::progressOf(size_t piece) const {
    const auto place = static_cast<float>(piece);
    const float progress = std::clamp((time_ - delay_ - place * delayStep_) / moveTime_, 0.0f, 1.0f);
    return static_cast<float>(engine::Curve(engine::Ease::PowerInOut, easeRate_ + place * easeRateStep_)(progress));
}

void QVTutorialArrow::refresh() {
    const Size& size = getContentSize();
    const float fromEnds = std::min(time_, playTime_ - time_);
    const float shown = fromEnds < fadeTime_ ? std::max(fromEnds, 0.0f) / fadeTime_ : fromEnds > 0 ? 1 : 0;
    for (size_t i = 0; i < pieces_.size(); ++i) {
        Sprite& sprite = *pieces_[i].sprite;
        sprite.setOpacity(static_cast<uint8_t>(shown * 255));
        if (pathType_ == PathType::CIRCLE) {
            const float angle = pieces_[i].lead + progressOf(i) * engine::radians(segmentAngle_);
            sprite.setPosition(size.toVec() / 2 + Vec2(-std::cos(angle), std::sin(angle)) * radius());
            sprite.setRotation(engine::degrees(angle) - 90);
        } else {
            sprite.setPosition(pieces_[i].lead + progressOf(i) * size.width, size.height / 2);
            sprite.setRotation(0);
        }
    }
}

void QVTutorialArrow::setPlayPercent(float part) {
    if (part < 0 || part > 1) return;
    time_ = playTime_ * part;
    refresh();
}

void QVTutorialArrow::play() {
    time_ = 0;
    playing_ = true;
    animIfaceResume();
}

void QVTutorialArrow::stop() {
    time_ = 0;
    playing_ = false;
    refresh();
    animIfacePause();
}

void QVTutorialArrow::animIfacePlay(bool looped, const std::string& track) {
    if (track == "stop") return stop();
    if (!track.empty() && track != "play") return;
    repeats_ = looped;
    play();
}

void QVTutorialArrow::animIfaceResume() {
    scheduleUpdate();
    setLocked(playing_);
}

void QVTutorialArrow::animIfacePause() {
    unscheduleUpdate();
    setLocked(false);
}

// Its pass will never end.
void QVTutorialArrow::cleanup() {
    Node::cleanup();
    setLocked(false);
}

void QVTutorialArrow::setLocked(bool locked) {
    if (std::exchange(locked_, locked) != locked) locked ? addLock() : delLock();
}

void QVTutorialArrow::update(float seconds) {
    if (!playing_) return;
    time_ = std::min(time_ + seconds, playTime_);
    if (time_ >= playTime_) onPlayEnded();
    refresh();
}

void QVTutorialArrow::onPlayEnded() {
    if (repeats_) time_ = 0;
    else animIfaceStop();
}

// --- In views

namespace {

using Arrow = QVTutorialArrow;

const ParamIds arrowParamOrder{7, 6, 5, 4, 8, 9, 3, 2, 1, 0};

const NTypeInfo arrowInfo{
    .type = NT_TUTORIAL_ARROW, .name = "QVTutorialArrow", .schema = {NT_TUTORIAL_ARROW, NT_ANIMATION, NT_NODE},
    .edit = arrowParamOrder, .save = arrowParamOrder, .crossTarget = arrowParamOrder, .defaults = heldAt(0.5f),
    .creation = {{PK_RESOURCE, BValue::Vector{RT_TEX_PACK}, "Arrow Texture", true}, {PK_RESOURCE, BValue::Vector{RT_TEX_PACK}, "Dot Texture", true},
                 {PK_PARAMS, BValue::IntMap{{NT_NODE, BValue::IntMap{{NP_CS_WIDTH, 500.0f}, {NP_CS_HEIGHT, 100.0f}}}}, "Node Params", false}},
};
const std::vector<NParam<Arrow>> arrowParams{
    param("dots_count", 4, &Arrow::setDotsCount, &Arrow::getDotsCount),
    param("scale_of_smallest_dot", 0.5f, &Arrow::setScaleOfSmallestDot, &Arrow::getScaleOfSmallestDot),
    listParam("path_type", PathType::LINE, &Arrow::setPathType, &Arrow::getPathType, {{"LINE", 0}, {"CIRCLE", 1}}),
    param("segment_angle", 180.0f, &Arrow::setSegmentAngle, &Arrow::getSegmentAngle),
    param("delay_time", 0.0f, &Arrow::setDelayTime, &Arrow::getDelayTime),
    param("delay_time_step", 0.0f, &Arrow::setDelayTimeStep, &Arrow::getDelayTimeStep),
    param("ease_rate", 1.0f, &Arrow::setEaseRate, &Arrow::getEaseRate),
    param("ease_rate_step", 0.0f, &Arrow::setEaseRateStep, &Arrow::getEaseRateStep),
    param("fade_time", 0.1f, &Arrow::setFadeTime, &Arrow::getFadeTime),
    param("move_time", 2.0f, &Arrow::setMoveTime, &Arrow::getMoveTime),
};

class NAQVTutorialArrow : public NAGameNode<Arrow> {
public:
    NAQVTutorialArrow() : NAGameNode(arrowInfo, arrowParams) {}

private:
    // Empty where the entry names no frame of a pack that is there.
    static std::string loadFrame(const BValue& creation, const char* entry) {
        const sResourceInfo* pack = getCreationResource(creation, entry);
        if (!pack || !hasCreationFrame(creation, entry)) return {};
        loadCreationFrame(creation, entry, *pack);
        return creation.at(entry).at("frame_id").getString();
    }

    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const std::string head = loadFrame(creation, "Arrow Texture"), dot = loadFrame(creation, "Dot Texture");
        if (head.empty() || dot.empty()) return nullptr;
        const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
        const auto arrow = Arrow::create(hud ? hud->getHintButtonLockersTracker() : nullptr);
        arrow->createArrowSprite(head);
        arrow->createDotSprites(dot);
        arrow->prepareMoveAction();
        return arrow;
    }
};
const GameNodeAdapter<NAQVTutorialArrow> arrowAdapter;

} // namespace
