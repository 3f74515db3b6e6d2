#pragma once

#include "corvel/nodes/BDrawNode.h"

namespace engine {
class ClippingNode;
}

// Shows its children only inside its shape, or only outside. They hang under an inner node, which every
// operation on children means.
class BClippingNode : public BDrawNode {
public:
    BClippingNode();
    bool init() override;

    void setIsClippingEnabled(bool enabled);
    bool isClippingEnabled() const;
    void setIsInverted(bool inverted);
    bool isInverted() const;

    // Widgets that are clipped away take no touches.
    bool showsChildrenAt(const engine::Vec2& world) const override;
    void setContentSize(const engine::Size& size) override;
    void addChild(engine::RefPtr<engine::Node> child) override;
    void addChild(engine::RefPtr<engine::Node> child, int localZ) override;
    void addChild(engine::RefPtr<engine::Node> child, int localZ, int tag) override;
    void addChild(engine::RefPtr<engine::Node> child, int localZ, const std::string& name) override;
    void removeChild(engine::Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;
    engine::Node* getChildByTag(int tag) const override;
    engine::Node* getChildByName(const std::string& name) const override;
    Children& getChildren() override;
    const Children& getChildren() const override;

protected:
    ~BClippingNode() override;

private:
    engine::ClippingNode* clipper_ = nullptr; // a child
};
