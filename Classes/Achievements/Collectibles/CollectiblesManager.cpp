#include "Classes/Achievements/Collectibles/CollectiblesManager.h"

#include "Classes/Profile/PlayerProfile.h"

CollectiblesManager& CollectiblesManager::getInstance() {
    static CollectiblesManager manager;
    return manager;
}

void CollectiblesManager::initWithCollectiblesConfig(const std::string&) {}

void CollectiblesManager::parseLocationsLinks(const std::string&) {}

void CollectiblesManager::loadProgress() {}

void CollectiblesManager::resetProgress() {}

sCollectionInfo* CollectiblesManager::getCollectionInfo(const std::string&) { return nullptr; }

sCollectibleInfo* CollectiblesManager::getCollectibleInfo(const std::string&, const std::string&) { return nullptr; }

bool CollectiblesManager::isCollectibleCanBeTaken(const std::string&, const std::string&) { return false; }

bool CollectiblesManager::isThereAnyCollectionsReadyForClaim() const { return false; }

std::vector<std::string> CollectiblesManager::getAllCUInLoc(const std::string&, bool) { return {}; }

std::string CollectiblesManager::getCollectionLocByCUID(const std::string&) const { return {}; }

sCollectionsPackInfo* CollectiblesManager::getNotFinalizedCollectedPack() { return nullptr; }

void CollectiblesManager::finalizeCurrentCollectedPack() {}

bool CollectiblesManager::isExplorationModeOn() const {
    return PlayerProfile::getInstance().getCurrentWorldState().find("EXPLORATION") != std::string::npos;
}

void CollectiblesManager::generateHint() {}

void CollectiblesManager::executeSceneEnteringLogic() {}

void CollectiblesManager::onReinitingCollectiblesStart() {}

void CollectiblesManager::onReinitingCollectiblesFinish() {}
