#include "Classes/Nodes/QVRenderTexture.h"
#include "Classes/SceneTools/CompositeNode.h"
#include "engine/actions/Changes.h"
#include "engine/render/DrawNode.h"
#include "tests/engine/StageTest.h"

namespace {

class LayeredNodesTest : public StageTest {
protected:
    static engine::RefPtr<engine::DrawNode> bar(float width, const engine::Color4F& color) {
        const auto node = engine::DrawNode::create();
        node->drawSolidRect({0, 0}, {width, 50}, color);
        return node;
    }
};

TEST_F(LayeredNodesTest, aLivePictureShowsItsTargetOverItsChildrenWhileThatLives) {
    const auto live = QVRenderTexture::create(100, 50);
    auto target = bar(20, {1, 0, 0, 1});
    live->addChild(bar(60, {0, 1, 0, 1}));
    live->setRenderTarget(target.get());
    live->setAutoDraw(true);
    scene->addChild(live);
    frames(1);
    EXPECT_EQ(colorAt(live->newImage(), 10, 25), engine::Color4(255, 0, 0));
    EXPECT_EQ(colorAt(live->newImage(), 40, 25), engine::Color4(0, 255, 0));

    target = nullptr;
    frames(2);
    EXPECT_EQ(colorAt(live->newImage(), 10, 25), engine::Color4(0, 255, 0));
}

TEST_F(LayeredNodesTest, layersStayInTheirOrderAndEachRunsTheWholeAction) {
    const auto back = engine::Node::create(), front = engine::Node::create();
    scene->addChild(back);
    scene->addChild(front);
    CompositeNode both({back.get(), nullptr, front.get()});
    both.setLocalZOrder(7);
    both.setPosition({5, 5});
    both.runAction(engine::moveBy(0.1f, {10, 0}));
    frames(20);
    EXPECT_EQ(std::pair(back->getLocalZ(), front->getLocalZ()), std::pair(7, 8));
    for (const auto& layer : {back, front}) EXPECT_NEAR(layer->getPositionX(), 15, 0.01);
}

} // namespace
