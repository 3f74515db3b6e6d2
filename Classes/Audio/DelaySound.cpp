#include "Classes/Audio/DelaySound.h"

#include "Classes/Audio/IAudioManager.h"

engine::RefPtr<DelaySound> DelaySound::create(float delay) {
    auto action = engine::RefPtr<DelaySound>::adopt(new DelaySound);
    action->setDuration(delay);
    return action;
}

void DelaySound::onActionFinish() {
    IAudioManager* const manager = getAudioManager();
    if (!manager) return;
    if (isTargetSoundSpecial()) manager->playSpecSoundWithoutDelay(getSpecGroupID(), getSoundID());
    else if (isTargetSoundCasual()) manager->playCasualSoundWithoutDelay(getCasualGroupID(), getSoundID());
}
