#include "tests/engine/StageTest.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Program.h"
#include "engine/skeleton/SkeletonRenderer.h"

#include <filesystem>
#include <random>

using namespace engine;

namespace {

std::string dataFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path().string() + "/test-data/"; }

// The files of downloaded packs arrive cut and scrambled.
class SkeletonRendererTest : public StageTest {
protected:
    SkeletonRendererTest() { Files::get().setPackageFolder(dataFolder()); }
};

TEST_F(SkeletonRendererTest, survivesDamagedFiles) {
    std::mt19937 random(7);
    const auto damaged = [&](std::string bytes) {
        const auto place = [&] { return random() % bytes.size(); };
        if (random() % 3 == 0) bytes.resize(place());
        for (unsigned left = random() % 6; left > 0 && !bytes.empty(); --left) bytes[place()] = static_cast<char>(random());
        return bytes;
    };
    for (const std::string name : {"skeletons/lantern-cat", "skeletons/raven"}) {
        std::string error;
        const std::string atlasText = Files::get().readText(name + ".atlas");
        const auto atlas = SkeletonAtlas::parse(atlasText, error);
        ASSERT_TRUE(atlas) << error;
        const std::string packed = Files::get().readBytes(name + ".skel"), json = Files::get().readBytes(name + ".json");
        EXPECT_EQ(readSkeletonBinary(packed, atlas).error, "");
        EXPECT_EQ(readSkeletonJson(json, atlas).error, "");
        for (int i = 0; i < 40; ++i) {
            SkeletonAtlas::parse(damaged(atlasText), error);
            for (const SkeletonFile& file : {readSkeletonBinary(damaged(packed), atlas), readSkeletonJson(damaged(json), atlas)}) {
                EXPECT_EQ(file.error.empty(), file.skeleton != nullptr);
                if (!file.skeleton) continue;
                // What still reads must also play and find its corners.
                Skeleton skeleton(file.skeleton);
                for (const auto& animation : file.skeleton->animations)
                    animation.pose(animation.duration / 2, file.skeleton->setup, file.skeleton->easings, skeleton.pose);
                skeleton.updateWorldTransform();
                for (const auto& attachment : file.skeleton->attachments) {
                    auto vertices = attachment.vertices.vertices;
                    if (attachment.isPicture()) attachment.place(skeleton.getWorldTransforms(), skeleton.pose, vertices);
                }
            }
        }
    }
}

TEST_F(SkeletonRendererTest, staysEmptyAfterAFailedLoad) {
    const struct { const char* skeleton; const char* atlas; } cases[] = {
        {"skeletons/none.skel", "skeletons/raven.atlas"}, {"skeletons/raven.skel", "skeletons/none.atlas"},
        {"skeletons/raven.skel", "skeletons/lantern-cat.atlas"}, {"skeletons/raven.json", "skeletons/raven.atlas"},
    };
    auto node = SkeletonRenderer::create();
    scene->addChild(node);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.skeleton);
        EXPECT_FALSE(node->loadBinary(c.skeleton, c.atlas));
        EXPECT_NE(node->getLoadError(), "");
        EXPECT_EQ(node->getSkeleton(), nullptr);
        stage->frame(0.1);
    }
    EXPECT_TRUE(node->loadBinary("skeletons/raven.skel", "skeletons/raven.atlas", 0.2f));
    EXPECT_EQ(node->getLoadError(), "");
    stage->frame(0);
    EXPECT_EQ(stage->renderer().lastFrame().drawCalls, 1u);
}

// Two red squares side by side, overridden slot by slot.
class Overridden : public SkeletonRenderer {
public:
    std::string hidden;
    std::optional<Color4F> color;
    AttachmentVertices replacement;

    bool isSlotVisible(const std::string& name) override { return name != hidden && SkeletonRenderer::isSlotVisible(name); }
    const AttachmentVertices* getSlotAttachmentVertices(const SkeletonSlot* slot) override {
        return replacement.texture ? &replacement : SkeletonRenderer::getSlotAttachmentVertices(slot);
    }
    void fillSlotColor4F(const SkeletonSlot* slot, Color4F& result) override {
        SkeletonRenderer::fillSlotColor4F(slot, result);
        if (color) result = *color;
    }
};

TEST_F(SkeletonRendererTest, drawsWhatTheSlotHooksSay) {
    const auto plain = [](Color4 color) { return Texture::create(&color, PixelFormat::RGBA8888, 1, 1); };
    std::string error;
    const auto atlas = SkeletonAtlas::parse("\na.png\n size 1 1\ndot\n at 0 0 1 1\n", error);
    const auto data = readSkeletonJson(R"({"bones": [{"name": "root"}],
        "slots": [{"name": "left", "bone": "root", "attachment": "dot"}, {"name": "right", "bone": "root", "attachment": "dot", "color": [1, 1, 1, 0.5]}],
        "skins": [{"attachments": [{"slot": "left", "name": "dot", "at": [-10, 0], "size": [20, 20]}, {"slot": "right", "name": "dot", "at": [10, 0], "size": [20, 20]}]}]})", atlas).skeleton;
    ASSERT_TRUE(data);
    for (auto& attachment : data->attachments) attachment.vertices.texture = plain({255, 0, 0});

    auto node = make<Overridden>();
    node->loadData(data);
    node->setPosition(100, 50);
    scene->addChild(node);
    const auto expect = [&](Color4 left, Color4 right) {
        const Image image = picture();
        EXPECT_EQ(colorAt(image, 90, 50), left);
        EXPECT_EQ(colorAt(image, 110, 50), right);
    };
    expect({255, 0, 0}, {128, 0, 0});
    node->color = Color4F(1, 1, 1, 1);
    node->setColor({51, 255, 255});
    expect({51, 0, 0}, {51, 0, 0});
    node->setColor({255, 255, 255});
    node->hidden = "left";
    expect({0, 0, 0}, {255, 0, 0});
    node->replacement = data->attachments[0].vertices;
    node->replacement.texture = plain({0, 255, 0});
    expect({0, 0, 0}, {0, 255, 0});
    node->replacement.vertices.resize(3);
    expect({0, 0, 0}, {255, 0, 0});
    node->setOpacity(0);
    expect({0, 0, 0}, {0, 0, 0});
}

TEST_F(SkeletonRendererTest, aGlowKeepsItsAlphaForShaders) {
    const Color4 red{255, 0, 0};
    std::string error;
    const auto data = readSkeletonJson(R"({"bones": [{"name": "root"}], "slots": [{"name": "glow", "bone": "root", "attachment": "dot", "blend": "add"}],
        "skins": [{"attachments": [{"slot": "glow", "name": "dot", "size": [20, 20]}]}]})", SkeletonAtlas::parse("\na.png\n size 1 1\ndot\n at 0 0 1 1\n", error)).skeleton;
    ASSERT_TRUE(data);
    data->attachments[0].vertices.texture = Texture::create(&red, PixelFormat::RGBA8888, 1, 1);
    auto node = SkeletonRenderer::create();
    node->loadData(data);
    node->setPosition(100, 50);
    scene->addChild(node);
    EXPECT_EQ(colorAt(picture(), 100, 50), red);
    const auto fading = Program::create(ProgramCache::get().builtInVertexText(false), R"(varying vec4 v_color; varying vec2 v_texCoord; uniform sampler2D u_texture;
        void main() { gl_FragColor = texture2D(u_texture, v_texCoord) * v_color.a; })");
    node->setProgramState(ProgramState::create(fading.get()));
    EXPECT_EQ(colorAt(picture(), 100, 50), red);
}

} // namespace
