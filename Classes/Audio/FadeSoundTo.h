#pragma once

#include "Classes/Audio/AudioAction.h"

// Leads the volume of its sound, the music or the ambient to another one.
class FadeSoundTo : public AudioAction {
public:
    enum eEasingType { LINEAR = 0, EXPONENTIAL = 1 };

    static engine::RefPtr<FadeSoundTo> create(float duration, int targetVolume, eEasingType easing);
    // "EXPONENTIAL"; anything else is linear.
    static eEasingType easingFromName(const std::string& name) { return name == "EXPONENTIAL" ? EXPONENTIAL : LINEAR; }

    int calculateNewVolumeOnTick(float remaining, float duration) const;

    void onActionStart() override;
    void onTick(float seconds, float remaining, float duration) override;
    void onActionFinish() override { setVolume(targetVolume_); }

private:
    int currentVolume() const;
    void setVolume(int volume);

    int targetVolume_ = 0, startVolume_ = 0;
    eEasingType easing_ = LINEAR;
};
