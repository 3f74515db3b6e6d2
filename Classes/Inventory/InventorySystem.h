#pragma once

#include "Classes/Inventory/EnergySystemInfo.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PaymentSystem.h"
#include "Classes/Inventory/ResourceOperationTypes.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/social/BGameService.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"
#include "engine/scene/Postbox.h"

#include <nlohmann/json_fwd.hpp>
#include <rapidjson/fwd.h>

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

class Goal;
struct sInvItemAdditionalAction;

// Everything the player owns: items, energy, hints, and what the memories are played with.
// Every change of an amount is reported to the server with its reason and the caller's details. Changes made before
// the progress is loaded wait, and are made afterwards in their order.
// Times are seconds on the server's clock, which stands at 0 until there is a session. Main thread only.
class InventorySystem : public PaymentSystem, public BGameService::BGameServiceListener {
public:
    using Items = std::vector<std::pair<std::string, int>>; // id and count, in the order of their first arrival
    using EnergyCosts = std::vector<std::pair<std::string, int>>;

    InventorySystem();
    ~InventorySystem() override;
    static InventorySystem& getInstance();

    void addInventorySystemListener(InventorySystemListener* listener) { listeners_.add(listener); }
    void delInventorySystemListener(InventorySystemListener* listener) { listeners_.remove(listener); }

    // --- Items. A start point is where the item was taken, in the world.
    // False where the energy isn't enough.
    bool addItem(const std::string& itemID, const engine::Vec2& startPoint, bool notify = true);
    // Free, and without "@TAKEN".
    void addItemForStoryJump(const std::string& itemID, const engine::Vec2& startPoint, bool notify);
    // One of each; free, and without story points.
    void addSeveralItems(const std::map<std::string, engine::Vec2>& items);
    void removeItem(const std::string& itemID);
    // Tells no listener. False where the item isn't held.
    bool removeItemInternal(const std::string& itemID);
    int getItemCount(const std::string& itemID) const;
    // Neither saves nor tells anybody.
    void setItemCount(const std::string& itemID, int count);
    const Items& getItemsVec() const { return items_; }
    void onUseItemNotPaid(const std::string& itemID);
    void forceClearInventoryPanel();

    // --- Rewards: an item waits until the player takes it, and counts as unhandled until it has landed in the bar.
    void addReceivedItemID(const std::string& itemID);
    std::string getLastReceivedItemID() const { return receivedItems_.empty() ? std::string() : receivedItems_.back(); }
    bool takeItemFromReceivedItems(const std::string& itemID, const engine::Vec2& startPoint);
    const std::string& getLastTakenReceivedItemID() const { return lastTakenReceivedItemID_; }
    void resetLastTakenReceivedItemID();
    void restoreUnhandledItemCallbacks();

    // --- Progress
    void saveInventoryToProfile();
    void loadFromProfile(bool reserved, bool keepEnergy);
    void onAfterLoad(bool forceSync);
    void resetInventoryData();
    // What was given to a player whose progress was never loaded.
    void dropPendingOperations();
    bool isInventoryDataLoaded() const { return inventoryDataLoaded_; }
    void sendPendingOperations();
    void sendPendingHintsOperations();

