#pragma once

#include "engine/scene/Node.h"

namespace engine {
class ClippingNode;
class RenderTexture;
class Sprite;
}

// Shows a part of a sibling once more, in an oval as large as the node: what lies behind it, enlarged, or what stands
// above it, upside down in waves.
class Mirror : public engine::Node {
public:
    Mirror();
    bool init() override;
    void setContentSize(const engine::Size& size) override;

    void setMirrored(const std::string& name) { mirrored_ = name; }
    const std::string& getMirrored() const { return mirrored_; }
    void setZoom(float zoom) { zoom_ = zoom; }
    float getZoom() const { return zoom_; }
    void setReflecting(bool reflecting);
    bool isReflecting() const { return reflecting_; }

    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;

protected:
    ~Mirror() override;

private:
    void makePicture();

    std::string mirrored_;
    float zoom_ = 1;
    bool reflecting_ = false;
    engine::RefPtr<engine::RenderTexture> picture_;
    engine::RefPtr<engine::ClippingNode> oval_;
    engine::RefPtr<engine::Sprite> glass_;
};
