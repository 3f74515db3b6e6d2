/*
 * Measures particles in two ways: the engine's own effects from recipe to vertices, and emitters
 * of the magic library through its render arrays up to the point where GL would take over. Both
 * are set beside PlainSpark, which moves a square and writes its four corners with as little work
 * as possible. The number of effects, the frames and the length of a frame are shared by both
 * cases.
 */
#include "bench-cases/Bench.h"

#include "corvel/particles/BMagicManager.h"
#include "engine/core/Json.h"
#include "engine/particles/ParticleEffect.h"
#include "engine/scene/Stage.h"

using namespace engine;

namespace {

constexpr int effects = 20, perEffect = 500, frames = 60;
constexpr float frame = 1 / 60.0f;

ParticleEffect sparks() {
    auto picture = std::make_shared<ParticlePicture>();
    picture->width = picture->height = 32;
    picture->place.atlas = 0;
    // At 500 a second and a life of 1 second on average, about 500 particles are alive at once,
    // which is what perEffect counts on.
    const auto source = valueFromJson(R"({"duration": 1, "looped": true, "emitters": [{
        "picture": "spark", "rate": 500, "life": [0.8, 1.2], "speed": [50, 200], "spread": 60, "gravity": [0, -100],
        "size": [10, 20], "sizeOverLife": [[0, 1], [1, 0.2]], "spin": [-90, 90],
        "colorOverLife": [[0, "#ffffff"], [1, "#ff8000"]], "alphaOverLife": [[0, 1], [1, 0]]}]})");
    ParticleEffect effect(readParticleRecipe("sparks", *source, {{"spark", picture}}, 0));
    // Longer than the longest life of 1.2 seconds, so births and deaths are in balance before
    // anything is timed.
    effect.advance(3);
    return effect;
}

// The least that one of as many turning, moving squares can cost.
struct PlainSpark {
    float x = 0, y = 0, speedX = 10, speedY = 200, angle = 0, spin = 1;
    uint32_t color = 0xff0080ff;

    void moveAndWrite(ParticleVertex* to) {
        speedY -= 100 * frame;
        x += speedX * frame;
        y += speedY * frame;
        angle += spin * frame;
        // Half an edge, turned. At angle 0, c is 8 and s is 0, which puts the corners at 8 to each
        // side of x and y.
        const float c = std::cos(angle) * 8, s = std::sin(angle) * 8;
        to[0] = {x - c + s, y - s - c, color, 0, 1};
        to[1] = {x + c + s, y + s - c, color, 1, 1};
        to[2] = {x + c - s, y + s + c, color, 1, 0};
        to[3] = {x - c - s, y - s + c, color, 0, 0};
    }
};

const bench::Case updating([] {
    // Four vertices for each particle and a quarter to spare, since random lives let the number
    // swing: 50,000 vertices hold 12,500 particles where 10,000 are expected.
    std::vector<ParticleVertex> vertices(effects * perEffect * 5);
    std::vector<ParticleEffect> playing;
    for (int i = 0; i < effects; ++i) playing.push_back(sparks());
    std::vector<ParticleBatch> batches;
    std::vector<PlainSpark> plain(effects * perEffect);

    bench::compare("20 effects of 500 particles, 60 frames", 3,
        [&] {
            for (int i = 0; i < frames; ++i) {
                size_t written = 0;
                batches.clear();
                for (ParticleEffect& effect : playing) {
                    effect.advance(frame);
                    auto* to = reinterpret_cast<std::byte*>(&vertices[written * 4]);
                    // Each effect writes behind the one before and is told how many particles
                    // still fit, counted in particles and not in vertices.
                    written += effect.write(to, sizeof(ParticleVertex), vertices.size() / 4 - written, batches);
                }
                bench::use(vertices[0]);
            }
        },
        [&] {
            for (int i = 0; i < frames; ++i) {
                for (size_t k = 0; k < plain.size(); ++k) plain[k].moveAndWrite(&vertices[k * 4]);
                bench::use(vertices[0]);
            }
        });
});

// All that isn't GL's on the way to the screen, for effects as a scene shows them.
const bench::Case drawing([] {
    BMagicManager manager;
    const char* file = "particles/snow.ptc";
    manager.loadEmittersFromFile(file);
    manager.closeFiles();
    std::vector<BMagicEmitter*> playing;
    // Each is a duplicate with a handle of its own, so the twenty advance separately.
    for (int i = 0; i < effects; ++i) playing.push_back(manager.getEmitter(manager.duplicateEmitter(manager.getFirstPtcEmitter(file)->getHandle())));
    BMagicDevice& device = manager.getDevice();
    const auto show = [&] {
        int particles = 0;
        for (BMagicEmitter* emitter : playing) {
            // The emitter counts in milliseconds, where ParticleEffect takes seconds: about 16.7
            // for a frame.
            emitter->update(frame * 1000);
            MagicRenderingStart start;
            MagicRenderArray vertices, indices;
            // The order matters: preparing tells how large the arrays are, the device then
            // provides buffers for them, their addresses are handed back, and only then can the
            // library fill them.
            Magic_PrepareRenderArrays(emitter->getHandle(), start, 0, device.GetColorMode(), false);
            Magic_GetRenderArrayData(start.arrays, 0, vertices);
            Magic_GetRenderArrayData(start.arrays, 1, indices);
            device.MapBuffers(vertices, indices, start.format);
            for (const auto& [index, buffer, offset, stride] : device.getArrays())
                Magic_SetRenderArrayData(start.arrays, index, buffer, offset, stride);
            Magic_FillRenderArrays(start.arrays);
            particles += start.particles;
        }
        return particles;
    };
    // The first frame is shown here, untimed, to learn how many flakes there are; the plain side
    // keeps that number throughout.
    std::vector<PlainSpark> plain(show());
    std::vector<ParticleVertex> vertices(plain.size() * 4);

    bench::compare("20 snowfalls of " + std::to_string(plain.size() / effects) + " flakes up to GL, 60 frames", 3,
        [&] {
            for (int i = 0; i < frames; ++i) bench::use(show());
        },
        [&] {
            for (int i = 0; i < frames; ++i) {
                for (size_t k = 0; k < plain.size(); ++k) plain[k].moveAndWrite(&vertices[k * 4]);
                bench::use(vertices[0]);
            }
        });
});

} // namespace
