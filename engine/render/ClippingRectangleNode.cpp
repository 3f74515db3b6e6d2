/*
 * Maps the region through the node's transform and keeps a renderer clip open while the node and
 * its children are visited. Both early returns come before beginClip(), so each begin has its end.
 */
#include "engine/render/ClippingRectangleNode.h"

namespace engine {

RefPtr<ClippingRectangleNode> ClippingRectangleNode::create(const Rect& region) {
    auto node = make<ClippingRectangleNode>();
    node->setClippingRegion(region);
    return node;
}

void ClippingRectangleNode::visit(Renderer& renderer, const Mat4& parentTransform) {
    if (!enabled_) return Node::visit(renderer, parentTransform);
    if (!isVisible()) return;
    renderer.beginClip(getGlobalZ(), parentTransform.placing(getNodeToParentTransform()).apply(region_));
    Node::visit(renderer, parentTransform);
    renderer.endClip();
}

} // namespace engine
