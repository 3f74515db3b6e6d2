#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "corvel/particles/BMagicParticle.h"

class HintTailListener {
public:
    virtual ~HintTailListener() = default;
    virtual void onTailReachEndPos() {}
};

// The spark that flies from the hint button to what a hint points at.
class HintTail : public BMagicParticle, public AudioProvider {
public:
    HintTail();
    bool init() override;

    // Sends a new one from the hint button to a place in the world, and answers how long it flies. The parent's end is the tail's.
    static float launch(engine::Node& parent, const engine::Vec2& target, HintTailListener* listener, bool silent = false);
    // The ring of sparks that marks where it has landed, not started yet; null where the effect is missing.
    static engine::RefPtr<BMagicParticle> createCircle(engine::Node& parent, const engine::Vec2& target, float scale);

private:
    float runTail(const engine::Vec2& from, const engine::Vec2& to);
    void onTailReachEndPos();

    HintTailListener* listener_ = nullptr;
};
