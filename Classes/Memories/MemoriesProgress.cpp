#include "Classes/Memories/MemoriesProgress.h"

#include "Classes/Inventory/InventorySystem.h"
#include "engine/core/Random.h"

int MemoriesProgress::getCurrentLevel() const { return InventorySystem::getInstance().getProgressLevel(); }
int MemoriesProgress::getCurrentXPCount() const { return InventorySystem::getInstance().getProgressExp(); }
int MemoriesProgress::getXPLeftToNextLevel() const { return 0; }
void MemoriesProgress::updateCurrentLevelInfo() {}
void MemoriesProgress::checkLevelUp() {}
void MemoriesProgress::giveRewardsForLevelUp(int, bool) {}
void MemoriesProgress::giveRewardsForLevelUpCheat(int) {}
const sMemoriesLevelInfo* MemoriesProgress::getCurrentLevelInfo() { return nullptr; }

bool MemoriesProgress::rollBonusChance() {
    luckyItemTaken_ = false;
    if (luckyQueue_.empty()) {
        for (int round = 0; round < 10; ++round) luckyQueue_.push_back(round < luck_.roundsInTen);
        std::shuffle(luckyQueue_.begin(), luckyQueue_.end(), engine::randomEngine());
    }
    return luckyQueue_.front();
}

void MemoriesProgress::procLuckyQueue() {
    if (!luckyQueue_.empty()) luckyQueue_.erase(luckyQueue_.begin());
}
