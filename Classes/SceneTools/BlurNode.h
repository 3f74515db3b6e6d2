#pragma once

#include "Classes/Resources/DoubleBufferTexturesRenderTextureListener.h"
#include "Classes/SceneTools/BlurNodeListener.h"
#include "engine/scene/Node.h"

class DoubleBufferTexturesRenderTexture;

namespace engine {
class Sprite;
}

// Takes a node out of focus with all that is on it, as far as its size reaches, pass by pass, and back.
// It steps into the target's place and becomes its parent, and shows it fully, unscaled, whatever its view says.
class BlurNode : public engine::Node, private DoubleBufferTexturesRenderTextureListener {
public:
    // Null without a target.
    static engine::RefPtr<BlurNode> create(engine::Node* target);
    BlurNode();
    bool init(engine::Node* target);

    engine::Node* getTarget() const { return target_.get(); }
    // Null is ignored.
    void setBlurNodeListener(BlurNodeListener* listener);
    void removeBlurNodeListener() { listener_ = nullptr; }

    // The step is a part of the picture's size. Smooth, its margins are softened too. Nothing while it is blurred.
    void blur(int passes, float maskStep, float seconds, bool smooth);
    // Nothing until the last pass is over.
    void unblur(float seconds, bool smooth);

    void update(float seconds) override;
    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;

protected:
    ~BlurNode() override;

private:
    enum class State { Sharp, Blurring, Blurred };

    using Node::init;
    void onTargetRenderEnd() override;
    engine::RefPtr<engine::Sprite> createSpriteForBlur() const;
    void createDisplayedSprite();
    void dropTexture();
    void smoothMarginsForNode(engine::Node& node) const;
    void tell(void (BlurNodeListener::*heard)(BlurNode*));

    engine::RefPtr<engine::Node> target_;
    engine::RefPtr<engine::Node> source_;      // what the next pass draws
    engine::RefPtr<engine::Sprite> displayed_; // what the player sees in the target's place
    engine::RefPtr<DoubleBufferTexturesRenderTexture> texture_;
    BlurNodeListener* listener_ = nullptr;
    State state_ = State::Sharp;
    bool smooth_ = false;
    int passesLeft_ = 0, passesToDraw_ = 0;
    float maskStep_ = 0, interval_ = 0, untilNextPass_ = 0;
};
