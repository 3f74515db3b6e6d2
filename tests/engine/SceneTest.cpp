#include "tests/engine/StageTest.h"

#include "engine/render/Sprite.h"

using namespace engine;

namespace {

RefPtr<Sprite> square(const Color3& color, const Vec2& position, float side = 20) {
    const uint8_t white[4] = {255, 255, 255, 255};
    auto sprite = Sprite::createWithTexture(Texture::create(white, PixelFormat::RGBA8888, 1, 1));
    sprite->setScale(side);
    sprite->setColor(color);
    sprite->setPosition(position);
    return sprite;
}

TEST_F(StageTest, whoIsDrawnAboveWhom) {
    auto red = square({255, 0, 0}, {50, 50}), green = square({0, 255, 0}, {50, 50});
    scene->addChild(red);
    scene->addChild(green);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(0, 255, 0));
    red->setLocalZ(1);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(255, 0, 0));
    green->setGlobalZ(1);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(0, 255, 0));
    EXPECT_EQ(colorAt(picture(), 80, 50), Color4(0, 0, 0));
    EXPECT_EQ(stage->renderer().lastFrame().vertices, 8u);
}

} // namespace
