#include "tests/engine/StageTest.h"

#include "engine/core/Log.h"
#include "engine/render/Gl.h"
#include "engine/render/GlCapabilities.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr std::string_view tint = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform sampler2D other;
uniform float amount;
uniform int channel;
uniform vec2 shift;
uniform vec3 unsupported;
void main() {
    vec4 c = texture2D(u_texture, v_texCoord + shift) * v_color;
    if (channel == 1) c = texture2D(other, v_texCoord);
    gl_FragColor = vec4(c.rgb * amount + unsupported, c.a);
})";

class RenderProgramTest : public StageTest {
protected:
    RenderProgramTest() : program(Program::create(ProgramCache::get().builtInVertexText(false), tint)) {}

    RefPtr<Texture> pixel(const Color4& color) { return Texture::create(&color, PixelFormat::RGBA8888, 1, 1); }
    RefPtr<Sprite> white(const Vec2& at) {
        auto sprite = Sprite::createWithTexture(pixel({255, 255, 255}));
        sprite->setScale(20);
        sprite->setPosition(at);
        scene->addChild(sprite);
        return sprite;
    }

    RefPtr<Program> program;
};

TEST_F(RenderProgramTest, statesKeepTheirOwnValues) {
    ASSERT_TRUE(program);
    const auto shared = ProgramState::getOrCreate(program.get());
    EXPECT_EQ(ProgramState::getOrCreate(program.get()), shared);
    const auto own = ProgramState::create(program.get());
    const auto a = white({20, 50}), b = white({60, 50}), c = white({100, 50}), plain = white({140, 50});
    a->setProgramState(shared);
    b->setProgramState(own);
    c->setProgramState(shared);
    EXPECT_EQ(colorAt(picture(), 20, 50), Color4(0, 0, 0)); // nothing set: zero

    shared->setUniform("amount", 0.5f);
    own->setUniform("amount", 1); // a whole number where the shader wants a float
    own->setUniform("channel", 1);
    own->setUniform("other", pixel({255, 0, 0}), "PIC_RED");
    Image image = picture();
    EXPECT_NEAR(colorAt(image, 20, 50).g, 128, 1);
    EXPECT_EQ(colorAt(image, 60, 50), Color4(255, 0, 0));
    EXPECT_NEAR(colorAt(image, 100, 50).g, 128, 1);
    EXPECT_EQ(colorAt(image, 140, 50), Color4(255, 255, 255));

    b->resetShaderProgram();
    EXPECT_FALSE(b->getProgramState());
    EXPECT_EQ(colorAt(picture(), 60, 50), Color4(255, 255, 255));
}

TEST_F(RenderProgramTest, valuesCanBeReadBack) {
    const auto state = ProgramState::create(program.get());
    const struct { const char* name; unsigned type; size_t kind; } cases[] = {
        {"channel", 5124, 1}, {"amount", 5126, 2}, {"shift", 35664, 3}, {"other", 35678, 4}, {"unsupported", 35665, 0}, {"u_texture", 0, 0}, {"none", 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(state->getUniformType(c.name), c.type);
        const UniformValue* uniform = state->getUniform(c.name);
        EXPECT_EQ(uniform != nullptr, c.type != 0);
        EXPECT_EQ(uniform ? uniform->value.index() : 0, c.kind);
    }
    state->setUniform("shift", Vec2(1.5f, 2));
    EXPECT_EQ(std::get<Vec2>(state->getUniform("shift")->value), Vec2(1.5f, 2));
    state->setUniform("shift", 3);
    EXPECT_EQ(std::get<Vec2>(state->getUniform("shift")->value), Vec2(1.5f, 2));
    state->setUniform("other", pixel({}), "PIC_RED");
    EXPECT_EQ(state->getUniform("other")->textureResourceID, "PIC_RED");
}

TEST_F(RenderProgramTest, brokenTextsChangeNothing) {
    const std::string_view vertex = ProgramCache::get().builtInVertexText(false);
    std::string scrambled(tint);
    for (size_t i = 0; i < scrambled.size(); i += 7) scrambled[i] = static_cast<char>(i);
    for (const std::string_view text : {std::string_view(), tint.substr(0, 300), std::string_view(scrambled), std::string_view("void main() { none(); }")}) {
        const int before = errorsLogged();
        EXPECT_FALSE(Program::create(vertex, text));
        EXPECT_EQ(errorsLogged(), before + 1);
        EXPECT_FALSE(program->rebuild(vertex, text));
    }
    const auto sprite = white({50, 50});
    sprite->setProgramState(ProgramState::create(program.get()));
    sprite->getProgramState()->setUniform("amount", 1.0f);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(255, 255, 255));
    EXPECT_TRUE(program->rebuild(vertex, "void main() { gl_FragColor = vec4(0.0, 1.0, 0.0, 1.0); }"));
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(0, 255, 0));
}

// An effect that draws a node by itself, into two textures in turn, on the renderer's commands alone.
class DoubleBuffer : public Node {
public:
    RefPtr<Texture> next = Texture::create(nullptr, PixelFormat::RGBA8888, 50, 50), last = Texture::create(nullptr, PixelFormat::RGBA8888, 50, 50);
    RefPtr<Node> target;
    unsigned frameBuffer = 0;

    ~DoubleBuffer() override { glDeleteFramebuffers(1, &frameBuffer); }

    void draw(Renderer& renderer, const Mat4& transform) override {
        const Size window = Stage::get().screen().getWindowSizeInPixels();
        const float width = window.width / 50, height = window.height / 50;
        renderer.projection().push();
        renderer.projection().multiply(Mat4::orthographic(-1 / width, 1 / width, -1 / height, 1 / height, -1, 1));
        projection_ = renderer.projection().top();
        renderer.beginGroup(getGlobalZ());
        renderer.call(0, this, [&] {
            before_ = renderer.projection().top();
            renderer.projection().load(projection_);
            if (!frameBuffer) glGenFramebuffers(1, &frameBuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, next->getName(), 0);
            glViewport(0, 0, 50, 50);
            glClear(GL_COLOR_BUFFER_BIT);
        });
        target->visit(renderer, transform);
        renderer.call(0, this, [&] {
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            renderer.setDefaultViewport();
            renderer.projection().load(before_);
            std::swap(next, last);
        });
        renderer.endGroup();
        renderer.projection().pop();
    }

private:
    Mat4 projection_, before_;
};

TEST_F(RenderProgramTest, effectsDrawOnTheirOwn) {
    const auto effect = make<DoubleBuffer>();
    effect->target = white({10, 10});
    effect->target->removeFromParent();
    scene->addChild(effect);
    picture();
    const auto shown = Sprite::createWithTexture(effect->last);
    shown->setPosition(100, 50);
    shown->setScaleY(-1);
    scene->addChild(shown);
    white({175, 50});
    const Image image = picture();
    EXPECT_EQ(colorAt(image, 85, 35), Color4(255, 255, 255));
    EXPECT_EQ(colorAt(image, 100, 50).r, 0);
    EXPECT_EQ(colorAt(image, 10, 10).r, 0);
    EXPECT_EQ(colorAt(image, 175, 50), Color4(255, 255, 255));
    EXPECT_NE(effect->last, effect->next);
}

TEST_F(RenderProgramTest, theDeviceSaysWhatItCan) {
    EXPECT_GE(GlCapabilities::get().largestTexture, 2048);
    EXPECT_TRUE(GlCapabilities::extensionsContain("GL_OES"));
    EXPECT_FALSE(GlCapabilities::extensionsContain("GL_QCOM_none"));
}

} // namespace
