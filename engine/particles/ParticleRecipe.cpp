/*
 * Turns the parsed description of an effect into a recipe that can be played without looking at
 * the source again. readParticleRecipe() reads the effect's own figures first, because
 * readEmitter() needs the duration as a limit for its times. Each number passes through number(),
 * which keeps it finite and in range, and whatever changes over a particle's life is worked out
 * here into tables of fixed length. Pictures are shared with the file, so an atlas place set later
 * is seen through the recipe too.
 */
#include "engine/particles/ParticleRecipe.h"

#include "engine/core/Color.h"
#include "engine/core/Log.h"

#include <cstring>

namespace engine {
namespace {

using Range = ParticleEmitterRecipe::Range;

constexpr size_t mostEmitters = 32, mostTints = 16;
constexpr float farthest = 100000, longest = 600;

// Infinities and NaN give the fallback, other numbers are clamped: with limits 0 and 1, 7 becomes
// 1. Low must not be above high, as std::clamp requires.
float number(const Value& value, float otherwise, float low, float high) {
    const double read = value.asDouble(otherwise);
    return std::isfinite(read) ? static_cast<float>(std::clamp<double>(read, low, high)) : otherwise;
}

Vec2 pair(const Value& value) {
    const Value::List& list = value.asList();
    if (list.size() < 2) return {};
    return {number(list[0], 0, -farthest, farthest), number(list[1], 0, -farthest, farthest)};
}

// One number, or the lowest and the highest.
Range range(const Value& value, float otherwise, float low, float high) {
    const Value::List& list = value.asList();
    if (list.size() < 2) {
        const float only = number(value, otherwise, low, high);
        return {only, only};
    }
    const float a = number(list[0], otherwise, low, high), b = number(list[1], otherwise, low, high);
    // The two may stand in either order: [5, 2] gives 2 to 5.
    return {std::min(a, b), std::max(a, b)};
}

Range angles(const Value& value) {
    const Range read = range(value, 0, -farthest, farthest);
    return {radians(read.low), radians(read.high)};
}

// Takes "#" and six hexadecimal digits: "#FF8000" gives 255, 128, 0. Text of another length or
// beginning gives a default Color4F.
Color4F color(const Value& value) {
    const std::string text = value.asText();
    if (text.size() != 7 || text[0] != '#') return {};
    const auto rgb = std::strtoul(text.c_str() + 1, nullptr, 16);
    return Color4(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
}

float mix(float from, float to, float part) { return from + (to - from) * part; }
// Alpha isn't mixed, since it has a curve of its own in readColors().
Color4F mix(const Color4F& from, const Color4F& to, float part) {
    return {mix(from.r, to.r, part), mix(from.g, to.g, part), mix(from.b, to.b, part)};
}

// One content for the whole life, or pairs of a moment from 0 to 1 and what holds then.
template <class Content> class Curve {
public:
    // Entries that aren't pairs are passed over. If no pair is left, the value as a whole becomes
    // the only key, so keys_ is never empty, and at() relies on that.
    template <class Read> Curve(const Value& value, Read&& read) {
        for (const Value& key : value.asList())
            if (key.asList().size() == 2) keys_.push_back({number(key.asList()[0], 0, 0, 1), read(key.asList()[1])});
        if (keys_.empty()) keys_.push_back({0, read(value)});
        // Stable, so keys of the same moment stay in the file's order. Two of them make a jump:
        // at() moves towards the first and, from that moment on, starts from the second.
        std::stable_sort(keys_.begin(), keys_.end(), [](const Key& a, const Key& b) { return a.moment < b.moment; });
    }

    Content at(float moment) const {
        const auto next = std::find_if(keys_.begin(), keys_.end(), [&](const Key& key) { return key.moment > moment; });
        // Before the first key its content holds, and after the last key the last one's.
        if (next == keys_.begin()) return next->content;
        const Key& last = *std::prev(next);
        if (next == keys_.end()) return last.content;
        // Never divides by zero, as next lies after the moment asked for and last doesn't. With 1
        // at 0 and 3 at 0.5, the moment 0.25 gives 1 + 2 * 0.5 = 2.
        return mix(last.content, next->content, (moment - last.moment) / (next->moment - last.moment));
    }

private:
    struct Key {
        float moment;
        Content content;
    };
    std::vector<Key> keys_;
};

// Adds up the speed in advance, so that a particle's way can be looked up by its age instead of
// being summed frame by frame.
void readLife(ParticleEmitterRecipe& emitter, const Value& source) {
    const auto factor = [](const Value& value) { return number(value, 1, -100, 100); };
    const Curve<float> speed(source["speedOverLife"], factor), size(source["sizeOverLife"], factor);
    constexpr int moments = ParticleEmitterRecipe::moments;
    float travel = 0;
    for (int i = 0; i <= moments; ++i) {
        const float moment = static_cast<float>(i) / moments;
        emitter.overLife[i] = {travel, size.at(moment)};
        // Added after the entry is stored, so entry 0 has travelled nothing. The speed is taken
        // from the middle of each step: if it falls evenly from 1 to 0, the last entry comes to
        // 0.5, half the way at full speed.
        travel += speed.at(moment + 0.5f / moments) / moments;
    }
}

void readColors(ParticleEmitterRecipe& emitter, const Value& source) {
    const Curve<Color4F> colors(source["colorOverLife"], color);
    const Curve<float> alphas(source["alphaOverLife"], [](const Value& value) { return number(value, 1, 0, 1); });
    Value::List tints = source["tints"].asList();
    // Without tints a single empty one stands in, so there is always at least one row.
    if (tints.empty()) tints.emplace_back();
    if (tints.size() > mostTints) tints.resize(mostTints);
    for (const Value& value : tints) {
        const Color4F tint = color(value);
        auto& row = emitter.colors.emplace_back();
        for (size_t i = 0; i < row.size(); ++i) {
            // Divided by 255, not 256, so that the last shade is exactly the end of life.
            const float moment = static_cast<float>(i) / (row.size() - 1);
            const Color4F shade = colors.at(moment);
            const Color4 bytes(Color4F{shade.r * tint.r, shade.g * tint.g, shade.b * tint.b, alphas.at(moment)});
            // Copied as bytes, which keeps the order of Color4 in memory whatever the machine's
            // byte order. Alpha isn't multiplied in yet.
            std::memcpy(&row[i], &bytes, sizeof row[i]);
        }
    }
}

ParticleBlend blend(const std::string& name) {
    if (name == "add") return ParticleBlend::Additive;
    return name == "opaque" ? ParticleBlend::Opaque : ParticleBlend::Normal;
}

// Rounds down to the nearest step: 3 gives Double, 5 gives Fourfold, and anything below 2 gives
// Single.
ParticleLight light(double times) {
    if (times >= 4) return ParticleLight::Fourfold;
    return times >= 2 ? ParticleLight::Double : ParticleLight::Single;
}

ParticleEmitterRecipe readEmitter(const Value& source, const ParticlePictures& pictures, float duration) {
    ParticleEmitterRecipe emitter;
    Value::List names = source["picture"].asList();
    // A single name is allowed in place of a list.
    if (names.empty()) names.push_back(source["picture"]);
    if (names.size() > ParticleEmitterRecipe::mostPictures) names.resize(ParticleEmitterRecipe::mostPictures);
    // Unknown names are dropped without a word here. Only an emitter left with no picture at all
    // is reported, by readParticleRecipe().
    for (const Value& name : names)
        if (const auto found = pictures.find(name.asText()); found != pictures.end()) emitter.pictures.push_back(found->second);

    emitter.blend = blend(source["blend"].asText());
    emitter.light = light(source["light"].asDouble());
    emitter.from = number(source["from"], 0, 0, duration);
    // Must come after "from" is read and limited to the duration, or the lower limit could exceed
    // the upper. An end before the beginning is moved up to it: from 2 until 1 becomes from 2
    // until 2.
    emitter.until = number(source["until"], duration, emitter.from, duration);
    emitter.burst = static_cast<int>(number(source["burst"], 0, 0, 10000));
    emitter.rate = number(source["rate"], 0, 0, 10000);
    emitter.life = range(source["life"], 1, 0.01f, longest);
    emitter.at = pair(source["at"]);
    emitter.area = Size(pair(source["area"]));
    emitter.round = source["round"].asBool();
    emitter.direction = radians(number(source["direction"], 90, -farthest, farthest));
    emitter.spread = radians(number(source["spread"], 0, 0, 360));
    emitter.speed = range(source["speed"], 0, -farthest, farthest);
    emitter.size = range(source["size"], 10, 0, farthest);
    emitter.angle = angles(source["angle"]);
    emitter.spin = angles(source["spin"]);
    emitter.aligned = source["aligned"].asBool();
    emitter.tumble = radians(number(source["tumble"], 0, -farthest, farthest));
    emitter.gravity = pair(source["gravity"]);
    emitter.sway = pair(source["sway"]);
    // A full swing in swayTime seconds, as radians per second: 2 seconds give pi. The lower limit
    // of 0.01 keeps the divisor from being zero.
    emitter.swaySpeed = 2 * std::numbers::pi_v<float> / number(source["swayTime"], 2, 0.01f, longest);
    emitter.followsPosition = source["followsPosition"].asBool();
    emitter.followsDirection = source["followsDirection"].asBool();
    readLife(emitter, source);
    readColors(emitter, source);
    return emitter;
}

} // namespace

// For a part, pixels become fractions of the sheet: left 64 and width 32 in a sheet 256 wide give
// 0.25 to 0.375. The atlas is read from the sheet at each call, so setting it there once serves
// all its parts.
ParticlePicture::Place ParticlePicture::placeToDraw() const {
    if (!sheet) return place;
    const auto [x, y, w, h] = part;
    const float across = 1.0f / sheet->width, down = 1.0f / sheet->height;
    return {sheet->place.atlas, x * across, y * down, (x + w) * across, (y + h) * down};
}

bool ParticleRecipe::isInAtlases() const {
    for (const ParticleEmitterRecipe& emitter : emitters)
        for (const auto& picture : emitter.pictures) if (picture->placeToDraw().atlas < 0) return false;
    return true;
}

// Never answers null: an effect with no usable emitter comes back with an empty list.
std::shared_ptr<const ParticleRecipe> readParticleRecipe(
    const std::string& name, const Value& source, const ParticlePictures& pictures, uint32_t fileFingerprint) {
    auto recipe = std::make_shared<ParticleRecipe>();
    recipe->name = name;
    recipe->fingerprint = fileFingerprint ^ static_cast<uint32_t>(std::hash<std::string>()(name));
    recipe->duration = number(source["duration"], 1, 0.05f, longest);
    recipe->step = number(source["step"], 1 / 60.0f, 0.001f, 1);
    recipe->start = number(source["start"], 0, 0, longest);
    recipe->looped = source["looped"].asBool();
    for (const Value& emitter : source["emitters"].asList()) {
        // Only emitters that were kept count towards the limit; those beyond it are left out.
        if (recipe->emitters.size() == mostEmitters) break;
        ParticleEmitterRecipe read = readEmitter(emitter, pictures, recipe->duration);
        if (read.pictures.empty()) {
            logError("[ParticleRecipe] effect \"%s\": an emitter names no picture of its file", name.c_str());
            continue;
        }
        recipe->longestLife = std::max(recipe->longestLife, read.life.high);
        recipe->emitters.push_back(std::move(read));
    }
    return recipe;
}

} // namespace engine
