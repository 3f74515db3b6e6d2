#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Story/StoryLine.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr char itemCountSeparator = ':';

// Each act of a memory has an inventory of its own.
void saveItemsValue(const std::string& key, const BValue& value) {
    MemoriesManager& memories = MemoriesManager::getInstance();
    if (memories.isCurrentlyInMemories()) return memories.setMemSaveValue(key, value);
    PlayerProfile::getInstance().setValueToTag("PLAYER", key, value);
}

// A list may come back from the server as a map.
BValue::Vector loadItemsList(const std::string& key) {
    const MemoriesManager& memories = MemoriesManager::getInstance();
    const BValue saved = memories.isCurrentlyInMemories() ? memories.getMemSaveBValue(key, BValue::Null)
                                                          : PlayerProfile::getInstance().getValueFromTag("PLAYER", key, BValue::Null);
    if (saved.checkType(BValue::VECTOR)) return saved.getValueVector();
    BValue::Vector values;
    if (saved.checkType(BValue::MAP))
        for (const auto& [name, value] : saved.getValueMap()) values.push_back(value);
    return values;
}

BValue savedVariable(const char* name) { return PlayerProfile::getInstance().getMonitoringVariable(name, BValue::Null); }

auto findItemRecord(auto& items, const std::string& itemID) { return std::ranges::find(items, itemID, &InventorySystem::Items::value_type::first); }

} // namespace

InventorySystem& InventorySystem::getInstance() {
    static InventorySystem instance;
    return instance;
}

InventorySystem::InventorySystem() {
    if (engine::Stage::exists())
        engine::Stage::get().scheduler().schedule(this, "CHECK_ENERGY_RESTORE_TIME", [this](float) { chechEnergyRestoreTimeExternal(); }, {.interval = 1});
    BGameService::getInstance().addListener(this);
    BGameService::getInstance().checkCanShowNotificationPermissionPopup();
}

InventorySystem::~InventorySystem() {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unscheduleAll(this);
    BGameService::getInstance().removeListener(this);
}

// --- Items

bool InventorySystem::addItem(const std::string& itemID, const engine::Vec2& startPoint, bool notify) {
    if (!payForTakeItem(itemID)) return false;
    StoryLine::getInstance().notifyStoryPointReached(itemID + "@TAKEN");
    addItemForStoryJump(itemID, startPoint, notify);
    return true;
}

void InventorySystem::addItemForStoryJump(const std::string& itemID, const engine::Vec2& startPoint, bool notify) {
    StoryLine::getInstance().notifyStoryPointReached(itemID + "@TAKEN_ANIM");
    const sInvItemInfo* info = DataManager::getInstance().getItemInfo(itemID);
    const int count = getItemCount(itemID);
    if (!info || count >= info->maxCount) return;
    setItemCount(itemID, count + 1);
    if (notify) tell(&InventorySystemListener::onInventorySystemAddItem, itemID, count + 1, startPoint);
    saveInventoryToProfile();
}

void InventorySystem::addSeveralItems(const std::map<std::string, engine::Vec2>& items) {
    std::map<std::string, engine::Vec2> added;
    for (const auto& [itemID, startPoint] : items) {
        if (!DataManager::getInstance().getItemInfo(itemID)) continue;
        setItemCount(itemID, 1);
        added.emplace(itemID, startPoint);
    }
    saveInventoryToProfile();
    tell(&InventorySystemListener::onInventorySystemAddSeveralItems, added);
}

void InventorySystem::removeItem(const std::string& itemID) {
    const std::string used = itemID; // the caller may have named it by its record
    if (removeItemInternal(used)) tell(&InventorySystemListener::onInventorySystemRemoveItem, used);
}

bool InventorySystem::removeItemInternal(const std::string& itemID) {
    StoryLine::getInstance().notifyStoryPointReached(itemID + "@USED");
    const auto record = findItemRecord(items_, itemID);
    if (record == items_.end()) return false;
    if (--record->second <= 0) items_.erase(record);
    saveInventoryToProfile();
    return true;
}

int InventorySystem::getItemCount(const std::string& itemID) const {
    const auto record = findItemRecord(items_, itemID);
    return record == items_.end() ? 0 : record->second;
}

