#include "Classes/Audio/AudioAction.h"

#include "Classes/Audio/IAudioManager.h"

#include <cmath>
#include <limits>

namespace {

constexpr float moment = std::numeric_limits<float>::epsilon();

} // namespace

eSoundManagerMusicChannel AudioAction::getMusicChannel() const {
    return hasFixedChannel_ || !audioManager_ ? musicChannel_ : audioManager_->getCurrentMusicChannel();
}

void AudioAction::run() {
    remaining_ = duration_;
    onActionStart();
}

void AudioAction::runWithSound(eSpecSoundsGroup group, const std::string& id) {
    specGroup_ = group;
    sound_ = id;
    run();
}

void AudioAction::runWithSound(const std::string& group, const std::string& id) {
    casualGroup_ = group;
    sound_ = id;
    run();
}

void AudioAction::runWithMusic(const std::string& id) {
    music_ = id;
    hasFixedChannel_ = false;
    run();
}

void AudioAction::runWithMusic(const std::string& id, eSoundManagerMusicChannel channel) {
    music_ = id;
    musicChannel_ = channel;
    hasFixedChannel_ = true;
    run();
}

void AudioAction::runWithAmbient(const std::string& id) {
    ambient_ = id;
    run();
}

void AudioAction::update(float seconds) {
    if (std::abs(remaining_) > moment) remaining_ -= seconds;
    onTick(seconds, remaining_, duration_);
    if (remaining_ > moment) return;
    remaining_ = 0;
    if (isFinish()) onActionFinish();
}

bool AudioAction::isFinish() const { return std::abs(remaining_) <= moment; }
