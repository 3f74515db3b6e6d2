/*
 * Checks how particle effects get onto the screen through OpenGL: the shaders made for materials,
 * the GL state that drawing leaves, and where an effect's light falls in frames and render
 * textures. Tests that need GL in the middle of a frame hang a callback into the scene and run one
 * frame. Those about placement move an effect, run frames and compare pictures pixel by pixel or
 * by their centre of light. Drawing by hand keeps to one order: begin, map, fill, set format and
 * buffers, bind textures, pick the program, draw. The rest covers a manager's temporary files,
 * saved pictures and matrix arithmetic.
 */
#include "tests/corvel/FrameworkTest.h"

#include "corvel/particles/BMagicManager.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/particles/SaveTGA.h"
#include "engine/core/Log.h"
#include "engine/render/Gl.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"

#include <cstring>

using engine::Color4, engine::MagicMaterial, engine::MagicTextureStage, engine::RefPtr, engine::Vec2;

namespace {

constexpr const char *candle = "particles/candle.ptc", *snow = "particles/snow.ptc";

// Draws with GL itself when its turn has come.
struct Painter : engine::Node {
    void draw(engine::Renderer& renderer, const engine::Mat4&) override { renderer.call(getGlobalZ(), this, paint); }
    std::function<void()> paint;
};

class ParticleDeviceTest : public FrameworkTest {
protected:
    BMagicManager& effects() { return *manager().getMagicManager(); }
    BMagicDevice& device() { return effects().getDevice(); }
    // Where a picture's light lies, on the whole.
    static Vec2 middleOfLight(const engine::Image& image) {
        Vec2 sum;
        float weight = 0;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x) {
                // Red alone serves as the weight, and 0.5 moves each reading to the middle of its
                // pixel: equal light in columns 10 and 12 gives x = 11.5. A picture without any
                // red has weight zero and therefore no middle.
                const auto light = static_cast<float>(colorAt(image, x, y).r);
                sum += Vec2(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) * light;
                weight += light;
            }
        return sum / weight;
    }
    // Runs the function once inside a frame, while the renderer is drawing. That frame is over
    // before this returns, so callers may capture their locals by reference and look at the
    // results straight afterwards.
    void paint(std::function<void()> how) {
        const auto painter = engine::make<Painter>();
        painter->paint = std::move(how);
        scene->addChild(painter);
        frames(1);
        painter->removeFromParent();
    }
};

// Gives the material one set of texture coordinates per stage. It is handed the address of the
// vector's elements, so the vector has to outlive every use of the material.
MagicMaterial materialOf(const std::vector<MagicTextureStage>& stages, int flags = 0) {
    const int count = static_cast<int>(stages.size());
    return {count, stages.data(), flags, 1, count};
}

