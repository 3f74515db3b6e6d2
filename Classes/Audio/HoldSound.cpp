#include "Classes/Audio/HoldSound.h"

#include "Classes/Audio/AudioManager.h"

HoldSound::HoldSound() : provider_(AudioManager::getInstance()) {}

engine::RefPtr<HoldSound> HoldSound::create(float duration) {
    auto action = engine::RefPtr<HoldSound>::adopt(new HoldSound);
    action->setDuration(duration);
    return action;
}

void HoldSound::onActionStart() {
    if (isTargetSoundSpecial()) provider_.cacheSpecSound(getSpecGroupID(), getSoundID());
    else if (isTargetSoundCasual()) provider_.cacheCasualSoundGroup(getCasualGroupID());
}

void HoldSound::onActionFinish() {
    if (isTargetSoundSpecial()) provider_.freeSpecSound(getSpecGroupID(), getSoundID());
    else if (isTargetSoundCasual()) provider_.freeCasualSoundGroup(getCasualGroupID());
}
