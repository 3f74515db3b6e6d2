#include "Classes/Hints/InterestPointsManager.h"

#include <algorithm>

InterestPointsManager& InterestPointsManager::getInstance() {
    static InterestPointsManager manager;
    return manager;
}

void InterestPointsManager::loadPointsOfInterestsConfig(const std::string&) {}

void InterestPointsManager::loadMemoriesPointOfInterestsConfig(const std::string&) {}

void InterestPointsManager::parseLocationsLinks(const std::string&) {}

void InterestPointsManager::loadProgress() {}

void InterestPointsManager::resetProgress() {}

bool InterestPointsManager::isPointOfInterestSceneID(const std::string& sceneID) const {
    return std::ranges::find(activePoints_, sceneID, &sInterestPoint::sceneID) != activePoints_.end();
}

bool InterestPointsManager::checkIsHintActive(const std::string&, const std::string&) const { return false; }

void InterestPointsManager::setHintCompleted(const std::string&, const std::string&) {}

void InterestPointsManager::setHintsService(HintsServiceBase*) {}

void InterestPointsManager::restorHintsService() {}

bool InterestPointsManager::generateHint() { return false; }

void InterestPointsManager::interruptHintToPhone() {}

void InterestPointsManager::interruptHintToInvItem(const std::string&) {}

void InterestPointsManager::interruptHintToInventoryPanel() {}