void InventorySystem::setItemCount(const std::string& itemID, int count) {
    const auto record = findItemRecord(items_, itemID);
    if (record == items_.end()) items_.emplace_back(itemID, count);
    else record->second = count;
}

void InventorySystem::onUseItemNotPaid(const std::string& itemID) { tell(&InventorySystemListener::onInventorySystemNotPaidUseItem, itemID); }

void InventorySystem::forceClearInventoryPanel() {
    items_.clear();
    saveItemsValue("ITEMS", BValue::Vector());
}

// --- Received items

void InventorySystem::addReceivedItemID(const std::string& itemID) {
    if (itemID.empty() || itemID == getLastReceivedItemID()) return;
    receivedItems_.push_back(itemID);
    saveInventoryToProfile();
}

bool InventorySystem::takeItemFromReceivedItems(const std::string& itemID, const engine::Vec2& startPoint) {
    if (std::ranges::find(receivedItems_, itemID) == receivedItems_.end()) return false;
    const sInvItemInfo* info = DataManager::getInstance().getItemInfo(itemID);
    const bool flies = info && info->showAnimation && getItemCount(itemID) < info->maxCount;
    if (!addItem(itemID, startPoint, true)) return false;

    if (const auto waiting = std::ranges::find(receivedItems_, itemID); waiting != receivedItems_.end()) receivedItems_.erase(waiting);
    lastTakenReceivedItemID_ = itemID;
    saveInventoryToProfile();
    StoryLine& story = StoryLine::getInstance();
    if (!story.isPointReached("INVENTORY_BAR_UNLOCK")) story.notifyStoryPointReached("INVENTORY_BAR_UNLOCK");

    // The story waits for the landing, and what doesn't fly has landed already.
    if (flies) return true;
    resetLastTakenReceivedItemID();
    tell(&InventorySystemListener::onRestoreUnhandledItemCallbacks, itemID);
    return true;
}

void InventorySystem::resetLastTakenReceivedItemID() {
    if (lastTakenReceivedItemID_.empty()) return;
    lastTakenReceivedItemID_.clear();
    saveInventoryToProfile();
}

void InventorySystem::restoreUnhandledItemCallbacks() {
    if (lastTakenReceivedItemID_.empty()) return;
    tell(&InventorySystemListener::onRestoreUnhandledItemCallbacks, lastTakenReceivedItemID_);
    resetLastTakenReceivedItemID();
}

// --- Progress

void InventorySystem::saveInventoryToProfile() {
    BValue::Vector items;
    for (const auto& [itemID, count] : items_) items.emplace_back(itemID + itemCountSeparator + std::to_string(count));
    saveItemsValue("ITEMS", items);
    saveItemsValue("RECEIVED_ITEMS", BValue::Vector(receivedItems_.begin(), receivedItems_.end()));
    saveItemsValue("LAST_TAKEN_RECEIVED_ITEM", lastTakenReceivedItemID_);
}

void InventorySystem::loadFromProfile(bool, bool keepEnergy) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    loadItems();

    const int siblingStarted = GameDirector::getInstance().isZUQEverStarted();
    if (profile.getIntFromTag("ZUQ", "installed", 0) != siblingStarted) profile.setIntToTag("ZUQ", "installed", siblingStarted);

    // Nothing newer has come than what is here, and the saved amounts lack what videos have paid since.
    const bool keepAmounts = keepEnergy && inventoryDataLoaded_;
    const bool startingEnergyGiven = loadEnergy(keepAmounts);
    loadCounters(keepAmounts);
    updateBonusEnergyInternal();

    lastNotPaidCSInfo_ = profile.loadLastNotPaidCSInfo();
    if (CollectiblesManager::getInstance().isExplorationModeOn() && !lastNotPaidCSInfo_.id.empty()) resetLastNotPaidCSInfo();

    inventoryDataLoaded_ = true;
    onAfterLoad(startingEnergyGiven);
}

