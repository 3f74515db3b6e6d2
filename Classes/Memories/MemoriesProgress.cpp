#include "Classes/Memories/MemoriesProgress.h"

#include "Classes/Inventory/InventorySystem.h"

int MemoriesProgress::getCurrentLevel() const { return InventorySystem::getInstance().getProgressLevel(); }
int MemoriesProgress::getCurrentXPCount() const { return InventorySystem::getInstance().getProgressExp(); }
int MemoriesProgress::getXPLeftToNextLevel() const { return 0; }
void MemoriesProgress::updateCurrentLevelInfo() {}
void MemoriesProgress::checkLevelUp() {}
void MemoriesProgress::giveRewardsForLevelUp(int, bool) {}
void MemoriesProgress::giveRewardsForLevelUpCheat(int) {}
