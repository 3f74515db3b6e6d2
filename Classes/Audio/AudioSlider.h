#pragma once

#include "engine/scene/Node.h"

// A volume of the settings: a bar that bears the slider's own name, and on it a dot named "circle" that the finger drags.
class AudioSlider : public engine::Node {
public:
    enum eSliderType { SLIDER_MUSIC, SLIDER_EFFECTS, SLIDER_VOICE };

    void onNodeSetup() override;

    void setSliderType(eSliderType type) { type_ = type; }
    // Off, as at first, it takes no touches.
    void setEnableSoundLogic(bool enabled) { enabled_ = enabled; }
    // The volume just above silence, and the least that the ambient keeps then.
    void setAdditionalPercent(int extra, int minEffectsVolume);
    // Puts the dot where the saved volume is.
    void setSliderStartPos();
    void setVolume(int volume);

    // In the space of the bar, and of the slider.
    bool checkIfSliderDotTouched(const engine::Vec2& point) const { return dot_ && isNear(*dot_, point); }
    bool checkIfSliderTouched(const engine::Vec2& point) const { return dot_ && isNear(*bar_, point); }

private:
    bool isLive() const { return dot_ && enabled_ && isVisible(); }
    bool isNear(const engine::Node& part, const engine::Vec2& point) const;
    float travel() const { return bar_->getContentSize().width - 2 * dotStartX_; }
    bool onTouchBegan(const engine::Vec2& world);
    void onTouchEnded();
    void setSliderByTouchLoc(const engine::Vec2& world);

    eSliderType type_ = SLIDER_MUSIC;
    engine::Node *bar_ = nullptr, *dot_ = nullptr;
    float dotStartX_ = 0;
    int extraPercent_ = 0, minEffectsVolume_ = 0;
    bool enabled_ = false;
};
