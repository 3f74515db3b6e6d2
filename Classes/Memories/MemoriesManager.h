#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Memories/MemoriesDifficultyModifier.h"
#include "Classes/Memories/MemoriesInfo.h"
#include "Classes/Memories/MemoriesProgress.h"
#include "Classes/Resources/Packs/DlcGroupsManagerListener.h"
#include "Classes/Story/StoryLineListener.h"

#include <memory>

class MemoriesSpawner;

// The characters' memories, played as acts beside the story, and the timed hidden-object game that pays for them.
// A memory's id is "MEM_" and its character, an act's "ACT_" and its number. Main thread only, but for reading the configuration.
class MemoriesManager : public StoryLineListener, public MainSessionGuiListener, public DlcGroupsManagerListener {
public:
    using ID = const std::string&;

    // To be made on the main thread.
    static MemoriesManager& getInstance();

    MemoriesProgress& getMemoriesProgress() { return progress_; }
    MemoriesSpawner& getSpawner() { return *spawner_; }

    // ===== MemoriesManager.Config.cpp. Each adds to what was read before.
    void parseMemoriesConfig(const std::string& path);
    void parseSpawnPoolConfig(const std::string& path);
    void parseMemoriesPresetsConfig(const std::string& path);
    const std::vector<sMemoriesActsProgressionCheatInfo>& getActProgressionCheatsList() const { return actsProgressionCheats_; }

    // ===== MemoriesManager.cpp: questions. What isn't configured is neither active, bought nor completed.
    const std::map<std::string, sMemoriesInfo>& getMemoriesInfoMap() const { return memoriesInfo_; }
    // By its place in the menu, from 0.
    std::pair<std::string, sMemoriesInfo> getMemoryInfoByPriority(int priority) const;
    int getMemoryPriority(ID memory) const { return find(memory) ? find(memory)->priority : -1; }
    std::vector<sMemoriesActInfo> getMemoryActs(ID memory) const { return find(memory) ? find(memory)->acts : std::vector<sMemoriesActInfo>(); }
    // Unlocked by the story.
    bool isMemoryActive(ID memory) const { return find(memory) && find(memory)->trigger.isReached(); }
    bool isAnyMemoryActive() const;
    bool isSceneModeFromMemories(ID mode) const;
    // In shards; -1 where there is no such act.
    int getMemActCost(ID memory, ID act) const { return find(memory, act) ? find(memory, act)->cost : -1; }
    // What one video gives.
    int getShardAdCount() const { return 1; }

    static std::vector<std::string> getPurchasedActs(ID memory);
    static bool isMemActPurchased(ID memory, ID act);
    bool isAllMemoryActsPurchased(ID memory) const;
    // Ever. The states, in contrast, are those of the memory's latest playing.
    static bool checkIsActCompleted(ID memory, ID act);
    bool checkIsMemoryCompleted(ID memory) const;
    // "START", "END" or "AVAILABLE".
    bool isMemActStateReached(ID memory, ID act, ID state) const;
    eMemActState getPurchasedMemActState(ID memory, ID act) const;
    eMemActState getMemActState(ID memory, ID act) const;
    bool isMemoryCompleted(ID memory) const;
    bool isMemoryWasCompleted(ID actEndPoint) const;
    // Empty before the first and after the last.
    std::string getPreviousActName(ID memory, ID act) const;
    std::string getNextActName(ID memory, ID act) const;

    // --- Of the memory that is the current chapter
    std::string getCurrentMemorieName() const;
    int getCurrentMemorieActNumber() const;
    sMemoriesActInfo getCurrentMemorieActInfo() const;

    // --- Names
    // "Q" for "MEM_Q", and "Q_ACT_1_END".
    static std::string shortName(ID memory) { return memory.substr(memory.find('_') + 1); }
    static std::string actStateKey(ID memory, ID act, ID state) { return actTag(memory, act) + "_" + state; }
    // "Q", and "Q-1".
    static std::string getPurchaseMemoryStrForMetric(ID memory);
    static std::string getPurchaseActStrForMetric(ID memory, ID act);
    // The key itself where it has no text.
    static std::string getString(ID key);
    static std::string getStringFromScrollToElement(eScrollToElement element);

    // ===== MemoriesManager.Saves.cpp: what each act keeps
    // Once, until the progress is declared not loaded.
    void loadProgress();
    void setProgressLoaded(bool loaded);
    void saveProgress() const;

    // Of the current act; what that lacks is looked for in the earlier ones, but for texts and payments.
    void setMemSaveValue(ID key, const BValue& value);
    BValue getMemSaveValue(ID key, bool currentActOnly) const;
    BValue getMemSaveBValue(ID key, const BValue& otherwise) const;
    bool getMemSaveBool(ID key, bool otherwise) const;
    int getMemSaveInt(ID key, int otherwise) const;
    std::string getMemSaveString(ID key, const std::string& otherwise) const;
    void setMemPayedSave(ID key, const BValue& value);
    bool getMemPayedSave(ID key, bool otherwise) const;
    void setMemDialogHistory(ID key, const BValue& value);
    BValue getMemDialogHistory(ID key, const BValue& otherwise) const;

