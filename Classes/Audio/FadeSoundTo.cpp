#include "Classes/Audio/FadeSoundTo.h"

#include "Classes/Audio/IAudioManager.h"

#include <algorithm>
#include <cmath>

engine::RefPtr<FadeSoundTo> FadeSoundTo::create(float duration, int targetVolume, eEasingType easing) {
    auto fade = engine::RefPtr<FadeSoundTo>::adopt(new FadeSoundTo);
    fade->setDuration(duration);
    fade->targetVolume_ = targetVolume;
    fade->easing_ = easing;
    return fade;
}

int FadeSoundTo::calculateNewVolumeOnTick(float remaining, float duration) const {
    float progress = duration > 0 ? std::clamp(1 - remaining / duration, 0.f, 1.f) : 1;
    if (easing_ == EXPONENTIAL) progress = std::exp2(10 * (progress - 1));
    return static_cast<int>(progress * static_cast<float>(targetVolume_ - startVolume_) + static_cast<float>(startVolume_));
}

void FadeSoundTo::onActionStart() { startVolume_ = currentVolume(); }

void FadeSoundTo::onTick(float seconds, float remaining, float duration) { setVolume(calculateNewVolumeOnTick(remaining, duration)); }

int FadeSoundTo::currentVolume() const {
    IAudioManager* const manager = getAudioManager();
    if (!manager) return 0;
    if (isTargetSoundSpecial()) return manager->getSpesSoundVolume(getSpecGroupID(), getSoundID());
    if (isTargetSoundCasual()) return manager->getCasualSoundVolume(getCasualGroupID(), getSoundID());
    if (isTargetSoundMusic()) return manager->getMusicVolume(getMusicChannel());
    if (isTargetSoundAmbient()) return manager->getAmbientVolume();
    return 0;
}

void FadeSoundTo::setVolume(int volume) {
    IAudioManager* const manager = getAudioManager();
    if (!manager) return;
    if (isTargetSoundSpecial()) manager->setSpecSoundVolume(getSpecGroupID(), getSoundID(), volume);
    else if (isTargetSoundCasual()) manager->setCasualSoundVolume(getCasualGroupID(), getSoundID(), volume);
    else if (isTargetSoundMusic()) manager->setMusicVolume(volume, getMusicChannel());
    else if (isTargetSoundAmbient()) manager->setAmbientVolume(volume);
}
