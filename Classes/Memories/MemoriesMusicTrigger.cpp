#include "Classes/Memories/MemoriesMusicTrigger.h"

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Profile/PlayerProfile.h"

bool MemoriesMusicTrigger::isInCorrectLocation() const { return location_.empty() || location_ == PlayerProfile::getInstance().getCurrentLocationID(); }

void MemoriesMusicTrigger::calculateState() {
    setMusicTriggerState(MemoriesManager::getInstance().isCurrentlyInMemories() ? MTS_NOT_STARTED : MTS_FINISHED);
    notifyStoryPointReached();
}

void MemoriesMusicTrigger::notifyStoryPointReached() {
    const bool inMemories = MemoriesManager::getInstance().isCurrentlyInMemories();
    if (isUnstarted() && inMemories && isInCorrectLocation() && getStartGoal().isReached()) setMusicTriggerState(MTS_IN_PROGRESS);
    if (!isInProgress()) return;
    if (!inMemories || getFinishGoal().isReached()) setMusicTriggerState(MTS_FINISHED);
    else if (!isInCorrectLocation()) setMusicTriggerState(MTS_NOT_STARTED);
}
