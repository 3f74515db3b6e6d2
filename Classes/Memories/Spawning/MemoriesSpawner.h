#pragma once

#include "Classes/Data/HOMode.h"
#include "Classes/Data/SlotMachineInfo.h"
#include "Classes/Memories/Spawning/SeedRandomHelper.h"
#include "Classes/Memories/Spawning/SpawnPool.h"
#include "Classes/Memories/Spawning/ZoneLayout.h"

class MemoriesManager;

// The items of an early round, chosen by hand.
struct sMemoriesPreset : sSpawnWeight {
    std::string name;
    eHOTemplateID templateId = 0;
    eHOMode gameMode = HOM_MEM_WORDS;
    eHOGameplayModifier modifier = HOGM_NONE;
    std::vector<std::string> itemList; // places
};

// Stocks a round of the memories: chooses among all places of its zone those of the items to find, and those of the decoys.
// From the same pool, the same seed gives the same round.
class MemoriesSpawner {
public:
    struct Round {
        SpawnPlaces items; // in the pairs mode each is followed by its twin
        SpawnPlaces decoys;
    };

    explicit MemoriesSpawner(MemoriesManager& memories) : memories_(memories) {}

    void parsePresets(const std::string& path);
    // How many decoys there are, by ranges of the level and of how often the zone was played.
    void setTrashTable(BValue table) { trashTable_ = std::move(table); }

    SpawnPool& getPool() { return pool_; }
    SeedRandomHelper& getRandom() { return random_; }
    void resetRandomizer(const std::string& seed) { random_.createMainSeed(seed); }
    const std::string& getRandomizedSeed() const { return random_.getMainSeed(); }

    // In the current mode, difficulty and modifiers. Where places run out, there are fewer items.
    Round spawnRound(const ZoneLayout& zone);
    int countTrashItemsQuantity(eHOTemplateID id) const;
    // Of the last round.
    const BValue::Map& getStatistics() const { return statistics_; }

private:
    using Candidates = std::vector<const sHOSpawnInfo*>;
    struct Tally {
        int rejected = 0, byTemplate = 0, bySize = 0, byCollision = 0, wornOut = 0, cycles = 0;
    };

    SpawnPlaces removeDeadZoneObjects(SpawnPlaces places, const ZoneLayout& zone);
    SpawnPlaces runItemSpawningPresetted(const SpawnPlaces& places, eHOTemplateID id);
    SpawnPlaces runItemSpawning(const SpawnPlaces& places, int count, bool trash, const SpawnPlaces& alreadyPlaced);
    SpawnPlaces runItemSpawningPairs(const SpawnPlaces& places, int count);
    // Null where there is nothing to draw.
    const sHOSpawnInfo* getHOItemFromSpawnPool(const Candidates& candidates, bool trash, int position);
    std::string drawName(const Candidates& candidates, int position);
    bool collide(const sHOSpawnInfo& one, const sHOSpawnInfo& other) const { return ZoneLayout::checkItemsCollision(one, other, boxFactor_); }
    bool isWornOut(const std::string& name) const;
    void finishSpawn(const SpawnPool::Names& drawn, size_t placed, const Tally& tally);

    MemoriesManager& memories_;
    SeedRandomHelper random_;
    SpawnPool pool_;
    std::map<int, std::vector<sMemoriesPreset>> presets_; // by the number of the round
    int presetsDisableLevel_ = 0;                         // from there on, items repeat instead
    BValue trashTable_;

    BValue settings_; // of the round
    float boxFactor_ = 0;
    int repeatCount_ = 300;
    BValue::Map statistics_;
};
