#pragma once

#include "corvel/effects/BMagicAtlas.h"
#include "engine/particles/ParticleEmitter.h"
#include "engine/render/Renderer.h"

#include <vector>

// Hands the kit's particles to the renderer, and keeps the atlases that they are drawn with.
class BMagicDevice {
public:
    BMagicDevice();

    // Does what the kit wants done to the atlases.
    void refreshAtlases();
    // Answers how many particles the emitter shows.
    int draw(int emitter, float globalZ, engine::Renderer& renderer);

private:
    void setRenderState(const engine::MagicRenderState& state, engine::Material& material) const;

    std::vector<BMagicAtlas> atlases_; // in the order that the kit numbers them in
    std::vector<engine::ParticleVertex> vertices_;
    std::vector<uint16_t> indices_;
};
