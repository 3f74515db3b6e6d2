#include "tests/engine/StageTest.h"

#include "engine/render/Scale9Sprite.h"
#include "engine/scene/Scheduler.h"

#if __has_feature(address_sanitizer)
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*taken)(const volatile void*, size_t), void (*freed)(const volatile void*));
#endif

using namespace engine;

namespace {

constexpr Color4 red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white{255, 255, 255}, black{0, 0, 0}, yellow{255, 255, 0};

RefPtr<Texture> textureOf(int width, const std::vector<Color4>& pixels) {
    auto texture = Texture::create(pixels.data(), PixelFormat::RGBA8888, width, static_cast<int>(pixels.size()) / width);
    texture->setFilter(Filter::Nearest);
    return texture;
}

class RenderSpriteTest : public StageTest {
protected:
    // Colours at the corners of a box: top left, top right, bottom left, bottom right.
    void expectCorners(const Rect& box, const std::array<Color4, 4>& colors) {
        const Image image = picture();
        const int left = static_cast<int>(box.minX()) + 2, right = static_cast<int>(box.maxX()) - 3;
        const int bottom = static_cast<int>(box.minY()) + 2, top = static_cast<int>(box.maxY()) - 3;
        EXPECT_EQ(colorAt(image, left, top), colors[0]);
        EXPECT_EQ(colorAt(image, right, top), colors[1]);
        EXPECT_EQ(colorAt(image, left, bottom), colors[2]);
        EXPECT_EQ(colorAt(image, right, bottom), colors[3]);
    }
};

TEST_F(RenderSpriteTest, picturesLieTheRightWayRound) {
    const auto texture = textureOf(2, {red, green, blue, white});
    // The same picture turned clockwise, as packs hold it.
    const auto turned = textureOf(2, {blue, red, white, green});
    const struct { const char* name; bool turned, flippedX, flippedY; std::array<Color4, 4> corners; } cases[] = {
        {"plain", false, false, false, {red, green, blue, white}},
        {"flipped x", false, true, false, {green, red, white, blue}},
        {"flipped y", false, false, true, {blue, white, red, green}},
        {"rotated", true, false, false, {red, green, blue, white}},
        {"rotated and flipped", true, true, true, {white, blue, green, red}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto sprite = Sprite::createWithTexture(c.turned ? turned : texture, {0, 0, 2, 2}, c.turned);
        sprite->setContentSize({40, 40});
        sprite->setPosition(50, 50);
        sprite->setFlippedX(c.flippedX);
        sprite->setFlippedY(c.flippedY);
        scene->addChild(sprite);
        expectCorners({30, 30, 40, 40}, c.corners);
        sprite->removeFromParent();
    }
}

TEST_F(RenderSpriteTest, trimmedPicturesKeepTheirPlace) {
    // A picture of 40 x 20 whose only content is a box of 10 x 10 in its top left corner.
    const auto frame = SpriteFrame::create(textureOf(1, {red}), {0, 0, 10, 10}, false, {-15, 5}, {40, 20});
    auto sprite = Sprite::createWithFrame(frame);
    sprite->setAnchorPoint({0, 0});
    scene->addChild(sprite);
    EXPECT_EQ(sprite->getContentSize(), Size(40, 20));

    const struct { Size size; bool stretched, flipped; Rect shown; } cases[] = {
        {{40, 20}, true, false, {0, 10, 10, 10}},
        {{40, 20}, true, true, {30, 10, 10, 10}},
        {{80, 40}, true, false, {0, 20, 20, 20}},
        {{80, 40}, false, false, {20, 20, 10, 10}},
    };
    for (const auto& c : cases) {
        sprite->setContentSize(c.size);
        sprite->setStretched(c.stretched);
        sprite->setFlippedX(c.flipped);
        const Image image = picture();
        Rect shown(200, 100, 0, 0);
        int count = 0;
        for (int y = 0; y < 100; ++y) {
            for (int x = 0; x < 200; ++x) {
                if (colorAt(image, x, y) != red) continue;
                shown.origin = {std::min(shown.origin.x, static_cast<float>(x)), std::min(shown.origin.y, static_cast<float>(y))};
                ++count;
            }
        }
        EXPECT_EQ(shown.origin, c.shown.origin);
        EXPECT_EQ(count, c.shown.size.width * c.shown.size.height);
    }
}

TEST_F(RenderSpriteTest, partsBeyondTheEdgeGoOnWithItsPixels) {
    auto sprite = Sprite::createWithTexture(textureOf(2, {red, green, blue, white}), {-10, -10, 22, 22});
    sprite->setPosition(50, 50);
    scene->addChild(sprite);
    expectCorners({39, 39, 22, 22}, {red, green, blue, white});
    // The middle of the picture lies at its right place in the window.
    EXPECT_EQ(colorAt(picture(), 48, 52), red);

    // Another part in the same node, in its own size.
    sprite->setVertexRect({0, 0, 1, 1});
    EXPECT_EQ(sprite->getContentSize(), Size(22, 22));
    EXPECT_EQ(sprite->getTextureRect(), Rect(0, 0, 1, 1));
    EXPECT_EQ(colorAt(picture(), 42, 58), black);
}

TEST_F(RenderSpriteTest, bordersKeepTheirWidth) {
    // Nine fields of one pixel, each to be told from its neighbours.
    const std::vector<Color4> fields = {red, green, red, blue, white, blue, yellow, green, yellow};
    auto sprite = Scale9Sprite::createWithTexture(textureOf(3, fields));
    sprite->setAnchorPoint({0, 0});
    sprite->setScale(10);
    scene->addChild(sprite);

    // Which column of the picture shows at a place, in tenths of a point.
    const struct { const char* name; float left, right, width; std::vector<std::pair<int, Color4>> shown; } cases[] = {
        {"borders of one pixel", 1, 1, 9, {{5, blue}, {12, white}, {78, white}, {85, blue}}},
        {"none: all stretches", 0, 0, 9, {{5, blue}, {28, blue}, {32, white}, {58, white}, {62, blue}}},
        {"one only", 1, 0, 9, {{8, blue}, {12, white}, {48, white}, {52, blue}}},
        {"wider than the picture", 30, 30, 3, {{5, blue}, {15, white}, {25, blue}}},
        {"as wide as the picture", 1.5f, 1.5f, 9, {{8, blue}, {12, white}, {78, white}, {82, blue}}},
        {"no room for the borders", 1, 1, 1, {{2, blue}, {8, blue}, {12, black}}},
        {"less than nothing", -5, -5, 9, {{28, blue}, {32, white}, {62, blue}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        sprite->setContentSize({c.width, 3});
        sprite->setInsetLeft(c.left);
        sprite->setInsetRight(c.right);
        const Image image = picture();
        for (const auto& [x, color] : c.shown) EXPECT_EQ(colorAt(image, x, 15), color) << "at " << x;
        EXPECT_EQ(colorAt(image, static_cast<int>(c.width * 10) + 1, 15), black);
    }

    sprite->setContentSize({9, 3});
    sprite->setInsetLeft(1);
    sprite->setInsetRight(1);
    sprite->setScale9Enabled(false);
    EXPECT_EQ(colorAt(picture(), 28, 15), blue);
    sprite->setState(Scale9Sprite::State::Grey);
    const Color4 grey = colorAt(picture(), 28, 15);
    EXPECT_TRUE(grey.r == grey.g && grey.g == grey.b && grey.r > 0 && grey.r < 255);
}

TEST_F(RenderSpriteTest, insetsAndCentreAreTwoWordsForOneThing) {
    auto sprite = Scale9Sprite::createWithTexture(Texture::create(nullptr, PixelFormat::RGBA8888, 50, 50));
    EXPECT_EQ(sprite->getCapInsets(), Rect(0, 0, 50, 50));
    sprite->setCapInsets({5, 6, 40, 30});
    EXPECT_EQ(sprite->getCapInsets(), Rect(5, 6, 40, 30));
    EXPECT_EQ(sprite->getInsetRight(), 5);
    EXPECT_EQ(sprite->getInsetBottom(), 14);
    sprite->setInsetLeft(10);
    EXPECT_EQ(sprite->getCapInsets(), Rect(10, 6, 35, 30));
}

TEST_F(RenderSpriteTest, onlyTheOutlinedPartIsDrawn) {
    auto sprite = Sprite::createWithTexture(textureOf(1, {red}), {0, 0, 40, 40});
    sprite->setPosition(50, 50);
    sprite->setOutline({{0, 0}, {40, 0}, {20, 20}, {40, 40}, {0, 40}}); // a bite out of the right side
    scene->addChild(sprite);
    EXPECT_EQ(sprite->getRenderMode(), Sprite::RenderMode::Polygon);
    const Image image = picture();
    for (const int y : {31, 50, 68}) EXPECT_EQ(colorAt(image, 48, y), red);
    EXPECT_EQ(colorAt(image, 65, 50), black);
    EXPECT_EQ(colorAt(image, 65, 32), red);
}

TEST_F(RenderSpriteTest, sameLookingNeighboursAreDrawnAtOnce) {
    const auto texture = textureOf(1, {red});
    for (int i = 0; i < 20000; ++i) scene->addChild(Sprite::createWithTexture(texture));
    frames(2);
    EXPECT_EQ(stage->renderer().lastFrame().vertices, 80000u);
    EXPECT_EQ(stage->renderer().lastFrame().drawCalls, 2u); // more than one call can reach
}

#if __has_feature(address_sanitizer)
thread_local int allocations = 0;

TEST_F(RenderSpriteTest, idleScenesTakeNoMemory) {
    scene->addChild(Sprite::createWithTexture(textureOf(1, {red})));
    scene->addChild(Scale9Sprite::createWithTexture(textureOf(1, {red})));
    frames(4);
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++allocations; }, [](const volatile void*) {});
    allocations = 0;
    stage->scheduler().tick(0);
    scene->visit(stage->renderer(), {});
    EXPECT_EQ(allocations, 0);
    stage->renderer().discard();
}
#endif

} // namespace
