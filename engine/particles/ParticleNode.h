#pragma once

#include "engine/particles/ParticleEffect.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"

#include <optional>

namespace engine {

// Plays one effect of a particle file where the node's origin is.
class ParticleNode : public Node {
public:
    // The file's first effect where no name is given; null where there is none.
    static RefPtr<ParticleNode> create(std::string_view path, std::string_view name = {}) { return make<ParticleNode>(path, name); }
    using Node::init;
    bool init(std::string_view path, std::string_view name);

    ParticleEffect& effect() { return *effect_; }
    void restart();

    void update(float seconds) override;
    void draw(Renderer& renderer, const Mat4& transform) override;

private:
    std::optional<ParticleEffect> effect_;
    std::vector<RefPtr<Texture>> textures_;
    std::vector<ParticleVertex> vertices_;
    std::vector<ParticleBatch> batches_;
    bool playing_ = false;
};

} // namespace engine
