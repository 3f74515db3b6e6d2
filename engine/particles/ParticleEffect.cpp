/*
 * Plays one effect by driving its emitters through rounds of the recipe's duration. Each advance
 * ages what lives, works out from the way since the last update how fast the effect moved, and
 * then has emit hand stretches of time to the emitters, which bring in newcomers at their right
 * age. stand_ holds where the effect is and how it is turned and scaled, and the emitters get it
 * for births and drawing. When the time is up and nobody lives, stop clears the particles, and the
 * next advance begins anew.
 */
#include "engine/particles/ParticleEffect.h"

#include <cstring>
#include <utility>

namespace engine {
namespace {

// Alike in every run, but never the same for two effects.
uint32_t nextSeed() {
    // The step is odd, so all 2^32 values come up before one repeats.
    static uint32_t seed = 0;
    return seed += 0x9E3779B9;
}

} // namespace

// looped is declared before recipe_ and so is read before the pointer is moved away.
ParticleEffect::ParticleEffect(std::shared_ptr<const ParticleRecipe> recipe) : looped(recipe->looped), recipe_(std::move(recipe)) {
    for (const ParticleEmitterRecipe& emitter : recipe_->emitters) emitters_.emplace_back(emitter, nextSeed());
}

ParticleEffect ParticleEffect::duplicate() const {
    ParticleEffect copy = *this;
    copy.stop();
    for (ParticleEmitter& emitter : copy.emitters_) emitter.seed = nextSeed();
    return copy;
}

bool ParticleEffect::advance(float seconds) {
    if (!playing_) restart();
    seconds = std::isfinite(seconds) ? std::max(seconds, 0.0f) : 0;
    // Ageing goes before births, since newcomers get their full age from emit and would be aged
    // twice.
    for (ParticleEmitter& emitter : emitters_) emitter.age(seconds);

    stand_.velocity = smooth && seconds > 0 ? (stand_.position - previous_) / seconds : Vec2();
    previous_ = stand_.position;
    if (!interrupted) emit(seconds);

    if (!interrupted && time_ < recipe_->duration) return true;
    if (living() > 0) return true;
    stop();
    return false;
}

// Only whole rounds are cut, which keeps the place within the round: with a duration of 2 and a
// longest life of 3, 10 seconds lose 6 and 4 are played.
void ParticleEffect::emit(double seconds) {
    const double duration = recipe_->duration;
    if (looped && time_ >= duration) time_ = 0; // its round was over when it learnt that another follows
    // Of a long time only the rounds count whose particles can still be there.
    if (looped) seconds -= std::max(0.0, std::floor((seconds - recipe_->longestLife) / duration) * duration);
    while (seconds > 0 && time_ < duration) {
        const double step = std::min(seconds, duration - time_);
        seconds -= step;
        // seconds is now what passes after this stretch: in a looped round of 2, 1 second from 1.5
        // gives 1.5 to 2 with 0.5 left, then 0 to 0.5 with none.
        for (ParticleEmitter& emitter : emitters_) emitter.emit(time_, time_ + step, seconds, stand_);
        time_ += step;
        if (looped && time_ >= duration) time_ = 0;
    }
}

void ParticleEffect::restart() {
    for (ParticleEmitter& emitter : emitters_) emitter.clear(stand_.direction);
    time_ = 0;
    previous_ = stand_.position;
    playing_ = true;
    placed_ = false;
}

void ParticleEffect::stop() {
    restart();
    playing_ = interrupted = false;
}

void ParticleEffect::restartAtStart(float speed) {
    // Lifted for the leap ahead, which would otherwise bear nobody.
    const bool wasInterrupted = std::exchange(interrupted, false);
    restart();
    if (recipe_->start > 0) advance(recipe_->start * speed);
    interrupted = wasInterrupted;
}

std::string ParticleEffect::state() const {
    std::string state(sizeof time_, '\0');
    std::memcpy(state.data(), &time_, sizeof time_);
    for (const ParticleEmitter& emitter : emitters_) emitter.save(state);
    return state;
}

bool ParticleEffect::restore(std::string_view state) {
    restart();
    double time = -1;
    if (state.size() >= sizeof time) std::memcpy(&time, state.data(), sizeof time);
    bool sound = time >= 0 && time <= recipe_->duration;
    if (sound) state.remove_prefix(sizeof time);
    for (ParticleEmitter& emitter : emitters_) sound = sound && emitter.restore(state, stand_.direction);
    if (!sound || !state.empty()) {
        stop();
        return false;
    }
    time_ = time;
    return true;
}

void ParticleEffect::setPosition(Vec2 position) {
    const Vec2 way = position - std::exchange(stand_.position, position);
    // Whoever starts an effect often places it only when it is first drawn: what it has shown until then comes along.
    const bool allCome = !std::exchange(placed_, playing_) || std::ranges::all_of(emitters_, &ParticleEmitter::followsPosition);
    if (allCome) previous_ += way; // and nobody is born along the way
    else for (ParticleEmitter& emitter : emitters_) emitter.effectMoved(way);
}

void ParticleEffect::setDirection(float radians) {
    for (ParticleEmitter& emitter : emitters_) emitter.effectTurned(radians - stand_.direction);
    stand_.direction = radians;
}

void ParticleEffect::setScale(float scale) {
    scale_ = scale;
    stand_.scale = std::abs(scale); // a mirrored node doesn't turn its flames upside down
}

size_t ParticleEffect::living() const {
    size_t count = 0;
    for (const ParticleEmitter& emitter : emitters_) count += emitter.living();
    return count;
}

// room and the result count particles of four vertices: after 10 of them with a stride of 24, the
// next emitter writes from byte 960.
size_t ParticleEffect::write(std::byte* to, size_t stride, size_t room, std::vector<ParticleBatch>& batches) const {
    size_t written = 0;
    for (const ParticleEmitter& emitter : emitters_)
        written += emitter.write(stand_, to + written * 4 * stride, stride, room - written, batches);
    return written;
}

Rect ParticleEffect::box() const {
    ParticleEffect play(recipe_);
    play.looped = false;
    play.stand_ = stand_;
    play.restart();
    constexpr int looks = 100;
    const float step = (recipe_->duration + recipe_->longestLife) / looks;
    // low begins above high, which still tells at the end that nothing was seen.
    Vec2 low(1e9f, 1e9f), high = -low;
    while (play.advance(step))
        for (const ParticleEmitter& emitter : play.emitters_) emitter.growBox(stand_, low, high);
    return low.x <= high.x ? Rect(low, Size(high - low)) : Rect(stand_.position, Size());
}

} // namespace engine
