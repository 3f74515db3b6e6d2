#pragma once

#include "engine/scene/Node.h"

namespace engine {

// Lets the running scene sink into black and another rise out of it. Both live until it is over.
class FadeScene : public Scene {
public:
    static RefPtr<FadeScene> create(float seconds, RefPtr<Scene> next);

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;
    void visit(Renderer& renderer, const Mat4& parentTransform) override;

private:
    friend class Stage;
    float duration_ = 0, elapsed_ = 0;
    bool started_ = false;
    RefPtr<Scene> old_, next_;
};

} // namespace engine
