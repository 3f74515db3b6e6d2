#pragma once

#include "engine/particles/ParticleRecipe.h"

#include <cstddef>
#include <string_view>

namespace engine {

// One corner of a particle. Colours are not premultiplied.
struct ParticleVertex {
    float x, y;
    uint32_t color; // bytes in the order RGBA
    float u, v;
};

// Particles in a row that are drawn alike.
struct ParticleBatch {
    int atlas;
    ParticleBlend blend;
    ParticleLight light;
    int first, count;

    bool isLike(const ParticleBatch& other) const { return atlas == other.atlas && blend == other.blend && light == other.light; }
};

// Who of one emitter lives, for how long already, and what each was given at birth. Where a particle is now follows
// from that alone, so an update only lets them age and costs the same whatever time it spans.
class ParticleEmitter {
public:
    static constexpr size_t mostParticles = 8000;

    // How the effect stands, and how fast it has been moving since the last update.
    struct Stand {
        Vec2 position;
        float direction = 0, scale = 1;
        Vec2 velocity;
    };

    ParticleEmitter(const ParticleEmitterRecipe& recipe, uint32_t firstSeed);

    void clear(float direction);
    void age(float seconds);
    // Births between two moments of the effect, the second of which is "ago" seconds back.
    void emit(double begin, double end, double ago, const Stand& stand);
    // The effect moved or turned; who doesn't follow keeps the place.
    void effectMoved(Vec2 by);
    void effectTurned(float by);

    bool empty() const { return columns_[Lived].empty(); }
    size_t living() const;

    // Writes four corners a particle, at most "room" particles, and adds to the batches. Tells how many it wrote.
    size_t write(const Stand& stand, std::byte* to, size_t stride, size_t room, std::vector<ParticleBatch>& batches) const;
    void growBox(const Stand& stand, Vec2& low, Vec2& high) const;

    void save(std::string& to) const;
    bool restore(std::string_view& from, float direction);

    bool followsPosition, followsDirection;
    uint32_t seed; // of what is left to chance

private:
    // What is known of a particle. Lived is the part of its life behind it, Way where it would be at the end of it, and
    // Offset the emitter's when it was born: trails don't stretch when their effect grows.
    enum Column { Lived, Life, OffsetX, OffsetY, X, Y, WayX, WayY, Width, Angle, Spin, Swing, Look, Columns };
    struct View;
    struct Sprite;

    void give(float age, const Stand& stand);
    void removeDead();
    static Sprite sprite(const View& view, size_t index);
    float random() { return static_cast<float>((seed = seed * 1664525 + 1013904223) >> 8) / (1 << 24); }
    float random(ParticleEmitterRecipe::Range range) { return range.low + (range.high - range.low) * random(); }

    const ParticleEmitterRecipe& recipe_;
    std::array<std::vector<float>, Columns> columns_;
    double due_ = 0;    // time left until the next regular birth
    Vec2 offset_;       // from the effect to where it began, for those who don't follow
    float turned_ = 0;  // the direction that they count from
};

} // namespace engine
