#include "Classes/Achievements/AchievementsManager.h"

AchievementsManager& AchievementsManager::getInstance() {
    static AchievementsManager manager;
    return manager;
}

void AchievementsManager::initWithAchievementsConfig(const std::string&) {}

void AchievementsManager::loadProgress() {}

void AchievementsManager::resetProgress() {}

void AchievementsManager::achieve(const std::string&, int) {}

void AchievementsManager::reset(const std::string&) {}

void AchievementsManager::setRevelationLocked(const std::string&, bool) {}

void AchievementsManager::accureClaimedRewards() {}

AchievementObject* AchievementsManager::getAchievementObject(const std::string&) { return nullptr; }

bool AchievementsManager::areThereFulfilledAchievements() const { return false; }

void AchievementsManager::updateDirtyList() {}
