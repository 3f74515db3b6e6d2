/*
 * Has the renderer record the stencil's shape, then draws the node and its children against it. A
 * stencil without a parent gets its enter, exit and cleanup calls from here; one in the scene gets
 * them from its parent, and a second call would upset it.
 */
#include "engine/render/ClippingNode.h"

namespace engine {

RefPtr<ClippingNode> ClippingNode::create(RefPtr<Node> stencil) {
    auto node = make<ClippingNode>();
    node->setStencil(std::move(stencil));
    return node;
}

void ClippingNode::setStencil(RefPtr<Node> stencil) {
    if (stencil_ == stencil) return;
    // The old stencil has to leave before the pointer changes, as ownsStencil() looks at the
    // current one.
    if (ownsStencil() && stencil_->isRunning()) stencil_->onExit();
    stencil_ = std::move(stencil);
    if (ownsStencil() && isRunning()) stencil_->onEnter();
}

void ClippingNode::onEnter() {
    if (ownsStencil()) stencil_->onEnter();
    Node::onEnter();
}

void ClippingNode::onExit() {
    Node::onExit();
    if (ownsStencil()) stencil_->onExit();
}

void ClippingNode::cleanup() {
    if (ownsStencil()) stencil_->cleanup();
    Node::cleanup();
}

void ClippingNode::visit(Renderer& renderer, const Mat4& parentTransform) {
    if (!stencil_) return Node::visit(renderer, parentTransform);
    if (!isVisible()) return;
    // The shape is what is visited between beginClipShape() and beginClipped(), so this order is
    // fixed.
    renderer.beginClipShape(getGlobalZ(), inverted_);
    // Includes this node's own transform, since the stencil lies in its space.
    stencil_->visit(renderer, parentTransform.placing(getNodeToParentTransform()));
    renderer.beginClipped();
    Node::visit(renderer, parentTransform);
    renderer.endClipShape();
}

} // namespace engine