TEST_F(ParticleDeviceTest, materialsMixColoursAsTheySay) {
    const Color4 corner{100, 50, 20, 200}, first{40, 80, 10, 100}, second{255, 0, 255, 255};
    // Codes for what a stage reads: the result of the stage before it, the corner's colour, or the
    // colour of the picture.
    constexpr int last = 0, vertex = 1, texture = 2;
    // Uses one operation for colour and alpha alike. Operation 0 passes on its first argument, 1
    // adds, 2 takes the second from the first, 3 multiplies, and 4 and 5 multiply and then double
    // or quadruple.
    const auto both = [](int operation, int one, int other) { return MagicTextureStage{0, 0, operation, one, other, operation, one, other}; };
    // Products count 255 as one: red 100 * 40 / 255 is about 16, and doubled before rounding it is
    // 31. Results stop at the ends of the range, so the difference in green, 50 - 80, is 0 and
    // four times the alpha, about 314, is 255. In the last case the first stage leaves red and
    // green at 16, and adding the second picture's 255 and 0 gives 255 and 16.
    const struct {
        const char* name;
        std::vector<MagicTextureStage> stages;
        Color4 expected;
    } cases[] = {
        {"no texture", {}, corner},
        {"the texture alone", {both(0, texture, vertex)}, first},
        {"sum", {both(1, texture, vertex)}, {140, 130, 30, 255}},
        {"difference", {both(2, vertex, texture)}, {60, 0, 10, 100}},
        {"product", {both(3, texture, vertex)}, {16, 16, 1, 78}},
        {"twice", {both(4, texture, vertex)}, {31, 31, 2, 157}},
        {"four times", {both(5, texture, vertex)}, {63, 63, 3, 255}},
        {"brighter, but no more opaque", {{0, 0, 4, texture, vertex, 3, texture, vertex}}, {31, 31, 2, 78}},
        {"a shape in its own colour", {{0, 0, 0, vertex, texture, 3, texture, vertex}}, {100, 50, 20, 78}},
        {"alpha of the corner", {{0, 0, 3, texture, vertex, 0, vertex, texture}}, {16, 16, 1, 200}},
        {"one upon the other", {both(3, texture, vertex), both(1, last, texture)}, {255, 16, 255, 255}},
    };
    const auto pictureOf = [](const Color4& color) { return engine::Texture::create(&color, engine::PixelFormat::RGBA8888, 1, 1); };
    const RefPtr<engine::Texture> pictures[] = {pictureOf(first), pictureOf(second)};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const MagicMaterial material = materialOf(c.stages);
        const int program = device().NewMaterial(material).technique;
        Color4 seen;
        paint([&] {
            struct Corner { Vec2 place; Color4 color; Vec2 texCoords[2]; };
            // A corner takes 8 bytes for its place, 4 for its colour and 8 for each set of
            // coordinates: 20 with one set, 28 with two. Only that much of the struct is copied,
            // so sets the material lacks stay out of the buffer.
            const int size = 12 + 8 * material.coordinateSets;
            device().BeginDrawEmitter();
            EXPECT_EQ(device().MapBuffers({3, size}, {3, 2}, {1, material.coordinateSets}), 3);
            auto* vertices = static_cast<std::byte*>(device().getArrays()[0].buffer);
            // One triangle twice as wide and high as the 200 x 100 area covers all of it, as its
            // long side just touches the far corner. The pixel read below is therefore inside,
            // whichever way y runs.
            for (const Vec2 place : {Vec2(0, 0), Vec2(400, 0), Vec2(0, 200)}) {
                const Corner next{place, corner, {}};
                std::memcpy(std::exchange(vertices, vertices + size), &next, size);
            }
            constexpr uint16_t indices[] = {0, 1, 2};
            std::memcpy(device().getArrays()[1].buffer, indices, sizeof indices);
            device().SetVertexFormat();
            device().SetBuffers();
            for (unsigned unit = 0; unit < 2; ++unit) engine::Stage::get().renderer().bindTexture(pictures[unit].get(), unit);
            device().SetRenderState({engine::Magic_StateBlending, 0, 2});
            EXPECT_TRUE(device().getTechniques()[program].use({200, 100}, material.stageCount));
            device().DrawVertices(0, 3, 3);
            // Has to happen inside the callback, as the contents of the frame can't be relied on
            // once it has been shown.
            glReadPixels(100, 40, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &seen);
        });
        for (const auto part : {&Color4::r, &Color4::g, &Color4::b, &Color4::a}) EXPECT_NEAR(seen.*part, c.expected.*part, 1);
    }
}

