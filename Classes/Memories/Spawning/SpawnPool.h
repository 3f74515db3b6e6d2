#pragma once

#include <rapidjson/fwd.h>

#include <string>
#include <vector>

// What is drawn by its weight, grows less likely once it has come up, and recovers in the rounds after.
struct sSpawnWeight {
    int weight = 0, weightDelta = 0, timeToReset = 0;
    int currentWeight = 0, missedSessions = 0;
};

// At its full weight.
void readSpawnWeight(const rapidjson::Value& json, sSpawnWeight& weight);

struct sSpawnPoolItemInfo : sSpawnWeight {
    std::string name, saveId;
    int levelUnlock = 0, weightPlus = 0;
};

// Which items the rounds of the memories may ask for, and how likely each is. A few of each round's come again in the next.
class SpawnPool {
public:
    using Names = std::vector<std::string>;

    void parseConfig(const std::string& path);
    // With those that are unlocked at that level, all at their full weights.
    void fillCurrentSpawnPool(int level);
    const std::vector<sSpawnPoolItemInfo>& getFullSpawnPool() const { return fullSpawnPool_; }
    const std::vector<sSpawnPoolItemInfo>& getCurrentSpawnPool() const { return currentSpawnPool_; }
    // Of the current ones; null for any other.
    const sSpawnPoolItemInfo* find(const std::string& name) const;

    // --- Items that come again, each when so many others have been placed
    const Names& getRepeatingItems() const { return repeatingItems_; }
    bool isItemFromRepeatingPool(const std::string& name) const;
    bool isRepeatingPosition(int position) const;
    void dropNextRepeatingItem() { repeatingItems_.erase(repeatingItems_.begin()); }
    const Names& getSpawnedRepeatingItems() const { return spawnedRepeatingItems_; }

    // --- A spawn. Positions count from 1 here.
    void beginSpawn() { spawnedRepeatingItems_.clear(); }
    void onHOObjectSpawned(const std::string& name, int position);
    void onHOObjectsSpawned(const Names& drawn, int repeatCount);

    // --- Records by which a developer plays a round again. The weights are only ever written.
    static void presaveSpawnPool();
    static void saveCurrentSpawnSeed(const std::string& seed);
    static void saveCurrentWeights();
    static void applyLastSeed();
    void applyLastWeights();

private:
    void chooseAndSaveRepeatingItems(Names names, int count);
    void loadSpawnPoolProgress();
    void saveSpawnPoolProgress() const;

    std::vector<sSpawnPoolItemInfo> fullSpawnPool_, currentSpawnPool_; // by level, then by name
    Names repeatingItems_, spawnedRepeatingItems_;
    std::vector<int> repeatingItemPositions_;
};
