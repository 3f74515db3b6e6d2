#pragma once

#include "Classes/HiddenObjects/Modes/HONightLayer.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"
#include "engine/input/Events.h"

// A search by torchlight. A tap in the dark sends the light there and takes nothing; a sliding finger drags it along.
class HOSessionModeNight : public HOSessionModeWords {
public:
    ~HOSessionModeNight() override;

    bool isLit(const engine::Vec2& location) const;

private:
    void onHOSessionOpened(HOSessionLogic* logic) override;
    void onNightLayerTouchBegan(const engine::Touch& touch);
    void onNightLayerTouchMoved(const engine::Touch& touch);
    // True where it moves the light.
    bool onTap(const engine::Vec2& location);
    void onSlide(const engine::Vec2& location);

    // No further out than the light may go.
    engine::Vec2 correctShaderPos(const engine::Vec2& position) const;
    engine::Vec2 placeOf(const engine::Vec2& location) const { return correctShaderPos(nightLayer_->convertToNodeSpace(location)); }
    float lightSize() const;
    // From the finger to the light, which it would otherwise cover; in sizes of the light.
    engine::Vec2 lightOffset() const;

    engine::WeakPtr<HONightLayer> nightLayer_;
    engine::RefPtr<engine::TouchListener> touchListener_;
    bool sliding_ = false;
    engine::Vec2 lastTouchPos_;
};
