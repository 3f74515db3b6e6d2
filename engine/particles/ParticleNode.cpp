/*
 * Plays one effect of a particle file as a scene node. init() reads the file, turns its pictures
 * into textures and notes each texture's index in the picture's place, so that the atlas of a
 * batch is an index into textures_. From then on update() moves the effect along until it ends,
 * and draw() places it, lets it write its vertices and passes them to the renderer batch by batch.
 */
#include "engine/particles/ParticleNode.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/particles/ParticleFile.h"
#include "engine/render/Image.h"
#include "engine/render/Renderer.h"

#include <bit>

namespace engine {
namespace {

std::shared_ptr<const ParticleRecipe> findEffect(const ParticleFile& file, std::string_view name) {
    for (const ParticleFile::Folder& folder : file.folders())
        for (const auto& [found, recipe] : folder.effects) if (name.empty() || found == name) return recipe;
    return nullptr;
}

// Textures are premultiplied, and so is what is drawn with them.
BlendFunc blendFunc(ParticleBlend blend) {
    switch (blend) {
    case ParticleBlend::Additive: return {1, 1};
    case ParticleBlend::Opaque: return {1, 0};
    default: return BlendFunc::premultiplied();
    }
}

} // namespace

bool ParticleNode::init(std::string_view path, std::string_view name) {
    const std::string bytes = Files::get().readBytes(path);
    const auto file = ParticleFile::read({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, path);
    const auto recipe = file ? findEffect(*file, name) : nullptr;
    if (!recipe || !Node::init()) return false;

    for (const auto& [called, picture] : file->pictures()) {
        ParticlePicture& source = picture->sheet ? *picture->sheet : *picture;
        // Parts of one sheet share it: the first of them makes the texture, the others find the
        // atlas set already.
        if (source.place.atlas >= 0) continue;
        const auto image = Image::decode(source.file.empty() ? source.bytes : Files::get().readBytes(source.file));
        if (!image) logError("[ParticleNode] %s: picture \"%s\" is damaged", file->name().c_str(), called.c_str());
        source.place.atlas = static_cast<int>(textures_.size());
        // A damaged picture still gets a texture, of one pixel, so that the index just noted has
        // something behind it.
        textures_.push_back(Texture::create(image ? *image : Image(1, 1)));
    }
    effect_.emplace(recipe);
    restart();
    scheduleUpdate();
    return true;
}

void ParticleNode::restart() {
    effect_->restartAtStart(1);
    playing_ = true;
}

void ParticleNode::update(float seconds) {
    // After the end advance() isn't called again until restart() sets playing_.
    if (playing_) playing_ = effect_->advance(seconds);
}

void ParticleNode::draw(Renderer& renderer, const Mat4& transform) {
    if (!playing_) return;
    const Vec2 origin = transform.apply(Vec2());
    effect_->setPosition(origin);
    // The length that one unit along x has after the transform: at twice the size (1, 0) lands 2
    // from the origin. Turning the node doesn't change it.
    effect_->setScale(origin.distance(transform.apply(Vec2(1, 0))));

    vertices_.resize(effect_->living() * 4);
    batches_.clear();
    effect_->write(reinterpret_cast<std::byte*>(vertices_.data()), sizeof(ParticleVertex), vertices_.size() / 4, batches_);
    for (const ParticleBatch& batch : batches_) {
        const Material material{textures_[batch.atlas].get(), getProgramState(), blendFunc(batch.blend)};
        const auto corners = renderer.quads(getGlobalZ(), material, batch.count);
        // For i from 0 to 3 the vertices are taken in the order 0, 1, 3, 2, and likewise in each
        // further four.
        for (size_t i = 0; i < corners.size(); ++i) {
            // Ours run around the particle, the renderer's row by row.
            const ParticleVertex& vertex = vertices_[batch.first * 4 + (i ^ (i >> 1 & 1))];
            auto color = std::bit_cast<Color4>(vertex.color);
            // Opacity has to go into the alpha before premultiplied() runs. Additive blending
            // takes the colour as it is, so a change of alpha alone wouldn't fade it.
            color.a = Color4::scale(color.a, getDisplayedOpacity());
            corners[i] = {{vertex.x, vertex.y, 0}, color.premultiplied(), {vertex.u, vertex.v}};
        }
    }
}

} // namespace engine
