#include "Classes/Audio/MusicTrigger.h"

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Story/StoryLine.h"

MusicTrigger::MusicTrigger(const sMusicTriggerInfo& info) : musicCollageId_(info.musicCollageId) {
    startGoal_.setupCheckedExpression(info.startGoal);
    finishGoal_.setupCheckedExpression(info.finishGoal);
    for (Goal* goal : {&startGoal_, &finishGoal_}) goal->setConditionsChecker(&StoryLine::getInstance());
}

void MusicTrigger::calculateState() {
    state_ = MemoriesManager::getInstance().isCurrentlyInMemories() ? MTS_FINISHED : MTS_NOT_STARTED;
    MusicTrigger::notifyStoryPointReached();
}

void MusicTrigger::notifyStoryPointReached() {
    const auto inMemories = [] { return MemoriesManager::getInstance().isCurrentlyInMemories(); };
    if (isUnstarted() && startGoal_.isReached() && !inMemories()) state_ = MTS_IN_PROGRESS;
    if (isInProgress() && (finishGoal_.isReached() || inMemories())) state_ = MTS_FINISHED;
}
