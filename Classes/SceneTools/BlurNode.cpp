#include "Classes/SceneTools/BlurNode.h"

#include "Classes/Resources/DoubleBufferTexturesRenderTexture.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/render/Sprite.h"

using engine::Node;
using engine::RefPtr;
using engine::Sprite;

namespace {
constexpr int targetZ = 100, unblurTag = 1;
} // namespace

BlurNode::BlurNode() = default;
BlurNode::~BlurNode() { dropTexture(); }

RefPtr<BlurNode> BlurNode::create(Node* target) { return engine::make<BlurNode>(target); }

bool BlurNode::init(Node* target) {
    if (!target) return false;
    target_ = target;
    setContentSize(target->getContentSize());
    setAnchorPoint(target->getAnchorPoint());
    setPosition(target->getPosition());
    setRotationAngles(target->getRotationX(), target->getRotationY());
    setGlobalZ(target->getGlobalZ());
    setCascadeOpacity(true);
    if (Node* parent = target->getParent()) parent->addChild(this, target->getLocalZ());

    target->setVisible(true);
    target->setOpacity(255);
    target->setRotation(0);
    target->setScale(1);
    target->setAnchorPoint({0.5f, 0.5f});
    target->setPosition(getContentSize().toVec() / 2);
    target->setLocalZ(targetZ);
    BCommonHelper::changeParentNode(target, this);
    return true;
}

void BlurNode::setBlurNodeListener(BlurNodeListener* listener) {
    if (listener) listener_ = listener;
}

void BlurNode::tell(void (BlurNodeListener::*heard)(BlurNode*)) {
    if (listener_) (listener_->*heard)(this);
}

// --- Blurring. The passes fall due by the clock, and are drawn one a frame as long as the node is seen.

void BlurNode::blur(int passes, float maskStep, float seconds, bool smooth) {
    smooth_ = smooth;
    if (state_ != State::Sharp) return;
    state_ = State::Blurring;
    passesLeft_ = std::max(passes, 0);
    untilNextPass_ = interval_ = passes > 0 ? std::max(seconds, 0.0f) / static_cast<float>(passes) : 0;
    maskStep_ = maskStep;

    const engine::Size& size = target_->getContentSize();
    if (size.width >= 1 && size.height >= 1) texture_ = DoubleBufferTexturesRenderTexture::create(static_cast<int>(size.width), static_cast<int>(size.height), true);
    if (texture_) texture_->setDoubleBufferTexturesRenderTextureListener(this);
    target_->stopAllActionsByTag(unblurTag);
    target_->setOpacity(255);
    source_ = target_;
    passesToDraw_ = 1; // the sharp picture
    scheduleUpdate();
    tell(&BlurNodeListener::onBlurStarted);
}

void BlurNode::update(float seconds) {
    if (passesLeft_ == 0) {
        state_ = State::Blurred;
        unscheduleUpdate();
        return tell(&BlurNodeListener::onBlurFinished);
    }
    if (untilNextPass_ > 0) {
        untilNextPass_ -= seconds;
        return;
    }
    untilNextPass_ = interval_;
    --passesLeft_;
    ++passesToDraw_;
}

void BlurNode::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    if (passesToDraw_ == 0 && state_ == State::Blurred) dropTexture();
    if (passesToDraw_ > 0 && texture_ && isVisible()) {
        --passesToDraw_;
        texture_->begin(); // over what was there: edges stay firm
        source_->visit(renderer, {});
        texture_->end();
    }
    Node::visit(renderer, parentTransform);
}

void BlurNode::onTargetRenderEnd() {
    const RefPtr picture(texture_->getRETTexture());
    picture->setFilter(engine::Filter::Smooth);
    if (!displayed_) {
        source_ = createSpriteForBlur();
        createDisplayedSprite();
    }
    static_cast<Sprite&>(*source_).setTexture(picture);
}

RefPtr<Sprite> BlurNode::createSpriteForBlur() const {
    const auto sprite = Sprite::createWithTexture(texture_->getRETTexture());
    sprite->setScaleY(-1);
    sprite->setPosition(sprite->getContentSize().toVec() / 2);
    SceneHelper::applyMaskShader(*sprite, "BLUR_SHADER", maskStep_);
    return sprite;
}

void BlurNode::createDisplayedSprite() {
    displayed_ = Sprite::createWithTexture(texture_->getRETTexture());
    displayed_->setScaleY(-1);
    displayed_->setPosition(target_->getPosition());
    displayed_->setGlobalZ(getGlobalZ());
    addChild(displayed_, targetZ);
    if (smooth_) smoothMarginsForNode(*displayed_);
    target_->setVisible(false);
}

void BlurNode::smoothMarginsForNode(Node& node) const {
    if (node.getChildren().empty()) return SceneHelper::applyMaskShader(node, "SMOOTH", 1.5f * maskStep_);
    for (const auto& child : node.getChildren()) SceneHelper::applyMaskShader(*child, "SMOOTH", 1.5f * maskStep_);
}

void BlurNode::dropTexture() {
    if (texture_) std::exchange(texture_, nullptr)->setDoubleBufferTexturesRenderTextureListener(nullptr);
    source_ = nullptr;
    passesToDraw_ = 0;
}

// --- Back into focus

void BlurNode::unblur(float seconds, bool smooth) {
    if (state_ != State::Blurred) return;
    const RefPtr<Node> alive(this), blurred = std::exchange(displayed_, nullptr);
    state_ = State::Sharp;
    dropTexture();
    target_->setVisible(true);
    if (seconds <= 0) {
        target_->setOpacity(255);
        if (blurred) blurred->removeFromParent();
        return tell(&BlurNodeListener::onUnblurStarted);
    }

    if (blurred) blurred->runAction(engine::sequence(engine::fadeOut(seconds), engine::removeSelf()));
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { tell(&BlurNodeListener::onUnblurFinished); })));
    target_->setOpacity(smooth ? 255 : 0);
    if (smooth) smoothMarginsForNode(*target_);
    else target_->runAction(engine::fadeIn(seconds))->setTag(unblurTag);
    tell(&BlurNodeListener::onUnblurStarted);
}
