#pragma once

#include "engine/scene/Node.h"

namespace engine {
class Sprite;
}

// Darkness with a hole of light in it.
class HONightLayer : public engine::Node {
public:
    static engine::RefPtr<HONightLayer> create(const engine::Size& size) { return engine::make<HONightLayer>(size); }
    bool init(const engine::Size& size);

    const engine::Vec2& getLightPosition() const { return lightNode_->getPosition(); }
    // Both end a glide that is under way.
    void setLightPosition(const engine::Vec2& position);
    void runToPosition(float seconds, const engine::Vec2& position);
    // Where it was last sent.
    const engine::Vec2& getLightPrevPosition() const { return lightPrevPosition_; }
    void setLightPrevPosition(const engine::Vec2& position) { lightPrevPosition_ = position; }
    float getLightSize() const { return lightSize_; }
    void setLightSize(float size) { lightSize_ = size; }

    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;

private:
    using Node::init;

    float lightSize_ = 0;
    engine::Vec2 lightPrevPosition_, lastDrawnPosition_;
    engine::Size lighterSize_;
    engine::Sprite* lighter_ = nullptr;
    engine::Node* lightNode_ = nullptr;
};
