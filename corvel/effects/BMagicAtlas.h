#pragma once

#include "engine/particles/ParticleKit.h"
#include "engine/render/Texture.h"

// A texture in which the particle kit keeps the pictures of many effects.
class BMagicAtlas {
public:
    // Transparent, unless the change names a picture.
    explicit BMagicAtlas(const engine::MagicAtlasChange& create);

    // Puts a picture into its rectangle, as large as that is. One that can't be read leaves it transparent.
    void LoadTexture(const engine::MagicAtlasChange& change);
    void CleanRectangle(const engine::MagicAtlasChange& change);

    engine::Texture* getTexture() const { return texture_.get(); }

private:
    engine::RefPtr<engine::Texture> texture_;
};
