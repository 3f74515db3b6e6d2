#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace engine {

// Cuts its children off at a rectangle in its own space. Faster than a shape, but always upright on the screen:
// a turned rectangle cuts at the box around it.
class ClippingRectangleNode : public Node {
public:
    static RefPtr<ClippingRectangleNode> create(const Rect& region = {});

    void setClippingRegion(const Rect& region) { region_ = region; }
    void setClippingEnabled(bool enabled) { enabled_ = enabled; }
    bool isClippingEnabled() const { return enabled_; }

    bool showsChildrenAt(const Vec2& world) const override { return !enabled_ || region_.contains(convertToNodeSpace(world)); }
    void visit(Renderer& renderer, const Mat4& parentTransform) override;

private:
    Rect region_;
    bool enabled_ = true;
};

} // namespace engine
