#include "tests/engine/StageTest.h"

#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/FadeScene.h"
#include "engine/scene/Scheduler.h"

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

TEST_F(StageTest, theLastSceneAskedForComes) {
    stage->run(Scene::create());
    stage->run(scene);
    frames(1);
    EXPECT_EQ(stage->runningScene(), scene.get());
}

TEST_F(StageTest, aSceneThatLoadsLongStillFadesIn) {
    const auto next = Scene::create();
    stage->run(FadeScene::create(0.5f, next));
    frames(1);
    frames(1, 3);
    EXPECT_NE(stage->runningScene(), next.get());
    frames(40);
    EXPECT_EQ(stage->runningScene(), next.get());
}

} // namespace
