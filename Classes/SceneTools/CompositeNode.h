#pragma once

#include "engine/scene/Node.h"

#include <vector>

// Layers that hang under different parents but are one thing to the player. It holds none of them.
class CompositeNode {
public:
    CompositeNode() = default;
    explicit CompositeNode(std::vector<engine::Node*> layers);

    void setPosition(const engine::Vec2& position);
    void setVisible(bool visible);
    // The first layer's; each next lies one higher.
    void setLocalZOrder(int z);
    // Each layer runs a copy.
    void runAction(const engine::RefPtr<engine::Action>& action);
    // The last of that name.
    engine::Node* getLayerByName(const std::string& name) const;

private:
    std::vector<engine::Node*> layers_;
};
