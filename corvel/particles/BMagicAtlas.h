#pragma once

#include "engine/particles/ParticleKit.h"
#include "engine/render/Texture.h"

#include <array>

class BMagicManager;

// A texture in which the particle kit keeps the pictures of many effects, with colours as they are in the files.
class BMagicAtlas {
public:
    // Transparent, unless a picture is named.
    BMagicAtlas(BMagicManager& manager, const engine::MagicAtlasChange& create);

    // Puts a picture into its rectangle, as large as that is. One that can't be read leaves it transparent.
    void LoadTexture(const engine::MagicAtlasChange& change);
    void CleanRectangle(const engine::MagicAtlasChange& change);
    // Frees the texture.
    void Destroy() { texture_ = nullptr; }

    unsigned getName() const { return texture_ ? texture_->getName() : 0; }

    // How places outside it are read, across and up, as the kit numbers that; -1 while nobody has said.
    std::array<int, 2> addresses{-1, -1};

private:
    void update(const engine::MagicAtlasChange& change, const engine::Image& picture);

    BMagicManager& manager_;
    engine::RefPtr<engine::Texture> texture_;
};
