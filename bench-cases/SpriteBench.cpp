/*
 * Times 10,000 sprites that all move in every frame, from setting their positions to the visit
 * that hands them to the renderer, against multiplying the same number of corners by plain
 * matrices. Both sides take their positions from placeOf and share one frame counter.
 */
#include "bench-cases/Bench.h"

#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

#include <vector>

using namespace engine;

namespace {

constexpr size_t count = 10000;

// Where the sprites are in a frame: all on their way, slowly.
Vec2 placeOf(size_t i, int frame) {
    // Sprite 1281 in frame 4 is at x = 1 + 1 = 2 and y = 561.
    return {static_cast<float>(i % 1280) + static_cast<float>(frame) * 0.25f, static_cast<float>(i % 720)};
}

const bench::Case moving([] {
    Stage& stage = Stage::get();
    const std::vector<uint8_t> white(32 * 32 * 4, 255);
    const auto texture = Texture::create(white.data(), PixelFormat::RGBA8888, 32, 32);
    auto scene = Scene::create();
    std::vector<RefPtr<Sprite>> sprites;
    for (size_t i = 0; i < count; ++i) {
        sprites.push_back(Sprite::createWithTexture(texture));
        // A different angle for each, so the matrices aren't just shifts.
        sprites.back()->setRotation(static_cast<float>(i));
        scene->addChild(sprites.back());
    }

    int frame = 0;
    const auto engineWork = [&] {
        // Also counts on while the plain side runs, so a position is never the one that a sprite
        // already has.
        ++frame;
        for (size_t i = 0; i < count; ++i) sprites[i]->setPosition(placeOf(i, frame));
        scene->visit(stage.renderer(), {});
        // The queued drawing is dropped, which keeps GL out of the time and the queue from
        // growing.
        stage.renderer().discard();
    };

    // The same corners, from the same matrices, without nodes.
    struct Plain {
        Mat4 matrix;
        Vertex corners[4];
    };
    std::vector<Plain> plain;
    for (const auto& sprite : sprites) {
        const Color4 color;
        // The matrix is taken once, with the sprite's rotation in it; from then on only its shift
        // changes.
        plain.push_back({sprite->getNodeToParentTransform(),
                         {{{0, 0, 0}, color, {0, 1}}, {{32, 0, 0}, color, {1, 1}}, {{0, 32, 0}, color, {0, 0}}, {{32, 32, 0}, color, {1, 0}}}});
    }
    std::vector<Vertex> vertices(count * 4);
    const auto plainWork = [&] {
        ++frame;
        for (size_t i = 0; i < count; ++i) {
            Plain& from = plain[i];
            const Vec2 at = placeOf(i, frame);
            // Elements 12 and 13 are the shift in x and y, as the matrix is stored column by
            // column.
            from.matrix.m[12] = at.x;
            from.matrix.m[13] = at.y;
            for (size_t corner = 0; corner < 4; ++corner) {
                const Vertex& v = from.corners[corner];
                vertices[i * 4 + corner] = {from.matrix.apply(v.position), v.color, v.texCoord};
            }
        }
        bench::use(vertices.data());
    };
    bench::compare("10,000 moving sprites: update, visit, write corners", 6, engineWork, plainWork);
});

} // namespace
