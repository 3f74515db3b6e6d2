#pragma once

#include "engine/particles/ParticleEmitter.h"

namespace engine {

// An effect at play: its emitters, and where in its time and on the screen it is.
class ParticleEffect {
public:
    explicit ParticleEffect(std::shared_ptr<const ParticleRecipe> recipe);

    // With the same settings, stopped, and with other dice.
    ParticleEffect duplicate() const;

    const ParticleRecipe& recipe() const { return *recipe_; }
    std::vector<ParticleEmitter>& emitters() { return emitters_; }

    // False once it is over: nobody is born any more and the last particle is gone. The next call begins anew.
    bool advance(float seconds);
    void restart();
    void stop();
    bool playing() const { return playing_; }

    // Begins where the effect comes to sight: some way into its time.
    void restartAtStart(float speed);
    std::string state() const;
    // Back to a state of the same effect; where it is none, the effect is left stopped.
    bool restore(std::string_view state);

    Vec2 position() const { return stand_.position; }
    void setPosition(Vec2 position);
    float direction() const { return stand_.direction; }
    void setDirection(float radians);
    float scale() const { return scale_; }
    void setScale(float scale);

    bool looped = false;
    bool interrupted = false; // nobody is born meanwhile; outlasts a restart, not a stop
    bool smooth = true;       // births are spread along the way since the last update

    size_t living() const;
    size_t write(std::byte* to, size_t stride, size_t room, std::vector<ParticleBatch>& batches) const;
    // Around everything that one whole play shows, if the effect stays where it is.
    Rect box() const;

private:
    void emit(double seconds);

    std::shared_ptr<const ParticleRecipe> recipe_;
    std::vector<ParticleEmitter> emitters_;
    ParticleEmitter::Stand stand_;
    Vec2 previous_; // position at the last update
    float scale_ = 1;
    double time_ = 0; // in the current round
    bool playing_ = false;
    bool placed_ = false; // since it began
};

} // namespace engine