TEST_F(ParticleDeviceTest, programsAreWrittenOnceForAllMaterialsThatTheyFit) {
    // The second material differs from the first only in the two leading numbers of its stage,
    // which must not lead to another program. The third has another colour operation and needs its
    // own.
    const std::vector<MagicTextureStage> tinted{{0, 0, 3, 2, 1, 3, 2, 1}}, elsewhere{{1, 4, 3, 2, 1, 3, 2, 1}}, brighter{{0, 0, 4, 2, 1, 3, 2, 1}};
    const int program = device().NewMaterial(materialOf(tinted)).technique;
    EXPECT_EQ(device().NewMaterial(materialOf(elsewhere)).technique, program);
    EXPECT_NE(device().NewMaterial(materialOf(brighter)).technique, program);
    EXPECT_NE(device().NewMaterial(materialOf(tinted, 1)).technique, program);
    // Four materials were made, but the two that fit the same program share one entry.
    EXPECT_EQ(device().getTechniques().size(), 3u);

    // Compares from main() onward, so the declarations above it are free to change. The line ends,
    // \r\n, are part of what is compared.
    const std::string text = device().selectPixelShader(materialOf(tinted, 1)).getText();
    EXPECT_EQ(text.substr(text.find("void main()")),
              "void main()\r\n{\r\nvec4 color;\r\nvec4 arg1;\r\nvec4 arg2;\r\nvec4 colorTex;\r\n\r\n"
              "colorTex = texture2D(texture0, textureCoordinate0);\r\narg1 = colorTex;\r\narg2 = colorVarying;\r\ncolor = arg1 * arg2;\r\n"
              "gl_FragColor = color;\r\n#ifndef GL_ES\r\nif (gl_FragColor.w==0.0)\r\ndiscard;\r\n#endif\r\n}\r\n");

    // A texture without a place in it can't be drawn; the others go on.
    MagicMaterial broken = materialOf(tinted);
    broken.coordinateSets = 0;
    // The count is read before NewMaterial runs, since declarators are initialised from left to
    // right. A material that fails still gets an index, and its entry refuses use.
    const int errors = engine::errorsLogged(), useless = device().NewMaterial(broken).technique;
    EXPECT_EQ(engine::errorsLogged(), errors + 1);
    EXPECT_FALSE(device().getTechniques()[useless].use({200, 100}, 1));
    EXPECT_TRUE(device().getTechniques()[program].use({200, 100}, 1));
}

TEST_F(ParticleDeviceTest, drawingLeavesGlAsItWas) {
    const auto flame = BMagicParticle::create(candle, "");
    ASSERT_TRUE(flame);
    flame->getEmitter()->setState(MES_PLAYING);
    flame->getEmitter()->update(100);
    const auto picture = engine::Texture::create(engine::Image(4, 4));
    while (glGetError() != GL_NO_ERROR) {} // of earlier tests
    paint([&] {
        constexpr float corners[8]{};
        // Sets up state that differs from GL's defaults, such as an attribute of three floats, a
        // depth test and texture unit 3. Code that merely reset everything to defaults after
        // drawing would be noticed.
        engine::ProgramCache::get().builtInState(engine::BuiltInProgram::Plain)->apply({});
        engine::Stage::get().renderer().bindTexture(picture.get(), 0);
        picture->setFilter(engine::Filter::Nearest);
        glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, 12, corners);
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GL_ALWAYS);
        glActiveTexture(GL_TEXTURE3);
        // Reads the active unit first and only then switches to unit 0 for its texture and filter,
        // going back to unit 3 at the end. Otherwise the reading itself would change what the
        // second call finds.
        const auto state = [] {
            std::vector<int> values;
            for (const unsigned name : {GL_DEPTH_WRITEMASK, GL_DEPTH_TEST, GL_ACTIVE_TEXTURE, GL_CURRENT_PROGRAM})
                glGetIntegerv(name, &values.emplace_back());
            for (const unsigned name : {GL_VERTEX_ATTRIB_ARRAY_ENABLED, GL_VERTEX_ATTRIB_ARRAY_SIZE, GL_VERTEX_ATTRIB_ARRAY_STRIDE})
                for (const unsigned attribute : {0, 1, 2}) glGetVertexAttribiv(attribute, name, &values.emplace_back());
            glActiveTexture(GL_TEXTURE0);
            glGetIntegerv(GL_TEXTURE_BINDING_2D, &values.emplace_back());
            glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, &values.emplace_back());
            glActiveTexture(GL_TEXTURE3);
            return values;
        };
        const auto before = state();
        EXPECT_GT(flame->getEmitter()->render(), 0);
        EXPECT_EQ(state(), before);
        // The depth function isn't among the values compared, so GL's default is put back by hand
        // for whatever is drawn next.
        glDepthFunc(GL_LESS);
    });
    EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
}

