#pragma once

#include "Classes/Data/SlotMachineInfo.h"
#include "Classes/Director/HOMode.h"
#include "Classes/Memories/MemoriesInfo.h"
#include "Classes/Memories/MemoriesProgress.h"
#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

// The characters' memories, played as acts beside the story, and the timed hidden-object game that pays for them.
class MemoriesManager {
public:
    static MemoriesManager& getInstance();

    void parseMemoriesConfig(const std::string& path);
    void parseSpawnPoolConfig(const std::string& path);
    void parseMemoriesPresetsConfig(const std::string& path);
    void loadProgress();
    void setProgressLoaded(bool loaded) { progressLoaded_ = loaded; }
    MemoriesProgress& getMemoriesProgress() { return progress_; }

    // --- Where the player is
    bool isCurrentlyInMemories() const;
    bool isCurrentlyInMemoriesHO() const;
    bool isMemTransitionRunning() const;
    bool isTransitionBetweenMemories() const;
    bool isMemOpenedInCurrentGameSession() const;
    // Empty outside the memories.
    const std::string& getCurrentMemID() const { return currentMemId_; }
    const std::string& getCurrentActID() const { return currentActId_; }
    sMemoriesActInfo getCurrentMemorieActInfo() const;
    void debugMemoriesAct(const std::string& memoryID, const std::string& actID);
    void returnToStory(bool silent);
    void setActLocation(const std::string& sceneID);
    void saveCompletedMemoryAct(const std::string& memoryID, const std::string& actID);

    // --- Memories and their acts
    const std::map<std::string, sMemoriesInfo>& getMemoriesInfoMap() const { return memoriesInfo_; }
    bool isMemoryActive(const std::string& memoryID) const;
    bool isAnyMemoryActive() const;
    int getMemoryPriority(const std::string& memoryID) const { return memoriesInfo_.contains(memoryID) ? memoriesInfo_.at(memoryID).priority : -1; }
    // What one video gives.
    int getShardAdCount() const { return 1; }
    bool isFirstMemoryUnlocked() const;
    bool isSceneModeFromMemories(const std::string& modeID) const;
    // In shards; -1 where there is no such act.
    int getMemActCost(const std::string& memoryID, const std::string& actID) const;

    // --- What the current act keeps
    void setMemSaveValue(const std::string& key, const BValue& value);
    BValue getMemSaveBValue(const std::string& key, const BValue& otherwise) const;
    bool getMemSaveBool(const std::string& key, bool otherwise) const;
    int getMemSaveInt(const std::string& key, int otherwise) const;
    std::string getMemSaveString(const std::string& key, const std::string& otherwise) const;
    void setMemPayedSave(const std::string& key, const BValue& value);
    bool getMemPayedSave(const std::string& key, bool otherwise) const;
    void setMemDialogHistory(const std::string& key, const BValue& value);
    BValue getMemDialogHistory(const std::string& key, const BValue& otherwise) const;

    // --- Popups
    // Empty where none is due.
    std::string getAvailableMemoryPopupIdToShow() const;
    static bool isMemoryStoryPopupName(const std::string& windowID);
    static bool isMemoryStoryPopupObjectiveChanged(const std::string& objectiveID);
    static std::string getStringFromScrollToElement(eScrollToElement element);
    void setNotReceivedLevel(int level);
    void checkNotReceivedPopups();

    // --- The hidden-object game
    std::vector<eHOGameplayModifier> getCurrentHoModifiers() const { return currentHoModifiers_; }
    void setCurrentHoModifiers(std::vector<eHOGameplayModifier> modifiers) { currentHoModifiers_ = std::move(modifiers); }
    const std::string& getCurrentDifficulty() const { return currentDifficulty_; }
    // How a round is stocked and how long it lasts; empty for a mode that has no such settings.
    BValue::Map getItemSpawnerInfo(eHOMode mode, const std::string& difficulty) const;
    void setItemSpawnerInfo(eHOMode mode, BValue::Map info) { itemSpawnerInfos_[mode] = std::move(info); }
    void setUseDebugHOtemplates(bool use) { useDebugHoTemplates_ = use; }

    // --- For reports
    BValue::Map getDefaultMetricParams() const;
    std::string getPurchaseMemoryStrForMetric(const std::string& memoryID) const;
    std::string getPurchaseActStrForMetric(const std::string& memoryID, const std::string& actID) const;

private:
    MemoriesProgress progress_;
    std::map<std::string, sMemoriesInfo> memoriesInfo_;
    std::string currentMemId_, currentActId_, currentDifficulty_;
    std::map<eHOMode, BValue::Map> itemSpawnerInfos_;
    std::vector<eHOGameplayModifier> currentHoModifiers_;
    bool progressLoaded_ = false, useDebugHoTemplates_ = false;
};
