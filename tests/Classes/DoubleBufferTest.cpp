#include "Classes/Resources/DoubleBufferTexturesRenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Layout.h"
#include "tests/engine/StageTest.h"

namespace {

// Each pass draws the one before it, 20 points further right.
class DoubleBufferTest : public StageTest, public DoubleBufferTexturesRenderTextureListener {
protected:
    void onTargetRenderEnd() override {
        results.push_back(buffer->getRETTexture());
        echo = engine::Sprite::createWithTexture(results.back());
        echo->setFlippedY(true);
        echo->setAnchorPoint({0, 0});
        echo->setPosition(20, 0);
        buffer->setRenderTarget(echo.get());
    }

    engine::RefPtr<DoubleBufferTexturesRenderTexture> buffer = DoubleBufferTexturesRenderTexture::create(100, 50);
    engine::RefPtr<engine::Sprite> echo;
    std::vector<engine::Texture*> results;
};

TEST_F(DoubleBufferTest, aPassSeesTheOneBeforeIt) {
    const auto square = engine::Layout::create();
    square->setBackground(engine::Layout::Background::Solid);
    square->setBackgroundColor({255, 0, 0});
    square->setContentSize({10, 10});
    buffer->setRenderTarget(square.get());
    buffer->setDoubleBufferTexturesRenderTextureListener(this);
    scene->addChild(buffer);
    frames(1);
    EXPECT_TRUE(results.empty());

    buffer->setAutoDraw(true);
    frames(3);
    ASSERT_EQ(results.size(), 3u);
    EXPECT_TRUE(results[0] != results[1] && results[0] == results[2]);
    EXPECT_EQ(colorAt(buffer->newImage(), 45, 5), engine::Color4(255, 0, 0));
    EXPECT_EQ(colorAt(buffer->newImage(), 45, 45).a, 0);
    EXPECT_EQ(colorAt(picture(), 45, 5), engine::Color4(0, 0, 0));
}

} // namespace
