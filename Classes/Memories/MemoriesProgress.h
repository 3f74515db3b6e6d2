#pragma once

#include <vector>

struct sMemoriesLevelInfo;

// The levels of the memories' hidden-object game, and what each gives.
class MemoriesProgress {
public:
    int getCurrentLevel() const;
    int getCurrentXPCount() const;
    int getXPLeftToNextLevel() const;
    int getMaxLevel() const { return maxLevel_; }
    bool isMaxLevel() const { return getCurrentLevel() >= maxLevel_; }
    void updateCurrentLevelInfo();

    // Spends the experience on levels, as far as it goes.
    void checkLevelUp();
    void giveRewardsForLevelUp(int level, bool initial);
    // Of a level that was passed over.
    void giveRewardsForLevelUpCheat(int level);
    // Null where there is no such level.
    const sMemoriesLevelInfo* getCurrentLevelInfo();

    // --- Luck: some rounds in ten have a panel that gives a bonus. Times are in seconds.
    struct Luck {
        int roundsInTen = 0;
        float startDelay = 0, maxSessionDelay = 0, bonusDuration = 0;
    };
    void setLuck(const Luck& luck) { luck_ = luck; }
    float getLuckyStartDelay() const { return luck_.startDelay; }
    float getLuckyMaxSessionDelay() const { return luck_.maxSessionDelay; }
    float getBonusDuration() const { return luck_.bonusDuration; }
    // Whether the round that is next in the queue is lucky; it stays next until the queue moves on.
    bool rollBonusChance();
    void procLuckyQueue();
    void onLuckyItemTaken() { luckyItemTaken_ = true; }
    bool isLuckyItemTaken() const { return luckyItemTaken_; }

private:
    Luck luck_;
    std::vector<bool> luckyQueue_;
    bool luckyItemTaken_ = false;
    int maxLevel_ = 1;
};