    // --- The energy's tuning
    // From any thread; takes effect on the main one.
    void parseEnergyConfig(const std::string& path);
    // The server's sections "ei", its "energy_consumption", and "ea".
    void updateEnergyInfo(const nlohmann::json& info);
    void parseEnergyConsumptionInfo(const nlohmann::json& costs);
    void parseEnergyAbsenceReward(const nlohmann::json& rewards);
    void parseTempoParams(const BValue::Map& params);
    int getMaxEnergyAmount() const { return energySystemInfo_.maxEnergyAmount; }
    int getAdReward() const { return energySystemInfo_.adReward; }
    int getFreeEnergyAmount() const { return energySystemInfo_.freeOfferEnergyAmount; }
    int getUpdateCompensationAmount() const { return energySystemInfo_.updateCompensationAmount; }
    int getPushReward() const { return energySystemInfo_.pushReward; }
    void setPushReward(int amount) { energySystemInfo_.pushReward = amount; }
    int getEnergyRestoreTime() const { return energySystemInfo_.restoreTime; }
    int getEnergyRestoreAmount() const { return energySystemInfo_.restoreAmount; }
    float getEBConversionRatio() const { return energySystemInfo_.ebConversionRatio; }
    float getEBMaxEnergy() const { return static_cast<float>(energySystemInfo_.ebMaxEnergy); }
    // What the player is told of the costs, by their keys, the highest first.
    EnergyCosts getEnergyInfoMapSorted() const { return energyConsumptionList_; }
    int getEnergyConsumptionByType(eEnergyOperationType operation) const;
    int getHOEnterEnergyPrice() const { return getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_ENTER_HO); }

    // --- The balance
    int getEnergy() const;
    void setEnergy(int value, eEnergyOperationType operation, bool notify = true, const BValue::Map& details = {});
    bool useEnergy(int amount, eEnergyOperationType operation);
    void addEnergy(int amount, eEnergyOperationType operation, const BValue::Map& details = {});
    void receiveEnergyBankReward();
    static std::string getEnergyOperationDescByEnum(eEnergyOperationType operation);
    static void showNotEnoughEnergyNotify(int needed);
    // What fills the energy bank.
    float getEnergySpent() const;
    bool isEnergySpentCounterFrozen() const;
    void setEnergySpentCounterFrozen(bool frozen);
    void resetEnergySpent();
    // An ad that gives a reward. Until its end no energy comes back with time: the server's amount is held against this one.
    void notifyAdStartShow() { adInProgress_ = true; }
    void notifyAdReceived() { adInProgress_ = false; }
    void notifyAdCanceled() { adInProgress_ = false; }

    // --- Payments: true where it is paid, or free. A refusal changes nothing and opens the window that says why.
    // Free in the memories.
    bool payForInteraction(eEnergyOperationType operation);
    bool payForMemoriesInteraction(eEnergyOperationType operation);
    // Takes what is left where that is less.
    bool payForHoFreeze();
    bool payForHOTaken() { return payForInteraction(eEnergyOperationType::PAY_FOR_HIDEN_OBJ_TAKEN); }
    bool payForLocationInteraction() { return payForInteraction(eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION); }
    bool payForCuLastAction() { return payForInteraction(eEnergyOperationType::PAY_FOR_CU_LAST_ACTION); }
    bool payForHoSceneInteraction() { return payForInteraction(eEnergyOperationType::PAY_FOR_HO_SCENE_INTERACTION); }
    bool payForHoSceneCombination() { return payForInteraction(eEnergyOperationType::PAY_FOR_HO_SCENE_COMBINATION); }
    bool payForHoSceneMultiple() { return payForInteraction(eEnergyOperationType::PAY_FOR_HO_SCENE_MULTIPLE); }
    bool payForMessage() { return payForInteraction(eEnergyOperationType::PAY_FOR_MESSAGE); }
    bool payForFirstCUEnter(const std::string& closeupID);
    // With all that the item's record attaches to it, or not at all.
    bool payForUseItem(const std::string& itemID);
    bool payForTakeItem(const std::string& itemID);
    static bool isAdditionalActionActiv(const Goal& enable, const Goal& disable);

    // --- What is paid only once
    // A refusal is remembered, so that the room can offer the cutscene again.
    bool payForCutScene(const std::string& cutsceneID);
    bool payforTransitionCS(const std::string& cutsceneID);
    bool payForCutSceneBeforeLeavingScene(const std::string& cutsceneID) { return payforTransitionCS(cutsceneID); }
    bool payForMiniGame(const std::string& minigameID);
    bool payForMiniGameSkip(const std::string& minigameID);
    bool payForDialogChoice(const std::string& dialogID, const std::string& choiceID) override;
    bool isCutSceneViewPayed(const std::string& cutsceneID) const;
    bool isMiniGamePayed(const std::string& minigameID) const;
    bool isMiniGameSkipPayed(const std::string& minigameID) const;
    bool isDialogChoicePaid(const std::string& dialogID, const std::string& choiceID) override;
    void resetDialogChoices(const std::string& dialogID);
    const sLastNotPaidCSInfo& getLastNotPaidCSInfo() const { return lastNotPaidCSInfo_; }
    void resetLastNotPaidCSInfo();

    // --- Whether the energy would be enough. A check that fails opens the window; a question only answers.
    bool checkEnergy(const std::vector<eEnergyOperationType>& operations);
    bool checkEnergyForHoSceneMultiple() { return checkEnergyFor(eEnergyOperationType::PAY_FOR_HO_SCENE_MULTIPLE); }
    bool checkEnergyForHoCombination() { return checkEnergyFor(eEnergyOperationType::PAY_FOR_HO_SCENE_COMBINATION); }
    bool checkEnergyForHoInteraction() { return checkEnergyFor(eEnergyOperationType::PAY_FOR_HO_SCENE_INTERACTION); }
    bool checkEnergyForPhotos(int count) { return checkEnergyFor(eEnergyOperationType::PAY_FOR_PHOTO, count); }
    bool checkEnergyForMinigame() { return checkEnergyFor(eEnergyOperationType::PAY_FOR_MINIGAME); }
    bool isEnoughEnergy(const std::vector<eEnergyOperationType>& operations) const { return getEnergy() >= costOf(operations); }
    bool isEnoughEnergyForCutscene() const { return isEnoughEnergy({eEnergyOperationType::PAY_FOR_CUTSCENE}); }
    bool isEnoughEnergyForMinigame() const { return isEnoughEnergy({eEnergyOperationType::PAY_FOR_MINIGAME}); }
    bool isEnoughEnergyForHint() const { return isEnoughEnergy({eEnergyOperationType::PAY_FOR_HINT}); }

    // --- Energy comes back with time, and for staying away
    void updateReloadConditions();
    void chechEnergyRestoreTimeExternal();
    bool isEnergyRestoreActive() const { return energyRestoreActive_; }
    void updateBonusEnergy();
    static std::string getStringFromEnergyAbsenceBonusType(eEnergyAbsenceBonus bonus);
    bool checkBonusEnable(eEnergyAbsenceBonus bonus) const;
    // When that bonus falls due.
    int64_t getBonusPeriodTime(const std::string& bonusID) const;
    // From the end of the last session to the next moment that lies whole days after its start.
    int getSessionDayTimeDelta() const;
    // When the energy will be full; 0 where it is.
    int64_t getNewEnergyRestorePushTime() const;
    int64_t getFirstEnergyRestorePushTime() const;
    int64_t getSecondEnergyRestorePushTime() const { return getFirstEnergyRestorePushTime() + bonusPeriod; }

    // --- The reminder of energy that was lost at the maximum, and the bonus for allowing notifications
    void onBeforeLostFocus();
    // How much was lost; 0 where there is nothing to remind of.
    int checkEnergyRemindWindow();
    void setNotificationEnergyShown();
    void setCanReCheckEnergyRemindWindow() { canReCheckEnergyRemindWindow_ = true; }
    bool canReCheckEnergyRemindWindow() const { return canReCheckEnergyRemindWindow_; }
    bool canShowSystemNotificationWindow() const { return canShowSystemNotificationWindow_; }
    void setEnergyNotificationShown() { canShowSystemNotificationWindow_ = false; }
    bool isSystemNotificationEnabled() const { return notificationsAllowed_; }
    bool checkBonusEnergyOffer();
    void setCanGiveEnergyBonus(bool can) { canGiveEnergyBonus_ = can; }
    bool isEnergyBonusGiven() const { return energyBonusGiven_; }
    void onCheckCanShowNotificationPermissionPopup(bool can) override { canShowSystemNotificationWindow_ = can; }
    void onCheckCanNotifyPlayer(bool allowed) override;

    // --- Hints
    int getHintsAmount() const { return hintsAmount_; }
    int getStartingHintsAmount() const { return startingHintsAmount_; }
    void setHintsAmount(int amount, eHintsOperationType operation, bool notify = true, const BValue::Map& details = {});
    void addHints(int amount, eHintsOperationType operation, const BValue::Map& details = {});
    // Starts the reload, during which no other is given.
    bool useHint();
    bool useSingleHint();
    // Hints are free meanwhile.
    // The button can be pressed at once, also after a recent hint.
    void setHintTutorialEnabled(bool enabled);
    void finishHintReload();
    void hintReloadStop();

    // --- Shards buy the acts of the memories
    int getShards() const { return amountOf(shards_); }
    void setShards(int amount, eShardsOperationType operation, const std::string& memoryID = {}, const std::string& actID = {}, bool notify = true);
    void addShards(int amount, eShardsOperationType operation, const BValue::Map& details = {}, const std::string& memoryID = {},
                   const std::string& actID = {}, bool notify = true);
    bool purchaseMemoryAct(const std::string& memoryID, const std::string& actID, bool free);
    bool isEnoughShardsForMemoryAct() const;

    // --- Time boosters, keys and tickets. Spending is adding less than nothing; nobody checks that there is enough.
    int getTimeBoosters() const { return amountOf(timeBoosters_); }
    void addTimeBooster(int amount, eTimeBoosterOperationType operation, const BValue::Map& details = {}, bool notify = true);
    void setTimeBoosters(int amount, eTimeBoosterOperationType operation, const BValue::Map& details = {}, bool notify = true);
    bool useTimeBooster(bool free);
    void reloadTimeBoostImmediately();
    int getKeys() const { return amountOf(memoryKeys_); }
    void addMemoryKeys(int amount, eMemoryKeysOperationType operation, const BValue::Map& details = {}, bool notify = true);
    void setMemoryKeys(int amount, eMemoryKeysOperationType operation, const BValue::Map& details = {}, bool notify = true);
    int getTickets() const { return amountOf(memoryTickets_); }
    void addMemoryTickets(int amount, eMemoryTicketOperationType operation, const BValue::Map& details = {}, bool notify = true);
    void setMemoryTickets(int amount, eMemoryTicketOperationType operation, const BValue::Map& details = {}, bool notify = true);
    const sTicketsInfo& getTicketsInfo() const { return ticketsInfo_; }
    void updateTicketsInfo(const rapidjson::Value& tickets);
    void setMemoryTicketsRestoreTime(int64_t time);
    void checkTicketsRestoreTime();
    int64_t getTicketRestoreTimeLeft() const;

    // --- Experience and level. What changes before the progress is loaded is dropped.
    int getProgressExp() const { return amountOf(progressExp_); }
    int getProgressLevel() const { return amountOf(progressLevel_); }
    void modifyExp(int amount, eProgressExperienceOperationType operation, bool notify = true);
    void modifyLevel(int amount, eProgressLevelOperationType operation, bool notify = true);
    void addExpByPoint(int amount);
    void showNotReceivedLevelUpPopup(int level);

    static void showNotEnoughCurrencyNotify(eCurrencyType currency);
    static std::string getNotEnoughWindowForCurrencyType(eCurrencyType currency);

    // As the server knows them; empty for a number without a name.
    static std::string getHintsOperationDescByEnum(eHintsOperationType operation);
    static std::string getShardsOperationDescByEnum(eShardsOperationType operation);
    static std::string getTimeBoosterOperationDescByEnum(eTimeBoosterOperationType operation);
    static std::string getMemoryKeysOperationDescByEnum(eMemoryKeysOperationType operation);
    static std::string getMemoryTicketsOperationDescByEnum(eMemoryTicketOperationType operation);
    static std::string getProgressExperienceOperationDescByEnum(eProgressExperienceOperationType operation);
    static std::string getProgressLevelOperationDescByType(eProgressLevelOperationType operation);

