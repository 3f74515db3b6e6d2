#pragma once

#include "Classes/Data/HOMode.h"
#include "Classes/Data/SlotMachineInfo.h"
#include "Classes/Memories/MemoryMap.h"
#include "Classes/Memories/MemoryReward.h"

#include <map>

enum class eMetricType;

struct sMemoryLevelInfo {
    std::map<eMemoryReward, int> levelRewards; // for reaching it
    int level = 0, xpToNextLevel = 0;
    int winXP = 0, loseXP = 0, winShards = 0, loseShards = 0;
    int adRewardWin = 0, adRewardLose = 0; // shards for a video after the round
    int bonusReward = 0;                   // shards for the lucky item
};

enum eHOResult : int { HOR_NONE, HOR_WON, HOR_LOST };

// The levels of the memories' hidden-object game, what each gives, and what the player has played. Level and experience
// themselves are the inventory's.
class MemoriesProgress {
public:
    using Modifiers = std::vector<eHOGameplayModifier>;

    void parseLevelConfig(const std::string& path);
    // Whenever the inventory has been loaded. Unlocks what passed levels have gained since.
    void loadPlayerSave();

    // --- Levels. A record is null where there is no such level.
    int getCurrentLevel() const;
    int getCurrentXPCount() const;
    int getXPLeftToNextLevel();
    int getMaxLevel() const { return maxLevel_; }
    bool isMaxLevel() const { return getCurrentLevel() >= maxLevel_; }
    const sMemoryLevelInfo* getLevelInfo(int level) const;
    // The spawn pool follows the level as soon as this is asked.
    const sMemoryLevelInfo* getCurrentLevelInfo();
    void updateCurrentLevelInfo() { getCurrentLevelInfo(); }
    // Spends the experience on levels, as far as it goes.
    void checkLevelUp();

    // --- Rewards. A level's no longer wait once they are given.
    void giveRewardsForLevelUp(int level, bool initial) { giveRewards(level, initial ? Occasion::Start : Occasion::LevelUp); }
    // Of a level that was passed over.
    void giveRewardsForLevelUpCheat(int level) { giveRewards(level, Occasion::Cheat); }
    void unlockNewRewards(const std::vector<eMemoryReward>& rewards);
    std::vector<eHOMode> getUnlockedModes() const;
    std::vector<Modifiers> getUnlockedModifiers() const;
    std::string getHighestUnlockedDifficultyID() const;

    static std::string getMemoryRewardStringFromType(eMemoryReward reward);
    static eMemoryReward getMemoryRewardFromString(std::string_view name);
    // The bar of the slot machine that it adds to; empty for none.
    static std::string getSlotNameFromMemoryRewardType(eMemoryReward reward);
    static Modifiers getHOModifiersVecFromMemoryReward(eMemoryReward reward);

    // --- Luck: some rounds in ten have a panel that gives a bonus. Times are in seconds.
    struct Luck {
        int roundsInTen = 0;
        float startDelay = 0, maxSessionDelay = 0, bonusDuration = 3;
    };
    void setLuck(const Luck& luck) { luck_ = luck; }
    float getLuckyStartDelay() const { return luck_.startDelay; }
    float getLuckyMaxSessionDelay() const { return luck_.maxSessionDelay; }
    float getBonusDuration() const { return luck_.bonusDuration; }
    // Whether the round that is next in the queue is lucky; it stays next until the queue moves on.
    bool rollBonusChance();
    void procLuckyQueue();
    void onLuckyItemTaken() { setLuckyItemTaken(true); }
    void setLuckyItemTaken(bool taken);
    bool isLuckyItemTaken() const;

    // --- Rounds. A result is pending from the end of its round until it is granted, over a restart too.
    void setPendingHOResult(eHOResult result);
    eHOResult getPendingHOResult() const;
    void onWinMemoriesSession() { grantResult(true); }
    void onLoseMemoriesSession() { grantResult(false); }
    void onPlayTemplate(eHOTemplateID id);
    void onWinTemplate(eHOTemplateID id);
    int getTemplatePlayedTimes(eHOTemplateID id) const;
    // In rounds.
    int getTotalHOPlayTime() const;
    int getRepeatingItemsCount() const { return repeatedItemsCount_; }

private:
    enum class Occasion { Start, LevelUp, Cheat };

    void giveRewards(int level, Occasion occasion);
    void grantResult(bool won);
    void saveBonusQueue() const;
    void saveUnlockedRewards() const;
    void loadPlayedTemplates();
    void savePlayedTemplates() const;

    int maxLevel_ = 1, repeatedItemsCount_ = 0;
    Luck luck_;
    std::vector<sMemoryLevelInfo> levels_;
    const sMemoryLevelInfo* currentLevel_ = nullptr;
    bool isLevellingUp_ = false;

    std::vector<bool> luckyQueue_;
    std::vector<eMemoryReward> unlockedRewards_;
    std::map<eHOTemplateID, int> playedCounts_, winCounts_;
};
