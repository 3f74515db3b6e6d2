#pragma once

#include "Classes/Resources/DoubleBufferTexturesRenderTextureListener.h"
#include "engine/render/Sprite.h"

#include <functional>

class DoubleBufferTexturesRenderTexture;

// A picture of a whole scene, laid over it: as it was, or more blurred with every frame. The picture is taken when the
// next frame is drawn, so there may be none: nothing that the game waits for may hang on it.
class SessionSnapshot : private DoubleBufferTexturesRenderTextureListener {
public:
    // The picture becomes a child of the screen, and goes with this object.
    explicit SessionSnapshot(engine::Node& screen);
    SessionSnapshot(const SessionSnapshot&) = delete;
    ~SessionSnapshot() override;

    void take(engine::Node& session, std::function<void(engine::Sprite&)> onTaken);
    void startBlurring(engine::Node& session);
    // The picture stays as it is.
    void stop();
    void clear();
    void fadeOut(float seconds);

    // The smaller, the faster it blurs.
    void setMaskStepDivisor(float divisor) { maskStepDivisor_ = divisor > 0 ? divisor : 0.001f; }

private:
    void onTargetRenderEnd() override;
    void applyBlurShader(engine::Sprite& sprite) const;

    engine::Node& screen_;
    engine::RefPtr<DoubleBufferTexturesRenderTexture> texture_;
    engine::RefPtr<engine::Sprite> shown_, source_; // the latter is what the next pass draws
    std::function<void(engine::Sprite&)> onTaken_;
    float maskStepDivisor_ = 0.35f;
};