private:
    static constexpr int bonusPeriod = 86400;

    // An amount that the server counts along, under this name.
    struct Counter {
        const char* variable;
        int amount = 0;
    };
    // Changes that wait, each as the call that will make it.
    using Pending = std::deque<std::function<void()>>;

    template <class... Parameters, class... Arguments> void tell(void (InventorySystemListener::*event)(Parameters...), Arguments... arguments) {
        listeners_.each([&](InventorySystemListener& listener) { (listener.*event)(arguments...); });
    }

    void loadItems();
    // Whether the starting energy was given.
    bool loadEnergy(bool keepEnergy);
    void loadCounters(bool keepAmounts);

    int amountOf(const Counter& counter) const;
    static void report(const char* variable, int previous, int amount, const std::string& operation, const BValue::Map& details);
    static void completeRewardPoint();
    void change(Counter& counter, int amount, const std::string& operation, const BValue::Map& details, bool fromPoint);
    static void replay(Pending& pending);
    void hintReloadStart();
    void decrementHintReloadRemainTime(float seconds);

    void applyEnergyConfig(const BValue& config);
    void deferEnergyChange(int value, eEnergyOperationType operation, const BValue::Map& details);
    bool isEnergyBankFilling() const;
    void setEnergyRestoreClock(int64_t time);
    void restoreEnergy(int64_t now);
    void updateBonusEnergyInternal();

    int costOf(const std::vector<eEnergyOperationType>& operations) const;
    bool checkEnergyFor(eEnergyOperationType operation, int times = 1);
    bool payOnce(const std::string& key, eEnergyOperationType operation);
    bool payForItem(eEnergyOperationType operation, bool charged, const std::vector<sInvItemAdditionalAction>& actions);

    sEnergySystemInfo energySystemInfo_;
    sTicketsInfo ticketsInfo_;
    EnergyCosts energyConsumptionList_;
    std::vector<sEnergyAbsenceInfo> energyAbsenceRewards_;
    engine::ListenerList<InventorySystemListener> listeners_;
    bool inventoryDataLoaded_ = false;
    Pending pendingEnergyOperations_, pendingHintsOperations_, pendingShardsOperations_, pendingTimeBoosterOperations_,
        pendingMemoryKeysOperations_, pendingMemoryTicketsOperations_;

    Items items_;
    std::vector<std::string> receivedItems_; // the oldest first
    std::string lastTakenReceivedItemID_;

    int energy_ = 0;
    int deferredNoneEnergyDelta_ = 0; // the unreported changes that wait, as old less new
    bool adInProgress_ = false, energyRestoreActive_ = false;
    int64_t lastEnergyRestoreTime_ = 0; // 0: it begins once the time is known
    sLastNotPaidCSInfo lastNotPaidCSInfo_;
    bool remindPending_ = false, canCheckRemind_ = true, canReCheckEnergyRemindWindow_ = false;
    bool canShowSystemNotificationWindow_ = false, notificationsAllowed_ = false, canGiveEnergyBonus_ = true, energyBonusGiven_ = false;

    int hintsAmount_ = 0, startingHintsAmount_ = 0;
    float hintReloadTime_ = 0, hintReloadRemainTime_ = 0;
    bool hintTutorialEnabled_ = false;

    Counter shards_{"SHARDS"}, timeBoosters_{"TIME_BOOSTER"}, memoryKeys_{"MEMORY_KEYS"}, memoryTickets_{"MEMORY_TICKETS"};
    Counter progressExp_{"PROGRESS_EXP"}, progressLevel_{"PROGRESS_LEVEL"};
    int64_t lastTicketRestoreTime_ = 0;

    const std::thread::id mainThread_ = std::this_thread::get_id();
    engine::Postbox postbox_;
};