    // The act stays available.
    void clearSaveForAct(ID memory, ID act, bool keepCompletion);
    // The memory's own scenes, characters and teleports.
    static void clearGlobalValue(ID memory);
    // For the slot machine to show off: a "ZONE", a "MODE" or a "MODIFIER".
    static void saveNewUnlockedContent(ID kind, ID name);

    // ===== MemoriesManager.Acts.cpp: entering and leaving
    bool isCurrentlyInMemories() const;
    bool isCurrentlyInMemoriesHO() const;
    // Rooms hold their story back meanwhile.
    bool isMemTransitionRunning() const { return transitionRunning_ || waitingForContentPack_; }
    bool isTransitionBetweenMemories() const { return transitionBetweenMemories_; }
    bool isMemOpenedInCurrentGameSession() const { return memOpenedInGameSession_; }
    // Back in the story, those that were played last.
    const std::string& getCurrentMemID() const { return currentMemId_; }
    const std::string& getCurrentActID() const { return currentActId_; }

    // Goes on with a started act, and else plays it from its beginning; without force only one that is unlocked and bought.
    void playMemoryAct(ID memory, ID act, bool force);
    void startMemoriesAct(ID memory, ID act, bool alreadyStarted, bool restart, bool showTitleCard);
    void debugMemoriesAct(ID memory, ID act) { startMemoriesAct(memory, act, false, true, true); }
    // Once its end point is reached: on to the next act if that is bought, and else back to the story.
    void finishMemoriesAct();
    void returnToStory(bool silent);
    // What a memory has changed of it.
    static void returnHudToStory();

    std::string getStartSceneID(ID memory, ID act) const { return find(memory, act) ? find(memory, act)->startSceneId : ""; }
    std::string getStartSceneMode(ID memory, ID act) const;
    std::string getActLocation() const { return getMemSaveString("LOC_ID", ""); }
    void setActLocation(ID scene) { setMemSaveValue("LOC_ID", scene); }
    // These two are kept only with the next saving.
    void reachMemActState(ID memory, ID act, ID state);
    void unreachMemActState(ID memory, ID act, ID state);
    void saveCompletedMemoryAct(ID memory, ID act);
    static void saveDecompleteMemoryAct(ID memory, ID act);

    void onStoryPointReached(const std::string& point) override;
    void onTransitionEffectFinish(const std::string& effectID) override;
    void onGuiBeforeRelease() override { transitionRunning_ = false; } // the title card goes with the HUD
    void onDlcGroupsManagerAllNeededGroupsLoadedAndProcessed() override;

    // ===== MemoriesManager.Popups.cpp. A memory's popup goes by the memory's id; empty where none is due.
    std::string getAvailableMemoryPopupIdToShow() const;
    std::string getMemoryPopupIdToShow(ID storyPoint) const;
    // All other unlocked memories count as shown with it.
    void addShownMemoryPopupID(ID popup);
    bool isMemoryStoryPopupShown(ID popup) const;
    bool isMemoryStoryPopupShown(eMemPopupType type) const { return isMemoryStoryPopupShown(getPopupNameFromType(type)); }
    bool isFirstMemoryUnlocked() const;
    static std::string getPopupNameFromType(eMemPopupType type);
    static eMemPopupType getPopupTypeFromName(ID name);
    static bool isMemoryStoryPopupName(ID window);
    static bool isMemoryStoryPopupObjectiveChanged(ID objective);

    // --- The lowest level whose rewards wait, as do those of all above it; 0 for none
    static int getNotReceivedLevel();
    // Passed over while a lower one waits.
    static void setNotReceivedLevel(int level);
    bool isLevelRewardWaiting(int level) const;
    void onLevelRewardReceived(int level) const;
    static void checkNotReceivedPopups();

    // ===== MemoriesManager.Rounds.cpp: the map, and what the next round will be
    bool isTemplatePurchased(eHOTemplateID id) const;
    // Exact: and no others.
    bool areTemplatesPurchased(HOTemplates templates, bool exact) const;
    void addPurchasedTemplates(const HOTemplates& templates);
    // In keys; -1 where it has none.
    int getHOZonePrice(ID zone) const { return zonePrices_.contains(zone) ? zonePrices_.at(zone) : -1; }
    static HOTemplates parseZoneTemplate(ID zone);
    // The first bought zone that holds them all, as "zone_6_7_10_11"; else "zone".
    std::string getZoneNodeNameFromPurchasedTemplates(const HOTemplates& templates) const;
    sMemoriesHOTemplateInfo getMemoriesHOTemplate(ID name) const;
    static std::string getSkinIdFromTemplateType(eHOTemplateID id) { return id == 4 ? "1_4" : id == 7 ? "1_7" : "DEFAULT"; }

