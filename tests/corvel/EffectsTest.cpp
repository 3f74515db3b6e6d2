#include "tests/corvel/FrameworkTest.h"

#include "corvel/effects/BMagicManager.h"
#include "corvel/effects/BMagicParticle.h"
#include "corvel/effects/BVideo.h"
#include "engine/core/Log.h"

#include <functional>

using engine::RefPtr;
using engine::Vec2;

namespace {

constexpr const char *bay = "effects/bay.ogv", *fireflies = "particles/fireflies.ptc", *candle = "particles/candle.ptc";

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
    const auto node = shown(BMagicParticle::create(candle, ""));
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

    // Interrupted, the living finish; resumed, it burns again.
    node->animIFPause();
    frames(60 * 5);
    EXPECT_EQ(node->getDrawParticlesCount(), 0);
    node->animIFResume();
    frames(60);
    EXPECT_GT(node->getDrawParticlesCount(), 0);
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

    // Whatever a scrambled file still shows, it does no harm.
    for (int seed = 1; seed <= 12; ++seed) {
        std::string video = sample(bay);
        for (size_t i = 0; i < 20; ++i)
            video[(seed * 7919 + i * i * 104729) % video.size()] ^= static_cast<char>(seed + i);
        write("odd.ogv", video);
        const auto node = shown(BVideo::create());
        node->load("odd.ogv");
        node->play(true);
        frames(20, 0.1);
        scene->removeAllChildren();
    }
}

} // namespace
