#pragma once

#include "engine/scene/Node.h"

#include <memory>

class SessionSnapshot;

// Effects on the picture of a whole scene. It lies above the scene and is as large.
class SessionVisualModifier : public engine::Node {
public:
    static engine::RefPtr<SessionVisualModifier> create(engine::Node* session);
    SessionVisualModifier();
    void setGameSession(engine::Node* session) { session_ = session; }

    // Blurs more with every frame until it is stopped; the last picture stays until it is hidden.
    void runDynamicBlurEffect();
    void stopDynamicBlurEffect();
    void hideBlurEffect(float seconds);
    // The smaller, the faster it blurs.
    void setBlurMaskStepDivisor(float divisor);

    void runFishEyeEffect();
    void stopFishEyeEffect() { removeViewEffectSprite(); }
    void finishFishEyeEffect() { stopFishEyeEffect(); }

    // Dives into a point of the session's node.
    void runZoomToPointEffect(const engine::Vec2& point);

protected:
    ~SessionVisualModifier() override;

private:
    enum class Effect { None, Blur, FishEye };

    void startFishEye(engine::Node& picture);
    void removeViewEffectSprite();

    engine::WeakPtr<engine::Node> session_;
    Effect effect_ = Effect::None;
    std::unique_ptr<SessionSnapshot> snapshot_;
    float fishEyeCoef_ = 0;
};