void InventorySystem::loadItems() {
    items_.clear();
    for (const BValue& entry : loadItemsList("ITEMS")) {
        const std::string text = entry.checkType(BValue::STRING) ? entry.getString() : "";
        if (const size_t separator = text.find(itemCountSeparator); separator != std::string::npos)
            items_.emplace_back(text.substr(0, separator), std::atoi(text.c_str() + separator + 1));
    }

    receivedItems_.clear();
    for (const BValue& entry : loadItemsList("RECEIVED_ITEMS"))
        if (std::string itemID = entry.getString(); !itemID.empty()) receivedItems_.push_back(std::move(itemID));

    const MemoriesManager& memories = MemoriesManager::getInstance();
    lastTakenReceivedItemID_ = memories.isCurrentlyInMemories() ? memories.getMemSaveString("LAST_TAKEN_RECEIVED_ITEM", "")
                                                                : PlayerProfile::getInstance().getStringFromTag("PLAYER", "LAST_TAKEN_RECEIVED_ITEM", "");
}

bool InventorySystem::loadEnergy(bool keepEnergy) {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const BValue saved = savedVariable("ENERGY");
    if (!saved.checkType(BValue::INT)) {
        energy_ = 0;
        setEnergy(energySystemInfo_.startingEnergyAmount, eEnergyOperationType::SETUP_START_VALUE);
        return true;
    }

    if (!keepEnergy) energy_ = saved.getInt();
    lastEnergyRestoreTime_ = profile.getLastEnergyRestoreTime();
    if (lastEnergyRestoreTime_ != 0) {
        restoreEnergy(GameDirector::getInstance().getCurrentTime());
        if (energy_ < getMaxEnergyAmount()) energyRestoreActive_ = true;
        return false;
    }

    const bool newPlayer = energy_ == 0 && pendingEnergyOperations_.empty() && !profile.isEnergyStartValueInited();
    if (newPlayer) setEnergy(energySystemInfo_.startingEnergyAmount, eEnergyOperationType::SETUP_START_VALUE);
    updateReloadConditions();
    return newPlayer;
}

void InventorySystem::loadCounters(bool keepAmounts) {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    hintReloadTime_ = DataManager::getInstance().getGameMainInfo().hintReloadTime;
    lastTicketRestoreTime_ = std::atoll(profile.getStringFromTag("PLAYER", "LAST_TICKET_RESTORE_TIME", "0").c_str());
    if (keepAmounts) return MemoriesManager::getInstance().getMemoriesProgress().loadPlayerSave();
    if (const BValue hints = savedVariable("HINTS_AMOUNT"); profile.isHintsStartValueInited() && hints.checkType(BValue::INT)) {
        hintsAmount_ = hints.getInt();
        tell(&InventorySystemListener::onInventorySystemSetHintsAmount, hintsAmount_);
    } else {
        setHintsAmount(startingHintsAmount_, eHintsOperationType::SETUP_START_VALUE);
    }

    const int previousShards = shards_.amount;
    for (Counter* counter : {&shards_, &timeBoosters_, &memoryKeys_, &memoryTickets_, &progressExp_, &progressLevel_})
        counter->amount = savedVariable(counter->variable).getInt();
    MemoriesManager::getInstance().getMemoriesProgress().loadPlayerSave();
    if (savedVariable(shards_.variable).checkType(BValue::INT)) tell(&InventorySystemListener::onInventorySystemSetShards, shards_.amount, previousShards);
}

void InventorySystem::onAfterLoad(bool forceSync) {
    const bool energyWaited = !pendingEnergyOperations_.empty();
    sendPendingOperations();
    sendPendingHintsOperations();
    if (progressLevel_.amount == 0) {
        modifyLevel(1, eProgressLevelOperationType::SET_START_LEVEL, false);
        MemoriesManager::getInstance().getMemoriesProgress().giveRewardsForLevelUp(1, true);
    }
    if (energyWaited || forceSync) GameDirector::getInstance().getServerCommunicator()->forceSendRequest({}, {});
}

void InventorySystem::resetInventoryData() {
    inventoryDataLoaded_ = false;
    resetLastNotPaidCSInfo();
    items_.clear();
    receivedItems_.clear();
    lastTakenReceivedItemID_.clear();
    hintReloadRemainTime_ = 0;
    energy_ = 0;
    energyRestoreActive_ = adInProgress_ = false;
}

void InventorySystem::dropPendingOperations() {
    deferredNoneEnergyDelta_ = 0;
    for (Pending* pending : {&pendingEnergyOperations_, &pendingHintsOperations_, &pendingShardsOperations_, &pendingTimeBoosterOperations_,
                             &pendingMemoryKeysOperations_, &pendingMemoryTicketsOperations_})
        pending->clear();
}