TEST_F(ParticleDeviceTest, particlesLookTheSameInPicturesOfAnySize) {
    constexpr Color4 blue{60, 120, 200, 255};
    const auto sky = engine::Sprite::createWithTexture(engine::Texture::create(&blue, engine::PixelFormat::RGBA8888, 1, 1));
    sky->setScale(400);
    scene->addChild(sky);
    const auto flame = BMagicParticle::create(candle, "");
    ASSERT_TRUE(flame);
    scene->addChild(flame);
    flame->setContentSize({});
    flame->setPosition({30, 10});
    flame->setScale(0.2f);
    flame->play();
    frames(10);
    const engine::Image onScreen = picture();
    const auto texture = engine::RenderTexture::create(60, 80);
    // Starts from full transparency, so that the texture holds the flame alone and can be laid
    // over the same sky afterwards. An opaque ground would hide the sky and spoil the comparison.
    texture->begin({engine::Color4F(0, 0, 0, 0), 1.0f, 0});
    flame->visit(engine::Stage::get().renderer(), {});
    texture->end();
    flame->removeFromParent();
    // The middle of a 60 x 80 picture, which makes it cover the same corner of the screen as the
    // pixels compared below.
    texture->setPosition({30, 40});
    scene->addChild(texture);
    frames(1, 0);
    const engine::Image shown = picture();
    int brightest = 0, difference = 0;
    for (int y = 0; y < 80; ++y)
        for (int x = 0; x < 60; ++x) {
            const Color4 one = colorAt(onScreen, x, y), other = colorAt(shown, x, y);
            brightest = std::max<int>(brightest, one.r);
            for (const auto part : {&Color4::r, &Color4::g, &Color4::b}) difference = std::max(difference, std::abs(one.*part - other.*part));
        }
    // The sky's red is only 60, so a value above 200 proves that a flame was there to compare. The
    // small difference allowed below leaves room for rounding, as the flame is blended in two
    // steps.
    EXPECT_GT(brightest, 200);
    EXPECT_LE(difference, 2);
}

// Shows a node once more, twice as large.
struct Lens : engine::Node {
    void draw(engine::Renderer& renderer, const engine::Mat4&) override {
        picture->begin({engine::Color4F(0, 0, 0, 1), 1.0f, 0});
        // The shift applies before the scaling: a node at (100, 20) appears at (40, 40), and one
        // at (110, 20) at (60, 40).
        shown->visit(renderer, engine::Mat4::scaling(2, 2) * engine::Mat4::translation(-80, 0));
        picture->end();
    }
    const RefPtr<engine::RenderTexture> picture = engine::RenderTexture::create(100, 100);
    // A bare pointer, so the test has to hold the node for as long as the lens is drawn.
    engine::Node* shown = nullptr;
};

TEST_F(ParticleDeviceTest, picturesShowParticlesWhereTheyShowTheirNode) {
    const auto flame = BMagicParticle::create(candle, "");
    const auto lens = engine::make<Lens>();
    lens->shown = flame.get();
    flame->setContentSize({});
    flame->setScale(0.1f);
    flame->setIsLooped(true);
    flame->play();
    scene->addChild(flame);
    // The lens comes once before and once after the flame among the scene's children, so the
    // result mustn't depend on which of the two pictures is drawn first.
    for (const int order : {-1, 1}) {
        lens->removeFromParent();
        scene->addChild(lens, order);
        for (const float x : {100.0f, 110.0f}) {
            flame->setPosition({x, 20});
            frames(90);
            const Vec2 onScreen = middleOfLight(picture()), inLens = middleOfLight(lens->picture->newImage());
            EXPECT_NEAR(onScreen.x, x, 2);
            EXPECT_LT(inLens.distance((onScreen - Vec2(80, 0)) * 2), 2);
        }
    }
}

