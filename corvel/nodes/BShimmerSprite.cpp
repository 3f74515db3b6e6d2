/*
 * Builds shimmering sprites and moves their opacity through a four-step cycle. The factories end
 * in createWithTexture with a rectangle, which sets the blending, and give null when a texture or
 * frame is missing. Once the node is entered, update is called with the time passed, waits out the
 * start delay, then adds to elapsed_ and steps phase_ on. resetShimmerState is the common way back
 * to the start, for play, stop and changed settings alike.
 */
#include "corvel/nodes/BShimmerSprite.h"

#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

using engine::Rect;
using engine::RefPtr;
using engine::SpriteFrame;
using engine::Texture;

RefPtr<BShimmerSprite> BShimmerSprite::createWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated) {
    auto sprite = engine::make<BShimmerSprite>();
    if (!texture || !sprite->initWithTexture(std::move(texture), rect, rotated)) return nullptr;
    // Lights up what lies below rather than covering it.
    sprite->setBlendFunc({1, 772});
    return sprite;
}

RefPtr<BShimmerSprite> BShimmerSprite::createWithTexture(RefPtr<Texture> texture) {
    if (!texture) return nullptr;
    // Read before the texture is moved into the call, which leaves this pointer empty.
    const Rect whole({}, texture->getContentSize());
    return createWithTexture(std::move(texture), whole, false);
}

RefPtr<BShimmerSprite> BShimmerSprite::create(std::string_view path) { return createWithTexture(RefPtr<Texture>(engine::Stage::get().textures().addImage(path))); }

RefPtr<BShimmerSprite> BShimmerSprite::create(std::string_view path, const Rect& rect) {
    return createWithTexture(RefPtr<Texture>(engine::Stage::get().textures().addImage(path)), rect, false);
}

RefPtr<BShimmerSprite> BShimmerSprite::createWithSpriteFrame(RefPtr<SpriteFrame> frame) {
    if (!frame) return nullptr;
    auto sprite = createWithTexture(RefPtr<Texture>(frame->getTexture()), frame->getRect(), frame->isRotated());
    if (sprite) sprite->setSpriteFrame(std::move(frame));
    return sprite;
}

RefPtr<BShimmerSprite> BShimmerSprite::createWithSpriteFrameName(std::string_view name) {
    return createWithSpriteFrame(RefPtr<SpriteFrame>(engine::Stage::get().frames().find(name)));
}

void BShimmerSprite::change(float& place, float value) {
    place = value;
    resetShimmerState();
}

void BShimmerSprite::play() {
    playing_ = true;
    // A pause from before would otherwise keep update from running the new cycle.
    held_ = false;
    resetShimmerState();
}

void BShimmerSprite::stop() {
    playing_ = false;
    resetShimmerState();
}

void BShimmerSprite::resetShimmerState() {
    phase_ = FadeToFlick;
    elapsed_ = 0;
    startDelayLeft_ = startDelayTime_;
    showAlpha(baseAlpha_);
}

float BShimmerSprite::lengthOf(Phase phase) const { return phase == Hold ? betweenFadeTime_ : phase == Pause ? delayTime_ : fadeTime_; }

// Leaving ends what a node had scheduled.
void BShimmerSprite::onEnter() {
    scheduleUpdate();
    Sprite::onEnter();
}

void BShimmerSprite::update(float seconds) {
    Sprite::update(seconds);
    if (!playing_ || held_) return;
    // Whole frames are waited: a delay of 0.05 with frames of 0.02 takes three, and the excess of
    // the last is not passed on to the fade.
    if (startDelayLeft_ > 0) {
        startDelayLeft_ -= seconds;
        return;
    }
    elapsed_ += seconds;
    // Also catches phases of length 0, which end here before the division below could meet them.
    if (elapsed_ >= lengthOf(phase_)) {
        elapsed_ = 0;
        phase_ = static_cast<Phase>((phase_ + 1) % 4);
        return;
    }
    const float part = elapsed_ / lengthOf(phase_);
    // Halfway from 255 to 50 this gives 152.5, shown as 152.
    if (phase_ == FadeToFlick) showAlpha(baseAlpha_ + (flickAlpha_ - baseAlpha_) * part);
    if (phase_ == FadeToBase) showAlpha(flickAlpha_ + (baseAlpha_ - flickAlpha_) * part);
}
