#pragma once

#include "engine/scene/Node.h"

namespace engine {
class RenderTexture;
class Sprite;
}

// Stands in for a node made of many and shows it as one flat picture, which can be faded or tinted as a whole.
// The node goes on living, unseen, for as long as the cloner does.
class NodeCloner : public engine::Node {
public:
    // With takeChildren the target's children stay out of the picture and become the cloner's. Null without a target.
    static engine::RefPtr<NodeCloner> create(engine::Node* target, bool takeChildren);
    NodeCloner();
    bool init(engine::Node* target, bool takeChildren);

    engine::Node* getTarget() const { return target_.get(); }
    // Null for a target without a size.
    engine::Sprite* getDisplayedSprite() const { return sprite_.get(); }

    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;

protected:
    ~NodeCloner() override;

private:
    using Node::init;
    void takePlace(bool takeChildren);
    void createTexture();
    void createDisplayedSprite();

    engine::RefPtr<engine::Node> target_;
    engine::RefPtr<engine::RenderTexture> texture_;
    engine::RefPtr<engine::Sprite> sprite_;
    bool due_ = true; // every second frame
};
