#pragma once

#include "engine/skeleton/AnimationState.h"
#include "engine/skeleton/SkeletonRenderer.h"

#include <string_view>

// A skeleton that plays its animations and fades from one to the next.
class Puppet : public engine::SkeletonRenderer {
public:
    static engine::RefPtr<Puppet> create(std::string_view name, float scale);

    // Plays an animation over and over, after another one played once if it is given.
    void play(std::string_view looped, std::string_view first = {});
    void update(float seconds) override;

private:
    void initialize() override;
    engine::RefPtr<engine::AnimationState> state_;
};
