#pragma once

#include "Classes/Audio/AudioAction.h"

// Plays its sound once the time has passed.
class DelaySound : public AudioAction {
public:
    static engine::RefPtr<DelaySound> create(float delay);
    void onActionFinish() override;
};
