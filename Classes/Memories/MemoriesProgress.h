#pragma once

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

private:
    int maxLevel_ = 1;
};
