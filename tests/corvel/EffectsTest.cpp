#include "tests/corvel/FrameworkTest.h"

#include "corvel/effects/BVertexAnimation.h"
#include "corvel/effects/BVideo.h"
#include "corvel/effects/Crc.h"
#include "corvel/particles/BMagicManager.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Log.h"

#include <ogg/ogg.h>

#include <functional>
#include <numeric>

using engine::RefPtr;
using engine::Vec2;

namespace {

constexpr const char *bay = "effects/bay.ogv", *flag = "effects/flag", *fireflies = "particles/fireflies.ptc", *burning = "particles/candle.ptc";

class EffectsTest : public FrameworkTest {
protected:
    template <class T> RefPtr<T> shown(RefPtr<T> node) {
        if (node) scene->addChild(node);
        return node;
    }
    // Of the whole screen, from 0 to 255.
    double brightness() {
        const engine::Image image = picture();
        double sum = 0;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x) sum += image.pixel(x, y)[0] + image.pixel(x, y)[1] + image.pixel(x, y)[2];
        return sum / 3 / image.width() / image.height();
    }
    static std::string sample(const std::string& name) { return engine::Files::get().readBytes(name); }
};

// Hands out the pages of a video in turn. What is changed in them counts as written like that.
void eachPage(std::string& video, const std::function<void(ogg_page&)>& change) {
    constexpr size_t fixedHeader = 27;
    for (size_t at = 0; at + fixedHeader < video.size();) {
        auto* header = reinterpret_cast<unsigned char*>(&video[at]);
        const size_t length = fixedHeader + header[fixedHeader - 1];
        ogg_page page{header, long(length), header + length, std::accumulate(header + fixedHeader, header + length, 0L)};
        change(page);
        ogg_page_checksum_set(&page);
        at += length + size_t(page.body_len);
    }
}

struct Told : BVideoListener {
    int starts = 0, ends = 0;
    void onVideoStart(const std::string&) override { ++starts; }
    void onVideoEnd(const std::string&) override { ++ends; }
};

// Three seconds, in which a beam of light passes over the right half after a quarter of the time.
TEST_F(EffectsTest, aVideoPlaysToItsEndAndAgain) {
    const auto video = shown(BVideo::create());
    Told told;
    video->AddListener(&told);
    video->AddListener(&told);
    ASSERT_TRUE(video->load(bay));
    EXPECT_EQ(video->getContentSize(), engine::Size(480, 272));
    video->setContentSize({200, 100});
    video->setPosition({100, 50});
    frames(30);
    const auto beam = [&] { return int(colorAt(picture(), 180, 67).r); };
    const int dark = beam();
    EXPECT_GT(dark, 10) << "the first picture shows before it plays";

    video->play(false);
    frames(45);
    EXPECT_GT(beam(), dark + 50);
    frames(140);
    EXPECT_EQ(told.ends, 1);
    EXPECT_GT(told.starts, 0);

    video->stop();
    video->play(true);
    frames(180 + 45);
    EXPECT_GT(beam(), dark + 50) << "the second round looks like the first";
    EXPECT_EQ(told.ends, 1);

    // Slow devices skip pictures instead of falling behind.
    video->stop();
    video->play(true);
    frames(3, 0.25);
    frames(8, 0.001);
    EXPECT_GT(beam(), dark + 50);
}

TEST_F(EffectsTest, aVideoIsFoundAmongTheSoundsOfItsFile) {
    ogg_stream_state sound;
    ogg_stream_init(&sound, 7);
    std::string file = sample(bay), both;
    const auto add = [&](const ogg_page& page) {
        both.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
        both.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
    };
    eachPage(file, [&](ogg_page& page) {
        unsigned char bytes[] = "\x01vorbis";
        ogg_packet packet{bytes, sizeof bytes, both.empty(), 0, 0, 0};
        ogg_page between;
        ogg_stream_packetin(&sound, &packet);
        ogg_stream_flush(&sound, &between);
        add(between);
        add(page);
    });
    ogg_stream_clear(&sound);
    write("both.ogv", both);

    const auto video = shown(BVideo::create());
    ASSERT_TRUE(video->load("both.ogv"));
    EXPECT_EQ(video->getCurrentFrame(), 1);
    video->play(false);
    frames(60);
    EXPECT_NEAR(video->getCurrentFrame(), 25, 1);
}

