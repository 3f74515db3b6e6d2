/*
 * Stands between the particle kit and the renderer. refreshAtlases() works off the kit's queue of
 * atlas changes, and draw() lets the kit fill the vertex and index buffers, then turns each batch
 * into quads. Render states name atlases by their index in `atlases_`, so changes must be taken in
 * before the particles that use them are drawn.
 */
#include "corvel/effects/BMagicDevice.h"

#include "engine/particles/ParticleKit.h"

#include <algorithm>
#include <bit>

using namespace engine;

namespace {

// Atlases and colours are multiplied by their alpha.
BlendFunc blending(int value) {
    constexpr BlendFunc functions[] = {BlendFunc::premultiplied(), {1, 1}, {1, 0}};
    // Values outside the table are clamped to its ends: 7 is read as 2.
    return functions[std::clamp(value, 0, 2)];
}

} // namespace

BMagicDevice::BMagicDevice() {
    // Asks only for the two kinds of state that setRenderState() handles.
    std::array<bool, Magic_StateKinds> told{};
    told[Magic_StateBlending] = told[Magic_StateTexture] = true;
    Magic_SetRenderStateFilter(told, true);
}

void BMagicDevice::refreshAtlases() {
    for (MagicAtlasChange change; Magic_GetNextAtlasChange(change) == Magic_Done;) {
        if (change.kind == Magic_AtlasCreate) {
            atlases_.emplace_back(change);
            continue;
        }
        if (change.atlas < 0 || change.atlas >= static_cast<int>(atlases_.size())) continue;
        // Later atlases move down by one: of three, deleting 1 makes the old 2 the new 1, and the
        // following changes are looked up by that numbering.
        if (change.kind == Magic_AtlasDelete) atlases_.erase(atlases_.begin() + change.atlas);
        if (change.kind == Magic_AtlasLoad) atlases_[change.atlas].LoadTexture(change);
        if (change.kind == Magic_AtlasClean) atlases_[change.atlas].CleanRectangle(change);
    }
}

void BMagicDevice::setRenderState(const MagicRenderState& state, Material& material) const {
    if (state.kind == Magic_StateBlending) material.blend = blending(state.value);
    if (state.kind != Magic_StateTexture) return;
    const bool known = state.value >= 0 && state.value < static_cast<int>(atlases_.size());
    material.texture = known ? atlases_[state.value].getTexture() : nullptr;
}

int BMagicDevice::draw(int emitter, float globalZ, Renderer& renderer) {
    MagicRenderingStart start;
    if (Magic_PrepareRenderArrays(emitter, start, 0, 1, false) != Magic_Done) return 0;
    MagicRenderArray vertices, indices;
    Magic_GetRenderArrayData(start.arrays, 0, vertices);
    Magic_GetRenderArrayData(start.arrays, 1, indices);
    vertices_.resize(vertices.length);
    indices_.resize(indices.length);
    // The buffers get their size first and their addresses are handed over after that, since a
    // resize could move them before the kit fills them.
    Magic_SetRenderArrayData(start.arrays, 0, vertices_.data(), 0, sizeof(ParticleVertex));
    Magic_SetRenderArrayData(start.arrays, 1, indices_.data(), 0, sizeof(uint16_t));
    Magic_FillRenderArrays(start.arrays);

    // Kept across batches, so a state set for one holds until another replaces it. That is why
    // states are read even for a batch that is then skipped.
    Material material;
    for (MagicVertices batch; Magic_GetVertices(start.arrays, batch) == Magic_Done;) {
        for (MagicRenderState state; Magic_GetNextRenderState(start.arrays, state) == Magic_Done;) setRenderState(state, material);
        if (!material.texture || batch.indexCount == 0) continue;
        // Particles are squares of four corners and six indices, and each has one colour.
        const ParticleVertex* from = &vertices_[indices_[batch.firstIndex]];
        // 12 indices make 2 quads. Only the first index is looked up; from there the vertices are
        // taken four by four, in the order they lie in.
        const std::span<Vertex> corners = renderer.quads(globalZ, material, batch.indexCount / 6);
        for (size_t i = 0; i < corners.size(); i += 4, from += 4) {
            const Color4 color = std::bit_cast<Color4>(from->color).premultiplied();
            // The kit's run around the particle, the renderer's row by row.
            for (const size_t corner : {0, 1, 2, 3}) {
                // Swaps the last two corners: 0, 1, 2, 3 become 0, 1, 3, 2, as 2 ^ 1 is 3 and 3 ^
                // 1 is 2.
                const ParticleVertex& vertex = from[corner ^ corner >> 1];
                corners[i + corner] = {{vertex.x, vertex.y, 0}, color, {vertex.u, vertex.v}};
            }
        }
    }
    return start.particles;
}
