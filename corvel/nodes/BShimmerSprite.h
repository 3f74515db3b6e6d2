/*
 * Declares a sprite that pulses between two opacities and can be driven through the common
 * animation interface. The setters restart the cycle through change, while play, stop and the
 * interface's pause and resume work on two flags that update checks before it advances. With the
 * default times one round takes 3.1 seconds: a fade of 1, a hold of 0.1, a fade of 1 back and a
 * pause of 1.
 */
#pragma once

#include "corvel/nodes/BAnimationIface.h"
#include "engine/render/Sprite.h"

// A sprite that fades to a second opacity and back, again and again, to draw the eye.
class BShimmerSprite : public engine::Sprite, public BAnimationIface {
public:
    static engine::RefPtr<BShimmerSprite> create(std::string_view path);
    static engine::RefPtr<BShimmerSprite> create(std::string_view path, const engine::Rect& rect);
    static engine::RefPtr<BShimmerSprite> createWithTexture(engine::RefPtr<engine::Texture> texture);
    static engine::RefPtr<BShimmerSprite> createWithTexture(engine::RefPtr<engine::Texture> texture, const engine::Rect& rect, bool rotated);
    static engine::RefPtr<BShimmerSprite> createWithSpriteFrame(engine::RefPtr<engine::SpriteFrame> frame);
    static engine::RefPtr<BShimmerSprite> createWithSpriteFrameName(std::string_view name);

    // Opacities run from 0 to 255, times in seconds. Each change begins the cycle anew.
    void setBaseAlpha(float alpha) { change(baseAlpha_, alpha); }
    float getBaseAlpha() const { return baseAlpha_; }
    void setFlickAlpha(float alpha) { change(flickAlpha_, alpha); }
    float getFlickAlpha() const { return flickAlpha_; }
    void setFadeTime(float seconds) { change(fadeTime_, seconds); }
    float getFadeTime() const { return fadeTime_; }
    void setBetweenFadeTime(float seconds) { change(betweenFadeTime_, seconds); }
    float getBetweenFadeTime() const { return betweenFadeTime_; }
    void setDelayTime(float seconds) { change(delayTime_, seconds); }
    float getDelayTime() const { return delayTime_; }
    void setStartDelayTime(float seconds) { change(startDelayTime_, seconds); }
    float getStartDelayTime() const { return startDelayTime_; }

    void play();
    void stop();
    void resetShimmerState();
    void onEnter() override;
    void update(float seconds) override;

    // The cycle repeats until stopped, so the loop flag has no effect here.
    void animIfaceSetIsLooped(bool) override {}
    void animIfacePlay(bool, const std::string&) override { play(); }
    void animIfaceStop() override { stop(); }
    // Phase and elapsed time are untouched by a pause, so the fade goes on from where it was. A
    // sprite that isn't playing stays still.
    void animIfaceResume() override { held_ = false; }
    void animIfacePause() override { held_ = true; }
    bool animIfaceIsSupportTracks() override { return false; }
    bool animIfaceIsSupportFrames() override { return false; }

private:
    // The order is the cycle itself: update adds one and wraps from Pause to FadeToFlick.
    enum Phase { FadeToFlick, Hold, FadeToBase, Pause };
    // place is one of this object's own settings, written before the reset so that the reset
    // already uses the new value.
    void change(float& place, float value);
    float lengthOf(Phase phase) const;
    // Drops the fraction. Values must stay within 0 to 255, since the narrowing wraps: 256 would
    // show as 0.
    void showAlpha(float alpha) { setOpacity(static_cast<uint8_t>(static_cast<int>(alpha))); }

    bool playing_ = false, held_ = false;
    float baseAlpha_ = 255, flickAlpha_ = 50;
    float fadeTime_ = 1, betweenFadeTime_ = 0.1f, delayTime_ = 1, startDelayTime_ = 0;
    // elapsed_ counts up within the current phase; startDelayLeft_ counts down and may end
    // slightly below 0.
    float elapsed_ = 0, startDelayLeft_ = 0;
    Phase phase_ = FadeToFlick;
};
