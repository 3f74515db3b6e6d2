#include "tests/engine/StageTest.h"

#include "engine/files/Files.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/ClippingRectangleNode.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Polygon.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"

#include <filesystem>
#include <random>

using namespace engine;

namespace {

constexpr Color4 red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, black{0, 0, 0};

std::vector<Vec2> pie(float degreesOpen, int steps) {
    std::vector<Vec2> points{{0, 0}};
    for (int i = 0; i <= steps; ++i) {
        const float angle = radians(90 - degreesOpen * static_cast<float>(i) / static_cast<float>(steps));
        points.push_back(Vec2(std::cos(angle), std::sin(angle)) * 100);
    }
    return points;
}

float area(std::span<const Vec2> points) {
    float sum = 0;
    for (size_t i = 0; i < points.size(); ++i) sum += points[i].cross(points[(i + 1) % points.size()]);
    return std::abs(sum) / 2;
}

TEST(Triangulate, trianglesFillTheOutlineOnce) {
    const struct { const char* name; std::vector<Vec2> outline; } cases[] = {
        {"arrow", {{0, 0}, {10, 5}, {0, 10}, {4, 5}}},
        {"comb", {{0, 0}, {9, 0}, {9, 9}, {8, 9}, {8, 1}, {5, 1}, {5, 9}, {4, 9}, {4, 1}, {1, 1}, {1, 9}, {0, 9}}},
        {"corners on a line", {{0, 0}, {5, 0}, {10, 0}, {10, 10}, {5, 10}, {0, 10}}},
        {"narrow pie", pie(20, 40)},
        {"most of a pie", pie(300, 400)},
        {"whole pie", pie(360, 480)},
    };
    for (const auto& c : cases) {
        for (const bool backwards : {false, true}) {
            SCOPED_TRACE(std::string(c.name) + (backwards ? " backwards" : ""));
            auto outline = c.outline;
            if (backwards) std::reverse(outline.begin(), outline.end());
            const auto triangles = triangulate(outline);
            ASSERT_EQ(triangles.size(), (outline.size() - 2) * 3);
            float sum = 0;
            for (size_t i = 0; i < triangles.size(); i += 3)
                sum += area(std::array{outline[triangles[i]], outline[triangles[i + 1]], outline[triangles[i + 2]]});
            EXPECT_NEAR(sum / area(outline), 1, 1e-3);
        }
    }
    // One that crosses itself ends all the same.
    std::mt19937 random(1);
    std::vector<Vec2> tangle(200);
    for (Vec2& point : tangle) point = {static_cast<float>(random() % 100), static_cast<float>(random() % 100)};
    EXPECT_EQ(triangulate(tangle).size(), 198u * 3);
}

class RenderShapeTest : public StageTest {
protected:
    RefPtr<DrawNode> box(const Color4F& color, const Rect& rect) {
        auto node = DrawNode::create();
        node->drawSolidRect(rect.origin, {rect.maxX(), rect.maxY()}, color);
        return node;
    }
    void expectColors(std::initializer_list<std::pair<Vec2, Color4>> colors) {
        const Image image = picture();
        for (const auto& [at, color] : colors)
            EXPECT_EQ(colorAt(image, static_cast<int>(at.x), static_cast<int>(at.y)), color) << "at " << at.x << ", " << at.y;
    }
};

TEST_F(RenderShapeTest, linesAreAsWideAsAsked) {
    auto lines = DrawNode::create(4);
    lines->drawRect({50, 50}, {10, 10}, {1, 0, 0, 1});
    lines->drawLine({100, 20}, {100, 60}, {0, 1, 0, 1});
    lines->drawLine({150, 20}, {150, 20}, {0, 1, 0, 1});
    scene->addChild(lines);
    expectColors({{{8, 8}, red}, {{11, 11}, red}, {{12, 12}, black}, {{51, 51}, red}, {{52, 30}, black}, {{98, 40}, green}, {{101, 40}, green},
                  {{97, 40}, black}, {{102, 40}, black}, {{100, 61}, black}, {{150, 20}, black}});

    // Half of the red, from the line's own alpha and the parent's opacity.
    lines->clear();
    lines->drawSolidRect({0, 0}, {50, 50}, {1, 0, 0, 0.5f});
    scene->setCascadeOpacity(true);
    scene->setOpacity(128);
    EXPECT_NEAR(colorAt(picture(), 20, 20).r, 64, 1);
}

TEST_F(RenderShapeTest, shapesCutWhateverTheyAreMadeOf) {
    // Two overlapping boxes of no opacity: a pixel that both cover must not count twice.
    auto shape = box({1, 1, 1, 0}, {0, 0, 40, 40});
    shape->drawSolidRect({20, 0}, {60, 40}, {1, 1, 1, 0});
    auto outer = ClippingNode::create(shape);
    outer->setPosition(20, 20);
    auto all = box({1, 0, 0, 1}, {-100, -100, 400, 400});
    all->setGlobalZ(1.0e9f); // what windows do to their nodes must not carry one out of its frame
    outer->addChild(all);
    scene->addChild(outer);
    expectColors({{{22, 22}, red}, {{50, 50}, red}, {{78, 58}, red}, {{82, 50}, black}, {{10, 50}, black}});

    // Inside it, another that shows only what its shape leaves free.
    auto inner = ClippingNode::create(box({1, 1, 1, 1}, {10, 10, 20, 100}));
    inner->setInverted(true);
    inner->setGlobalZ(1.0e9f);
    auto cover = box({0, 0, 1, 1}, {-100, -100, 400, 400});
    cover->setGlobalZ(2.0e9f);
    inner->addChild(cover);
    outer->addChild(inner);
    expectColors({{{22, 22}, blue}, {{35, 50}, red}, {{70, 50}, blue}, {{90, 50}, black}, {{35, 90}, black}});

    outer->setInverted(true);
    expectColors({{{22, 22}, black}, {{35, 10}, blue}, {{35, 70}, red}, {{90, 50}, blue}});
    // What comes later is whole again.
    scene->addChild(box({0, 1, 0, 1}, {0, 0, 200, 5}));
    expectColors({{{30, 2}, green}, {{190, 2}, green}});
}

TEST_F(RenderShapeTest, rectanglesCutOnALetterboxedScreen) {
    stage->screen().setDesignSize({100, 100}, ResolutionPolicy::ShowAll); // 50 pixels of bar on either side
    auto outer = ClippingRectangleNode::create({10, 10, 40, 40}), inner = ClippingRectangleNode::create({30, 0, 100, 100});
    outer->addChild(box({1, 0, 0, 1}, {0, 0, 100, 100}));
    outer->addChild(inner);
    inner->addChild(box({0, 0, 1, 1}, {0, 0, 100, 100}));
    scene->addChild(outer);
    expectColors({{{59, 20}, black}, {{61, 20}, red}, {{79, 20}, red}, {{81, 20}, blue}, {{99, 49}, blue}, {{101, 20}, black}, {{90, 51}, black}});
    outer->setClippingEnabled(false);
    expectColors({{{51, 90}, red}, {{90, 90}, blue}, {{49, 90}, black}, {{151, 90}, black}});
}

TEST_F(RenderShapeTest, picturesOfNodes) {
    auto texture = RenderTexture::create(60, 40);
    // Inside a frame that would cut the picture if it reached that far; in the picture, one of its own.
    auto frame = ClippingRectangleNode::create({100, 0, 100, 100});
    auto part = ClippingNode::create(box({1, 1, 1, 0}, {0, 0, 30, 40}));
    part->addChild(box({1, 0, 0, 1}, {0, 0, 60, 20}));
    part->addChild(box({0, 1, 0, 0.5f}, {0, 20, 60, 20}));
    texture->addChild(part);
    texture->setAutoDraw(true);
    frame->addChild(texture);
    texture->setPosition(0, 0);
    texture->getSprite()->setPosition(150, 50);
    scene->addChild(frame);
    expectColors({{{125, 35}, red}, {{125, 65}, {0, 128, 0}}, {{155, 35}, black}});

    const Image image = texture->newImage();
    EXPECT_EQ(colorAt(image, 5, 5), red);
    EXPECT_EQ(colorAt(image, 5, 35), Color4(0, 255, 0, 128)); // as files hold colours
    EXPECT_EQ(colorAt(image, 35, 5).a, 0);

    // Its rows lie bottom up: others turn it over.
    auto sprite = Sprite::createWithTexture(RefPtr<Texture>(texture->getTexture()));
    sprite->setPosition(30, 50);
    scene->addChild(sprite);
    EXPECT_EQ(colorAt(picture(), 5, 65), red);
    sprite->setScaleY(-1);
    EXPECT_EQ(colorAt(picture(), 5, 35), red);

    // Drawn by hand, it keeps what is not wiped.
    texture->setAutoDraw(false);
    texture->begin();
    box({0, 0, 1, 1}, {0, 0, 10, 10})->visit(stage->renderer(), {});
    texture->end();
    expectColors({{{122, 32}, blue}, {{135, 35}, red}});
}

TEST_F(RenderShapeTest, savedPicturesSayWhereTheyLie) {
    const auto folder = std::filesystem::temp_directory_path() / ("saved-pictures-" + std::to_string(getpid()));
    Files::get().setWritableFolder(folder.string());
    std::vector<std::string> places;
    for (const char* name : {"shot.png", "nowhere/shot.png"})
        RenderTexture::create(10, 10)->saveToFile(name, true, [&](RenderTexture&, const std::string& path) { places.push_back(path); });
    frames(1);
    EXPECT_EQ(places, (std::vector<std::string>{folder / "shot.png", ""}));
    EXPECT_TRUE(Image::decode(Files::get().readBytes(places[0])));
    std::filesystem::remove_all(folder);
}

// Reads a picture back while the frame that it belongs to is being drawn.
class Snapshot : public Node {
public:
    RefPtr<RenderTexture> texture = RenderTexture::create(20, 20);
    RefPtr<Node> target;
    Image image;

    void draw(Renderer& renderer, const Mat4&) override {
        renderer.call(getGlobalZ(), this, [this, &renderer] {
            texture->begin({Color4F(0, 0, 0, 1), 1.0f, 0});
            target->visit(renderer, {});
            texture->end();
            renderer.execute();
            image = texture->newImage();
        });
    }
};

TEST_F(RenderShapeTest, drawingInTheMidstOfDrawing) {
    auto snapshot = make<Snapshot>();
    snapshot->target = box({0, 0, 1, 1}, {0, 0, 20, 20});
    scene->addChild(box({1, 0, 0, 1}, {0, 0, 50, 50}));
    scene->addChild(snapshot);
    scene->addChild(box({0, 1, 0, 1}, {100, 0, 50, 50}));
    expectColors({{{40, 40}, red}, {{140, 40}, green}, {{10, 90}, black}});
    EXPECT_EQ(colorAt(snapshot->image, 10, 10), blue);
}

} // namespace