TEST_F(ParticleDeviceTest, effectsThatMoveUnseenLeaveNothingBehind) {
    const auto flame = BMagicParticle::create(candle, "");
    flame->setContentSize({});
    flame->setScale(0.1f);
    flame->setIsLooped(true);
    flame->play();
    scene->addChild(flame);
    const auto elsewhere = engine::make<engine::Node>();
    elsewhere->setPosition(150, 0);
    scene->addChild(elsewhere);
    // Each case takes the flame from x = 20 to x = 180 while it can't be seen; in the last one 150
    // of the parent and 30 of its own add up to that. The last case leaves the flame with the
    // other parent, so one added after it would have to bring the flame back to the scene first.
    const struct { const char* name; std::function<void()> move; } cases[] = {
        {"hidden", [&] { flame->setVisible(false); frames(1); flame->setPosition({180, 20}); frames(1); flame->setVisible(true); }},
        {"paused", [&] { flame->pause(); flame->setPosition({180, 20}); frames(1); flame->resume(); }},
        {"taken out", [&] { flame->removeFromParent(); flame->setPosition({180, 20}); frames(1); scene->addChild(flame); }},
        {"given to another", [&] { flame->removeFromParent(); flame->setPosition({30, 20}); elsewhere->addChild(flame); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        flame->setPosition({20, 20});
        frames(200);
        c.move();
        frames(1);
        // Particles left at the old place would pull the middle away: with half of the light still
        // at 20 it would lie at 100.
        EXPECT_NEAR(middleOfLight(picture()).x, 180, 1);
    }
}

// Whoever wants them in files names a folder.
struct FilePlatform : BMagicPlatform {
    explicit FilePlatform(std::string folder) : temp(std::move(folder)) {}
    std::string GetPathToTemp() const override { return temp; }
    std::string GetFirstFile() override { return candle; }
    // Names the second file once and ends the list after that. The counter is never set back, so
    // one platform serves a single walk through the files.
    std::string GetNextFile() override { return next++ == 0 ? snow : ""; }
    const std::string temp;
    int next = 0;
};

TEST_F(ParticleDeviceTest, whatEffectsComeToSightWithGoesWithTheLastThatShowsIt) {
    const std::string temp = folder + "particles/";
    const auto files = [&] {
        const std::filesystem::directory_iterator found(temp), end;
        return std::distance(found, end);
    };
    BMagicManager own;
    sMagicSettings settings;
    settings.copyMode = false;
    own.initialization(std::make_unique<FilePlatform>(temp), settings);
    own.loadAllEmitters();
    EXPECT_TRUE(own.isPtcFileLoaded(candle) && own.isPtcFileLoaded(snow));
    const int model = own.getFirstPtcEmitter(candle)->getHandle();
    // The model is stopped before it is copied, and the copies are set playing one by one below.
    // Each must have more than ten particles after a single short update, rather than build them
    // up slowly.
    own.getEmitter(model)->setState(MES_STOPPED);
    const int first = own.duplicateEmitter(model), second = own.duplicateEmitter(model);
    EXPECT_EQ(files(), 1);
    for (const int emitter : {first, second}) {
        own.getEmitter(emitter)->setState(MES_PLAYING);
        own.getEmitter(emitter)->update(1);
        engine::MagicRenderingStart start;
        engine::Magic_PrepareRenderArrays(emitter, start, 0, 1, true);
        EXPECT_GT(start.particles, 10);
    }
    own.deleteEmitter(first, true);
    own.deleteEmitter(model, true);
    // The second copy still needs the file, even though the emitter it was copied from is gone.
    // The other effect stays loaded throughout, so the count reaching zero below depends on the
    // candle's emitters alone.
    EXPECT_EQ(files(), 1);
    own.deleteEmitter(second, true);
    EXPECT_EQ(files(), 0);
}

TEST_F(ParticleDeviceTest, picturesAreSavedAsTheyStand) {
    const std::string pixels(300 * 2 * 4, '\x7f');
    // An empty file is there beforehand, so saving has to replace one that exists.
    write("picture.tga", "");
    ASSERT_TRUE(SaveTGA(300, 2, reinterpret_cast<const uint8_t*>(pixels.data()), folder + "picture.tga"));
    // The length is given because the header contains zero bytes, at which a plain literal would
    // end. The width is stored low byte first and needs both bytes: 0x2c + 1 * 256 = 300.
    const std::string header("\0\0\2\0\0\0\0\0\0\0\0\0\x2c\1\2\0\x20\x8", 18);
    EXPECT_EQ(engine::Files::get().readBytes(folder + "picture.tga"), header + pixels);
}

TEST(ParticleSpace, sceneInFrontOfAnEyeHasDepthsFromNearToFar) {
    // Depth of a point on the axis of view after division by w. The first kind of matrix looks
    // along positive z and gives 0 to 1, the OpenGL kind looks along negative z and gives -1 to 1.
    const auto depth = [](const MP_MATRIX& matrix, float z) {
        const auto& m = matrix.m;
        return (m[10] * z + m[14]) / (m[11] * z + m[15]);
    };
    MP_MATRIX direct, openGl, identity;
    direct.MatrixPerspectiveFovLH(1, 2, 5, 100);
    openGl.MatrixPerspective_OpenGL(60, 2, 5, 100);
    EXPECT_NEAR(depth(direct, 5), 0, 1e-5);
    EXPECT_NEAR(depth(direct, 100), 1, 1e-5);
    EXPECT_NEAR(depth(openGl, -5), -1, 1e-5);
    EXPECT_NEAR(depth(openGl, -100), 1, 1e-5);
    direct.MatrixOrthoLH(20, 10, 5, 100);
    openGl.MatrixOrtho_OpenGL(-10, 10, -5, 5, 5, 100);
    EXPECT_NEAR(depth(direct, 5), 0, 1e-5);
    EXPECT_NEAR(depth(direct, 100), 1, 1e-5);
    EXPECT_NEAR(depth(openGl, -5), -1, 1e-5);
    EXPECT_NEAR(depth(openGl, -100), 1, 1e-5);
    // With zero as its second argument no projection can be made, and the matrix must become the
    // identity instead of keeping the values of the call before.
    openGl.MatrixPerspective_OpenGL(60, 0, 5, 100);
    EXPECT_EQ(openGl, identity);

    // Ten ahead and one to the right of someone who looks up the x axis with z above.
    direct.MatrixLookAtLH({1, 2, 3}, {9, 2, 3}, {0, 0, 1});
    openGl.MatrixLookAt_OpenGL({1, 2, 3}, {9, 2, 3}, {0, 0, 1});
    const engine::Vec3 there{11, 1, 3};
    const auto seen = direct.apply(there), alsoSeen = openGl.apply(there);
    // The point lies (10, -1, 0) from the eye. The left-handed matrix turns y into its x, giving
    // -1, and counts depth forwards; the OpenGL one has both signs the other way round.
    EXPECT_EQ(seen, (engine::Vec3{-1, 0, 10}));
    EXPECT_EQ(alsoSeen, (engine::Vec3{1, 0, -10}));

    // Angles run from 0 up to a full turn, without negative values: (0, -1) gives three quarters
    // of a turn, 4.712, and not -1.571. The length of the vector plays no part.
    const struct { MP_POSITION way; float angle; } angles[] = {{{3, 0}, 0}, {{0, -1}, 4.712f}, {{-1, 0}, 3.1416f}, {{2, 2}, 0.7854f}};
    for (const auto& [way, angle] : angles) EXPECT_NEAR(GetRotationAngle(way), angle, 0.001);
}

} // namespace
