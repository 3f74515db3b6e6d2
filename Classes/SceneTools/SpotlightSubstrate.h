#pragma once

#include "engine/render/RenderTexture.h"

// Darkness, as dense as the node is opaque, into which its children are drawn anew in every frame.
class SpotlightSubstrate : public engine::RenderTexture {
public:
    static engine::RefPtr<SpotlightSubstrate> create(int width, int height);

    // So many more times; then it keeps its picture.
    void turnOnRenderOnceMode(int count);
    void turnOffRenderOnceMode();
    engine::Size getSubstrateSize() const;

    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;

private:
    std::optional<int> rendersLeft_;
};
