#include "Classes/SceneTools/SessionSnapshot.h"

#include "Classes/Resources/DoubleBufferTexturesRenderTexture.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BScene.h"
#include "engine/actions/Changes.h"

using engine::Node;
using engine::RefPtr;
using engine::Sprite;

namespace {

RefPtr<Sprite> uprightSprite(engine::Texture* texture, const engine::Vec2& position) {
    const auto sprite = Sprite::createWithTexture(texture);
    sprite->setScaleY(-1);
    sprite->setPosition(position);
    return sprite;
}

} // namespace

SessionSnapshot::SessionSnapshot(Node& screen) : screen_(screen) {}
SessionSnapshot::~SessionSnapshot() { clear(); }

void SessionSnapshot::take(Node& session, std::function<void(Sprite&)> onTaken) {
    clear();
    const engine::Size& size = SceneHelper::getScreenSize();
    BScene* scene = SceneHelper::getCurrentScene();
    if (scene) texture_ = DoubleBufferTexturesRenderTexture::create(static_cast<int>(size.width), static_cast<int>(size.height), true);
    if (!texture_) return;
    onTaken_ = std::move(onTaken);
    texture_->setRenderTarget(session.getParent());
    texture_->setAutoDraw(true);
    texture_->setDoubleBufferTexturesRenderTextureListener(this);
    scene->addChild(texture_, -10);
}

void SessionSnapshot::startBlurring(Node& session) { take(session, nullptr); }

void SessionSnapshot::onTargetRenderEnd() {
    engine::Texture* picture = texture_->getRETTexture();
    if (shown_) {
        shown_->setTexture(RefPtr(picture));
        return source_->setTexture(RefPtr(picture));
    }

    const engine::Vec2 middle = picture->getContentSize().toVec() / 2;
    shown_ = uprightSprite(picture, screen_.convertToNodeSpace(middle));
    screen_.addChild(shown_, 0);
    if (onTaken_) {
        stop();
        return onTaken_(*shown_);
    }
    source_ = uprightSprite(picture, middle);
    applyBlurShader(*source_);
    texture_->setRenderTarget(source_.get());
}

void SessionSnapshot::applyBlurShader(Sprite& sprite) const {
    const float designHeight = BGameManager::getInstance()->getConfiguration()->getGameDesignSize().height;
    SceneHelper::applyMaskShader(sprite, "BLUR_SHADER", 1 / (designHeight * maskStepDivisor_));
}

void SessionSnapshot::stop() {
    if (!texture_) return;
    texture_->setDoubleBufferTexturesRenderTextureListener(nullptr);
    texture_->setAutoDraw(false);
    std::exchange(texture_, nullptr)->removeFromParent();
    source_ = nullptr;
}

void SessionSnapshot::clear() {
    stop();
    if (shown_) std::exchange(shown_, nullptr)->removeFromParent();
}

void SessionSnapshot::fadeOut(float seconds) {
    stop();
    if (shown_) shown_->runAction(engine::fadeOut(seconds));
}