TEST_F(EffectsTest, aVideoMayDecodeOnItsOwnThreadAndGoAtAnyTime) {
    for (int round = 0; round < 5; ++round) {
        const auto video = shown(BVideo::create());
        video->enableMultyThread();
        ASSERT_TRUE(video->load(bay));
        video->play(true);
        for (int i = 0; i < 5000 && video->getCurrentFrame() < 4; ++i) frames(1);
        EXPECT_GE(video->getCurrentFrame(), 4);
        EXPECT_GT(brightness(), 0);
        if (round % 2) video->stop();
        scene->removeAllChildren();
    }
}

TEST_F(EffectsTest, aVertexAnimationIsCompiledAndPlaysAtItsRate) {
    // Two visible faces, the farther one second, and a marker that climbs with every frame.
    std::string source = R"(<animation frames_count="10" fps="30" numFaces="3" texture_name="sheet"><texture_coords>)";
    for (int i = 0; i < 9; ++i) source += R"(<t u="0.5" v="0.5"/>)";
    source += R"(</texture_coords><world_center_object xCenter="20" yCenter="10" sizeX="40" sizeY="40"/>)";
    for (int frame = 0; frame < 10; ++frame) {
        source += R"(<frame alpha="1">)";
        const auto face = [&](int x, int y, double z) {
            for (const auto& [right, up] : {std::pair(0, 0), {10, 0}, {0, 10}})
                source += "<v x='" + std::to_string(x + right) + "' y='" + std::to_string(y + up) + "' z='" + std::to_string(z) + "'/>";
        };
        face(0, 0, 2);
        face(5, 0, 1);
        face(0, frame, -101.5);
        source += "</frame>";
    }
    write("room/lamp.xml", source + "</animation>");
    write("room/sheet.png", engine::Image(4, 4).encodePng());
    ASSERT_TRUE(BVertexAnimationParams::isXmlVao("room/lamp.xml"));
    EXPECT_FALSE(BVertexAnimation::create("room/lamp.xml", false, false)) << "it asks for a restart once it has compiled the source";
    engine::Files::get().forgetFoundPaths();

    BVertexAnimationParams params;
    ASSERT_TRUE(params.LoadBVertexAnimationFromBinFile("room/lamp.vao"));
    EXPECT_EQ(params.facesCount, 2);
    EXPECT_EQ(params.markersCount, 1);
    EXPECT_EQ(params.faces[0][0].position.z, 1) << "the farthest is drawn first";

    const auto lamp = shown(BVertexAnimation::create("room/lamp", false, false));
    ASSERT_TRUE(lamp);
    EXPECT_EQ(lamp->getPosition(), Vec2(20, 10));
    const engine::Node* marker = lamp->addMarker(-101);
    lamp->play(VAM_ONCE);
    frames(9);
    EXPECT_EQ(lamp->getCurrentFrame(), 5);
    EXPECT_EQ(marker->getPosition(), Vec2(0, 5));
    frames(11);
    EXPECT_EQ(lamp->getState(), VAS_STOPPED);
    EXPECT_EQ(lamp->getCurrentFrame(), 9);

    lamp->playFromTo(6, 2);
    frames(30);
    EXPECT_EQ(lamp->getState(), VAS_STOPPED);
    EXPECT_EQ(lamp->getCurrentFrame(), 2);

    lamp->playFromTo(2, 6);
    frames(2);
    lamp->play(VAM_PING_PONG);
    frames(25);
    EXPECT_TRUE(lamp->isReverse());
    lamp->setAnimIFState(AIS_PAUSED);
    EXPECT_EQ(lamp->getCurrentFrame(), 0);

    lamp->playFromFrame(6);
    lamp->setFPS(15);
    frames(3);
    EXPECT_EQ(lamp->getCurrentFrame(), 7);
}

TEST(Crc, bothWaysGiveTheStandardCheckValue) {
    EXPECT_EQ(crcSlow("123456789"), 0x6F91);
    EXPECT_EQ(crcFast("123456789"), 0x6F91);
}

