#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A picture that particles show, PNG or JPG.
struct ParticlePicture {
    std::string bytes; // empty where the picture is a file of its own
    std::string file;
    int width = 0, height = 0; // in pixels

    // Where the picture is a part of a finished atlas: that atlas, and its left, top, width and height there.
    std::shared_ptr<ParticlePicture> sheet;
    std::array<int, 4> part{};

    // The atlas it lies in, -1 while it lies in none, and its left, top, right and bottom there, each from 0 to 1.
    struct Place {
        int atlas = -1;
        float left = 0, top = 0, right = 1, bottom = 1;
    };
    Place place;
    Place placeToDraw() const; // the same, for parts of an atlas too
};

using ParticlePictures = std::map<std::string, std::shared_ptr<ParticlePicture>, std::less<>>;

enum class ParticleBlend { Normal, Additive, Opaque };
// How many times brighter than its picture a particle can be.
enum class ParticleLight { Single, Double, Fourfold };

// What a file says of one emitter. Lengths are design points, times seconds, angles radians, anticlockwise.
struct ParticleEmitterRecipe {
    struct Range {
        float low = 0, high = 0;
    };
    // How far a particle has come, as a part of the way it would go at full speed, and its part of the full size.
    struct Moment {
        float travel = 0, size = 1;
    };
    static constexpr int moments = 64; // steps of a life
    static constexpr int shades = 256;
    static constexpr int mostPictures = 16;

    std::vector<std::shared_ptr<ParticlePicture>> pictures; // each particle shows one of them
    ParticleBlend blend = ParticleBlend::Normal;
    ParticleLight light = ParticleLight::Single;

    float from = 0, until = 0; // when it is at work, counted from the start of the effect
    int burst = 0;             // born at once at "from"
    float rate = 0;            // born each second
    Range life;

    Vec2 at;   // middle of the birthplace, seen from the effect
    Size area; // of no size for a point, of no height for a line
    bool round = false;

    float direction = 0, spread = 0;
    Range speed, size, angle, spin;
    bool aligned = false; // the picture's right side points where the particle flies
    float tumble = 0;     // turns over and over, like a scrap of paper
    Vec2 gravity;
    Vec2 sway; // how far a particle swings to each side
    float swaySpeed = 0;

    bool followsPosition = false, followsDirection = false; // living particles, when the effect moves or turns

    bool turns() const { return angle.low != 0 || angle.high != 0 || spin.low != 0 || spin.high != 0; }

    std::array<Moment, moments + 1> overLife;
    std::vector<std::array<uint32_t, shades>> colors; // over life, one row for each tint; bytes in the order RGBA
};

struct ParticleRecipe {
    std::string name;
    uint32_t fingerprint = 0; // differs where the file or the name do
    float duration = 0, step = 0;
    float start = 0; // how long it has been playing already when it comes to sight
    float longestLife = 0;
    bool looped = false;
    std::vector<ParticleEmitterRecipe> emitters;

    bool isInAtlases() const; // with all its pictures, and so ready to be drawn
};

// Numbers out of any sensible range are brought back into it; an emitter without a known picture is left out.
std::shared_ptr<const ParticleRecipe> readParticleRecipe(
    const std::string& name, const Value& source, const ParticlePictures& pictures, uint32_t fileFingerprint);

} // namespace engine
