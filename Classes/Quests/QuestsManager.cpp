#include "Classes/Quests/QuestsManager.h"

QuestsManager& QuestsManager::getInstance() {
    static QuestsManager manager;
    return manager;
}

void QuestsManager::loadQuestsConfig(const std::string&) {}

void QuestsManager::loadProgress() {}

void QuestsManager::reset() {}

std::string QuestsManager::getActiveQuestID() const { return {}; }

bool QuestsManager::isActiveQuestObjectiveInProgress(const std::string&) const { return false; }

bool QuestsManager::isActiveQuestObjectiveFinish(const std::string&) const { return false; }

bool QuestsManager::isStoryPointDelayed(const std::string&) { return false; }