TEST_F(EffectsTest, theCornersOfAClothMove) {
    const auto cloth = shown(BVertexAnimation::create(flag, true, false));
    ASSERT_TRUE(cloth);
    cloth->setScale(0.5f);
    const engine::Color4 red = colorAt(picture(), 20, 50);
    EXPECT_GT(red.r, 2 * red.b);
    const engine::Node* corner = cloth->addMarker(-101);
    frames(1);
    const Vec2 before = corner->getPosition();
    frames(30);
    EXPECT_GT(corner->getPosition().distance(before), 5);

    write("bad.vao", "VERSION:3.2");
    EXPECT_FALSE(cloth->loadNewAnimation("bad")) << "it goes on with what it has";
    const double opaque = brightness();
    cloth->setOpacity(64);
    EXPECT_NEAR(brightness(), opaque / 4, opaque / 20);
}

TEST_F(EffectsTest, nodesTakeTheirOwnDuplicatesOfAnEffect) {
    BMagicManager& effects = *manager().getMagicManager();
    EXPECT_EQ(effects.getFirstPtcEmitter(fireflies), nullptr);
    auto first = BMagicParticle::create(fireflies, "");
    ASSERT_TRUE(first);
    const std::string name = first->getEmitter()->getEmitterName();
    auto second = BMagicParticle::createWithEmitterName(name);
    EXPECT_EQ(effects.getUseCount(fireflies, name), 3);

    effects.removeUnusedEmitters();
    EXPECT_TRUE(effects.isPtcFileLoaded(fireflies)) << "it is in use";
    const int errors = engine::errorsLogged();
    first = nullptr;
    second = nullptr;
    EXPECT_EQ(effects.getUseCount(fireflies, name), 1);
    EXPECT_EQ(engine::errorsLogged(), errors);
    effects.removeUnusedEmitters();
    EXPECT_FALSE(effects.isPtcFileLoaded(fireflies));
    EXPECT_EQ(effects.getEmitterByName(name), nullptr);
    EXPECT_FALSE(BMagicParticle::createWithEmitterName(name));
}

TEST_F(EffectsTest, particlesStandInTheMiddleOfTheirNode) {
    const auto node = shown(BMagicParticle::create(burning, ""));
    ASSERT_TRUE(node);
    node->setContentSize({80, 40});
    node->setPosition({20, 10});
    node->setScale(2);
    frames(10);
    EXPECT_EQ(node->getDrawParticlesCount(), 0) << "it waits to be played";
    node->setAnimIFFistListTrack();
    node->setIsAnimIFLooped(true);
    node->setAnimIFState(AIS_PLAYED);
    frames(2);
    EXPECT_GT(node->getDrawParticlesCount(), 10) << "it has been burning before one looks";
    EXPECT_GT(brightness(), 0);
    Vec2 place;
    engine::Magic_GetEmitterPosition(node->getEmitter()->getHandle(), place);
    EXPECT_EQ(place, Vec2(100, 50));

    // Interrupted, the living finish, also where it is put back; resumed, it burns again.
    node->animIFPause();
    node->removeFromParent();
    scene->addChild(node);
    frames(60 * 5);
    EXPECT_EQ(node->getDrawParticlesCount(), 0);
    node->animIFResume();
    frames(60);
    EXPECT_GT(node->getDrawParticlesCount(), 0);
}

TEST_F(EffectsTest, allSampleEffectsAreSeen) {
    const int errors = engine::errorsLogged();
    int seen = 0;
    for (const auto& entry : std::filesystem::directory_iterator(engine::Files::get().packageFolder() + "particles")) {
        SCOPED_TRACE(entry.path().filename());
        scene->removeAllChildren();
        const auto effect = shown(BMagicParticle::create("particles/" + entry.path().filename().string(), ""));
        ASSERT_TRUE(effect);
        effect->setPosition({100, 60});
        effect->setScale(0.1f);
        effect->setIsLooped(true);
        effect->play();
        frames(60);
        EXPECT_GT(brightness(), 0.005);
        ++seen;
    }
    EXPECT_GT(seen, 0);
    EXPECT_EQ(engine::errorsLogged(), errors);
}

