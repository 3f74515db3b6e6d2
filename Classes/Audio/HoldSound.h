#pragma once

#include "Classes/Audio/AudioAction.h"
#include "Classes/Audio/AudioProvider.h"

// Keeps its sound, or the sound's group, loaded for a while.
class HoldSound : public AudioAction {
public:
    static engine::RefPtr<HoldSound> create(float duration);
    void onActionStart() override;
    void onActionFinish() override;

private:
    HoldSound();

    AudioProvider provider_;
};
