/*
 * Loads a skeleton by name and drives it with an animation state that initialize sets up. play
 * fills track 0 of that state, and each update carries it over to the bones.
 */
#include "app/gallery/Puppet.h"

using namespace engine;

RefPtr<Puppet> Puppet::create(std::string_view name, float scale) {
    auto puppet = make<Puppet>();
    const std::string path = "skeletons/" + std::string(name);
    puppet->loadBinary(path + ".skel", path + ".atlas", scale);
    return puppet;
}

void Puppet::initialize() {
    SkeletonRenderer::initialize();
    auto times = MixTimes::create();
    times->setDefault(0.3f);
    state_ = RefPtr<AnimationState>::adopt(new AnimationState(RefPtr<const SkeletonData>(&getSkeleton()->getData()), times));
}

void Puppet::play(std::string_view looped, std::string_view first) {
    // Without a state there is nothing to play on, and the call is dropped.
    if (!state_) return;
    const SkeletonData& data = state_->getData();
    if (first.empty()) {
        state_->set(0, data.findAnimation(looped), true);
        return;
    }
    state_->set(0, data.findAnimation(first), false);
    state_->add(0, data.findAnimation(looped), true);
}

void Puppet::update(float seconds) {
    SkeletonRenderer::update(seconds);
    if (!state_) return;
    // The order matters: time moves on, the pose goes to the bones, and only then can their world
    // transforms follow from it.
    state_->advance(seconds * getTimeScale());
    state_->apply(*getSkeleton());
    getSkeleton()->updateWorldTransform();
}
