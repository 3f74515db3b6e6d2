#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace engine {

// Shows its children only inside the shape of another node, or only outside. All that the other node draws counts,
// transparent or not. It may be a node of the scene or belong to this one alone; either way it lies in this node's
// space. Without it the children are shown whole.
class ClippingNode : public Node {
public:
    static RefPtr<ClippingNode> create(RefPtr<Node> stencil = nullptr);

    void setStencil(RefPtr<Node> stencil);
    Node* getStencil() const { return stencil_.get(); }
    void setInverted(bool inverted) { inverted_ = inverted; }
    bool isInverted() const { return inverted_; }

    void onEnter() override;
    void onExit() override;
    void cleanup() override;
    void visit(Renderer& renderer, const Mat4& parentTransform) override;

private:
    // Whether nobody else looks after the stencil.
    bool ownsStencil() const { return stencil_ && !stencil_->getParent(); }

    RefPtr<Node> stencil_;
    bool inverted_ = false;
};

} // namespace engine
