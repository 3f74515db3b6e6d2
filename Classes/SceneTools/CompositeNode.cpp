/*
 * Hands position, visibility, depth and actions on to each of its layers in turn. The layers are
 * plain pointers, so a layer must not be destroyed while it is still listed here.
 */
#include "Classes/SceneTools/CompositeNode.h"

using engine::Node;

// Nulls are dropped once here, which lets the loops below dereference without a check.
CompositeNode::CompositeNode(std::vector<Node*> layers) : layers_(std::move(layers)) { std::erase(layers_, nullptr); }

void CompositeNode::setPosition(const engine::Vec2& position) {
    for (Node* layer : layers_) layer->setPosition(position);
}

void CompositeNode::setVisible(bool visible) {
    for (Node* layer : layers_) layer->setVisible(visible);
}

void CompositeNode::setLocalZOrder(int z) {
    // Three layers and a z of 5 give 5, 6 and 7.
    for (Node* layer : layers_) layer->setLocalZ(z++);
}

void CompositeNode::runAction(const engine::RefPtr<engine::Action>& action) {
    for (Node* layer : layers_)
        if (const auto copy = action ? action->clone() : nullptr) layer->runAction(copy);
}

Node* CompositeNode::getLayerByName(const std::string& name) const {
    // Searched from the back, so a later layer wins over an earlier one of the same name.
    const auto found = std::find_if(layers_.rbegin(), layers_.rend(), [&](const Node* layer) { return layer->getName() == name; });
    return found == layers_.rend() ? nullptr : *found;
}