TEST_F(EffectsTest, atlasesComeBackAfterTheyWereLost) {
    BMagicManager& effects = *manager().getMagicManager();
    const auto node = shown(BMagicParticle::create(burning, ""));
    ASSERT_TRUE(node);
    EXPECT_GT(node->getEmitter()->getBoundingSize().height, 10);
    node->setPosition({100, 50});
    node->play();
    frames(10);
    const double before = brightness();
    EXPECT_GT(before, 0);
    effects.getDevice().Destroy();
    EXPECT_EQ(brightness(), 0);
    effects.getDevice().BeginScene();
    EXPECT_NEAR(brightness(), before, before / 100);
    effects.stop();
    EXPECT_EQ(brightness(), 0);
}

TEST_F(EffectsTest, viewsPlayAllThree) {
    views->loadSingleViewInfo("data/views/", "lights.json", false);
    const auto view = views->createView("lights", "", scene.get());
    ASSERT_TRUE(view);
    const auto* candle = dynamic_cast<BMagicParticle*>(view->getChildByName("candle"));
    const auto* video = dynamic_cast<BVideo*>(view->getChildByName("bay"));
    const auto* cloth = dynamic_cast<BVertexAnimation*>(view->getChildByName("flag"));
    ASSERT_TRUE(candle && video && cloth);
    frames(20);
    EXPECT_GT(candle->getDrawParticlesCount(), 0);
    EXPECT_GT(video->getCurrentFrame(), 5);
    EXPECT_GT(cloth->getCurrentFrame(), 5);
    EXPECT_TRUE(candle->isLooped() && video->isLooped() && cloth->isLooped());

    // Taken away and put back, they go on.
    const int videoFrame = video->getCurrentFrame(), clothFrame = cloth->getCurrentFrame();
    view->removeFromParent();
    frames(1);
    scene->addChild(view);
    frames(12);
    EXPECT_GT(video->getCurrentFrame(), videoFrame);
    EXPECT_GT(cloth->getCurrentFrame(), clothFrame);
}

TEST_F(EffectsTest, damagedFilesLeaveALogLineAndNothingElse) {
    const struct {
        const char *file, *damaged;
        std::function<void()> use;
    } cases[] = {
        {bay, "bad.ogv", [&] {
            const auto video = shown(BVideo::create());
            EXPECT_FALSE(video->load("bad.ogv"));
            video->play(true);
            frames(2);
            video->stop();
        }},
        {"effects/flag.vao", "bad.vao", [] { EXPECT_FALSE(BVertexAnimation::create("bad", true, false)); }},
        {fireflies, "bad.ptc", [] { EXPECT_FALSE(BMagicParticle::create("bad.ptc", "")); }},
    };
    for (const auto& c : cases)
        for (const size_t length : {size_t(1), size_t(500)}) {
            SCOPED_TRACE(c.damaged + std::to_string(length));
            write(c.damaged, sample(c.file).substr(0, length));
            const int errors = engine::errorsLogged();
            c.use();
            EXPECT_EQ(engine::errorsLogged(), errors + 1);
        }

    std::string empty = sample(bay);
    eachPage(empty, [](ogg_page& page) {
        if (ogg_page_bos(&page)) std::fill_n(page.body + 14, 3, 0); // the width
    });
    write("empty.ogv", empty);
    EXPECT_FALSE(shown(BVideo::create())->load("empty.ogv"));

    // Whatever a scrambled file still shows, it does no harm.
    write("flag.png", sample("effects/flag.png"));
    for (int seed = 1; seed <= 12; ++seed) {
        std::string video = sample(bay), animation = sample("effects/flag.vao");
        animation[15 + seed * 3] ^= static_cast<char>(1 << seed % 8); // among the counts and sizes
        std::fill_n(&animation[302 + seed * 7919], 8, '\xff');
        int number = 0;
        eachPage(video, [&](ogg_page& page) {
            if (++number % 12 == seed - 1) page.body[seed * 7919 % page.body_len] ^= static_cast<unsigned char>(seed);
        });
        write("odd.ogv", video);
        write("odd.vao", animation);
        const auto node = shown(BVideo::create());
        node->load("odd.ogv");
        node->play(true);
        shown(BVertexAnimation::create("odd", true, false));
        frames(20, 0.1);
        scene->removeAllChildren();
    }
}

} // namespace