    // Else the slot machine's draw is still to be played.
    static bool isLastMemoriesHOSessionCompleted();
    void setCurrentZoneTemplate(HOTemplates templates);
    const HOTemplates& getCurrentZoneTemplate() const { return currentZoneTemplate_; }
    // The names of the current zone's; without one, of any that is bought.
    std::vector<std::string> getHOTemplatesToUse();
    void setUseDebugHOtemplates(bool use) { useDebugHoTemplates_ = use; }
    const std::vector<eHOGameplayModifier>& getCurrentHoModifiers() const { return currentHoModifiers_; }
    void setCurrentHoModifiers(std::vector<eHOGameplayModifier> modifiers) { currentHoModifiers_ = std::move(modifiers); }
    // 1 where the round is mirrored from left to right, else 0.
    int getCurrentSceneOrientation() const;

    const std::string& getCurrentDifficulty() const { return currentDifficulty_; }
    void setDifficult(ID difficulty) { currentDifficulty_ = difficulty; }
    // Always the highest that is unlocked.
    void rollDifficulty() { setDifficult(progress_.getHighestUnlockedDifficultyID()); }
    const MemoriesDifficultyModifier* getDifficultyModifierForDifficulty(ID difficulty) const;
    // How a round is stocked and how long it lasts; empty for a mode that has no such settings.
    BValue::Map getItemSpawnerInfo(eHOMode mode, ID difficulty) const;
    BValue::Map getCurrentItemSpawnerInfo() const;
    void setItemSpawnerInfo(eHOMode mode, BValue::Map info);

    static std::string getTemplateStringForMetric(eHOTemplateID id);
    BValue::Map getDefaultMetricParams() const;
    // "search", "trash" or "patch".
    bool needShowDebugRects(ID kind) const { return debugShowFlags_.contains(kind) && debugShowFlags_.at(kind); }
    // The figures of the last spawn, and the window that shows them.
    const BValue::Map& getMemoriesDebugInfo() const;
    void tryOpenMemoriesDebugInfo() const;

private:
    MemoriesManager();
    ~MemoriesManager() override;

    const sMemoriesInfo* find(ID memory) const;
    const sMemoriesActInfo* find(ID memory, ID act) const;
    static std::string actTag(ID memory, ID act) { return shortName(memory) + "_" + act; }
    // A value of all memories together.
    static BValue loadShared(ID key);
    static void saveShared(ID key, const BValue& value);

    const BValue* findSaved(ID key, bool currentActOnly) const;
    void setCompletedMemoryActPoint(ID point, bool remove);
    void clearCompletedHintsForAct(ID memory, ID act) const;

    void applyDefaultInventoryItems(const sMemoriesActInfo& act);
    void applyDefaultStoryPoints(const sMemoriesActInfo& act);
    void applyDefaultMemoriesValues(const sMemoriesActInfo& act);
    void loadSavedStoryPoints();
    void openStartScene(bool closeAnimated);
    void runActStartTransitionEffect();
    void runTitleCard(ID transition);
    void achiveCompletedMemory(ID memory);

    bool isPopupDue(ID memory) const { return isMemoryActive(memory) && !isMemoryStoryPopupShown(memory); }
    void updateAchievementRevelationLocks() const;

    MemoriesProgress progress_;
    std::unique_ptr<MemoriesSpawner> spawner_;

    // --- The configuration
    std::map<std::string, sMemoriesInfo> memoriesInfo_;
    std::vector<std::string> memoryIds_; // in the order of the menu
    std::vector<sMemoriesActsProgressionCheatInfo> actsProgressionCheats_;
    std::vector<sMemoriesHOTemplateInfo> hoTemplatesInfo_;
    HOTemplates defaultTemplates_;
    std::map<std::string, int> zonePrices_;
    BValue::Map itemGeneratorInfo_; // by mode
    std::vector<MemoriesDifficultyModifier> difficultyModifiers_;
    std::vector<std::string> debugTemplates_;
    std::map<std::string, bool> debugShowFlags_;

    // --- The player's progress
    bool progressLoaded_ = false;
    std::map<std::string, std::map<std::string, BValue::Map>> memSaves_; // by memory, then by act
    std::string currentMemId_, currentActId_;
    std::vector<std::string> shownPopupIds_, completedActPoints_;
    HOTemplates purchasedTemplates_;

    // --- What is going on
    bool transitionRunning_ = false, waitingForContentPack_ = false, transitionBetweenMemories_ = false, memOpenedInGameSession_ = false;
    HOTemplates currentZoneTemplate_;
    std::vector<eHOGameplayModifier> currentHoModifiers_;
    std::string currentDifficulty_;
    bool useDebugHoTemplates_ = false;
};
