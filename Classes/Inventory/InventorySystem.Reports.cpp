// How the counters change: each change is reported, or waits until the progress is loaded.
#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Server/ServerCommunicator.h"

namespace {

// The names of an enumeration stand at their numbers.
template <class Operation> std::string operationName(Operation operation, std::initializer_list<const char*> names) {
    const auto number = static_cast<size_t>(operation);
    return number < names.size() ? names.begin()[number] : "";
}

} // namespace

std::string InventorySystem::getEnergyOperationDescByEnum(eEnergyOperationType operation) {
    return operationName(operation, {
        "SETUP_START_VALUE", "RECEIVED_FROM_PACK", "", "RESTORE_FOR_TIME", "PAY_FOR_CUTSCENE",
        "PAY_FOR_MINIGAME", "PAY_FOR_MINIGAME_SKIP", "PAY_FOR_HIDEN_OBJ_TAKEN", "PAY_FOR_HINT", "PAY_FOR_DIALOG_CHOICE",
        "PAY_FOR_FREEZ_IN_HO", "SET_BY_DEBUG", "PAY_FOR_PHOTO", "PAY_FOR_USE_ITEM", "PAY_FOR_TAKE_ITEM",
        "PAY_FOR_LOCATION_INTERACTION", "PAY_FOR_CU_LAST_ACTION", "PAY_FOR_HO_SCENE_INTERACTION", "PAY_FOR_HO_SCENE_COMBINATION", "PAY_FOR_HO_SCENE_MULTIPLE",
        "PAY_FOR_MESSAGE", "RECEIVED_FROM_POINT", "RECEIVED_FROM_POINT", "RECEIVED_BONUS", "PAY_FOR_FIRST_CU_ENTER",
        "SETUP_START_VALUE_FOR_STORY_JUMP", "COLLECTIBLE_REWARD", "ACHIEVEMENT_REWARD", "FACEBOOK_SIGN_IN_REWARD", "FACEBOOK_LIKE_US_REWARD",
        "ENERGY_BANK_REWARD", "ENERGY_BANK_DOWNLOAD_REWARD", "END_GAME_PLAY_REWARD", "END_GAME_DOWNLOAD_REWARD", "PROGRESS_RESTORE_COMPENSATION",
        "REDEEM_PROMO_ENERGY", "FOR_ENERGY_BONUS_OFFER", "INGAME_DEEPLINK_REWARD", "INSTAGRAM_FOLLOW_REWARD", "SWID_WELCOME_REWARD",
        "MEMORIES_PROGRES_LEVEL_UP", "PAY_FOR_SLOT_MACHINE_REROLL", "MEMORIES_INITIAL_REWARD", "MEMORIES_PROGRES_LEVEL_UP_CHEAT", "PAY_FOR_ENTER_HO",
        "NONE"});
}

std::string InventorySystem::getHintsOperationDescByEnum(eHintsOperationType operation) {
    return operationName(operation, {"SETUP_START_VALUE", "SETUP_START_VALUE_FOR_STORY_JUMP", "USE_HINT", "RECEIVED_FROM_PACK", "", "RECEIVED_FROM_POINT", "SET_BY_DEBUG",
                                     "MEMORIES_PROGRES_LEVEL_UP", "MEMORIES_INITIAL_REWARD", "MEMORIES_PROGRES_LEVEL_UP_CHEAT"});
}

std::string InventorySystem::getShardsOperationDescByEnum(eShardsOperationType operation) {
    return operationName(operation, {"NONE", "RECEIVED_FROM_POINT", "PURCHASE_MEMORY_ACT", "RECEIVED_FROM_MEMORY_HO", "RECEIVED_AS_BONUS_HO",
                                     "MEMORIES_PROGRES_LEVEL_UP", "MEMORIES_INITIAL_REWARD", "RECEIVED_FROM_PACK", "MEMORIES_PROGRES_LEVEL_UP_CHEAT"});
}

std::string InventorySystem::getTimeBoosterOperationDescByEnum(eTimeBoosterOperationType operation) {
    return operationName(operation, {"", "USE_IN_HO", "MEMORIES_PROGRES_LEVEL_UP", "RECEIVED_FROM_PACK", "RECEIVED_FROM_POINT", "MEMORIES_INITIAL_REWARD", "", "",
                                     "MEMORIES_PROGRES_LEVEL_UP_CHEAT"});
}

std::string InventorySystem::getMemoryKeysOperationDescByEnum(eMemoryKeysOperationType operation) {
    return operationName(operation, {"", "USE", "MEMORIES_PROGRES_LEVEL_UP", "", "RECEIVED_FROM_POINT", "MEMORIES_INITIAL_REWARD",
                                     "MEMORIES_PROGRES_LEVEL_UP_CHEAT"});
}

std::string InventorySystem::getMemoryTicketsOperationDescByEnum(eMemoryTicketOperationType operation) {
    return operationName(operation, {"NONE", "ENTER_HO", "RESTORE_FOR_TIME", "MEMORIES_PROGRES_LEVEL_UP", "RECEIVED_FROM_PACK", "RECEIVED_FROM_POINT",
                                     "MEMORIES_INITIAL_REWARD", "", "MEMORIES_PROGRES_LEVEL_UP_CHEAT"});
}

std::string InventorySystem::getProgressExperienceOperationDescByEnum(eProgressExperienceOperationType operation) {
    return operationName(operation, {"NONE", "RECEIVE_FROM_MEMORY_HO", "SPEND_FOR_NEXT_LEVEL", "RECEIVED_FROM_POINT"});
}

std::string InventorySystem::getProgressLevelOperationDescByType(eProgressLevelOperationType operation) {
    return operationName(operation, {"NONE", "GAINED_FROM_EXP", "SET_START_LEVEL"});
}

// --- What all changes share

void InventorySystem::report(const char* variable, int previous, int amount, const std::string& operation, const BValue::Map& details) {
    if (operation.empty() || operation == "NONE") return;
    BValue::Map record = details;
    record.insert({{"prev_val", previous}, {"new_val", amount}, {"op_type", operation}});
    PlayerProfile& profile = PlayerProfile::getInstance();
    profile.setMonitoringVariable(variable, amount, record);

    const auto spent = record.find("energy_spent_new");
    if (spent != record.end() && (spent->second.checkType(BValue::INT) || spent->second.checkType(BValue::FLOAT)))
        profile.setMonitoringVariable("ENERGY_SPENT", spent->second.getFloat(), record);
}

// The change leaves at once, and takes along the removal of the point that has brought it, if there is one.
void InventorySystem::completeRewardPoint() {
    GameDirector::getInstance().getServerCommunicator()->removePoint(static_cast<unsigned>(PlayerProfile::getInstance().getIntFromTag("PLAYER", "POINT_IN_PROGRESS_ID", -1)));
}

void InventorySystem::change(Counter& counter, int amount, const std::string& operation, const BValue::Map& details, bool fromPoint) {
    report(counter.variable, std::exchange(counter.amount, amount), amount, operation, details);
    if (fromPoint) completeRewardPoint();
}

int InventorySystem::amountOf(const Counter& counter) const {
    return inventoryDataLoaded_ ? counter.amount : PlayerProfile::getInstance().getMonitoringVariable(counter.variable, 0).getInt();
}

// What has to wait again meanwhile waits for the next time.
void InventorySystem::replay(Pending& pending) {
    for (const auto& operation : std::exchange(pending, {})) operation();
}

void InventorySystem::sendPendingOperations() {
    if (!inventoryDataLoaded_) return;
    // First what the server has counted by itself, so that the reports begin at the balance it knows.
    setEnergy(energy_ - std::exchange(deferredNoneEnergyDelta_, 0), eEnergyOperationType::NONE);
    for (Pending* pending : {&pendingEnergyOperations_, &pendingShardsOperations_, &pendingTimeBoosterOperations_, &pendingMemoryKeysOperations_,
                             &pendingMemoryTicketsOperations_})
        replay(*pending);
}

void InventorySystem::sendPendingHintsOperations() {
    if (inventoryDataLoaded_) replay(pendingHintsOperations_);
}

// --- Hints

void InventorySystem::setHintsAmount(int amount, eHintsOperationType operation, bool notify, const BValue::Map& details) {
    using enum eHintsOperationType;
    const bool startsAnew = operation == SETUP_START_VALUE || operation == SETUP_START_VALUE_FOR_STORY_JUMP;
    if (startsAnew) {
        hintsAmount_ = 0;
        if (PlayerProfile& profile = PlayerProfile::getInstance(); !profile.isHintsStartValueInited()) profile.setIsHintsStartValueInited(true);
    }
    if (!inventoryDataLoaded_) {
        // A new player's hints come before what has been given to them meanwhile.
        Pending& pending = pendingHintsOperations_;
        pending.insert(operation == SETUP_START_VALUE ? pending.begin() : pending.end(), [=, this] { setHintsAmount(amount, operation, true, details); });
        return;
    }
    if (amount == hintsAmount_ && !startsAnew && operation != RECEIVED_FROM_POINT) return;

    report("HINTS_AMOUNT", std::exchange(hintsAmount_, amount), amount, getHintsOperationDescByEnum(operation), details);
    if (operation == RECEIVED_FROM_POINT) completeRewardPoint();
    if (notify) tell(&InventorySystemListener::onInventorySystemSetHintsAmount, hintsAmount_);
}

void InventorySystem::addHints(int amount, eHintsOperationType operation, const BValue::Map& details) {
    if (amount < 1) return;
    if (inventoryDataLoaded_) setHintsAmount(hintsAmount_ + amount, operation, false, details);
    else pendingHintsOperations_.push_back([=, this] { setHintsAmount(hintsAmount_ + amount, operation, true, details); });
    tell(&InventorySystemListener::onInventorySystemAddHints, amount, hintsAmount_);
}

// --- Shards

void InventorySystem::setShards(int amount, eShardsOperationType operation, const std::string& memoryID, const std::string& actID, bool notify) {
    if (!inventoryDataLoaded_) return pendingShardsOperations_.push_back([=, this] { setShards(amount, operation, memoryID, actID); });
    const bool fromPoint = operation == eShardsOperationType::RECEIVED_FROM_POINT;
    if (amount == shards_.amount && !fromPoint) return;
    const int previous = shards_.amount;
    change(shards_, amount, getShardsOperationDescByEnum(operation), {{"mem_id", memoryID}, {"act_id", actID}}, fromPoint);
    if (notify) tell(&InventorySystemListener::onInventorySystemSetShards, amount, previous);
}

void InventorySystem::addShards(int amount, eShardsOperationType operation, const BValue::Map& details, const std::string& memoryID,
                                const std::string& actID, bool notify) {
    if (!inventoryDataLoaded_) return pendingShardsOperations_.push_back([=, this] { addShards(amount, operation, details, memoryID, actID); });
    BValue::Map record = details;
    record.insert({{"mem_id", memoryID}, {"act_id", actID}});
    const int previous = shards_.amount;
    change(shards_, previous + amount, getShardsOperationDescByEnum(operation), record, false);
    if (notify) tell(&InventorySystemListener::onInventorySystemSetShards, previous + amount, previous);
}

// --- Time boosters, keys and tickets

void InventorySystem::addTimeBooster(int amount, eTimeBoosterOperationType operation, const BValue::Map& details, bool notify) {
    if (!inventoryDataLoaded_) return pendingTimeBoosterOperations_.push_back([=, this] { addTimeBooster(amount, operation, details); });
    change(timeBoosters_, timeBoosters_.amount + amount, getTimeBoosterOperationDescByEnum(operation), details,
           operation == eTimeBoosterOperationType::RECEIVED_FROM_POINT);
    if (notify) tell(&InventorySystemListener::onInventorySystemAddTimeBooster, amount, timeBoosters_.amount);
}

void InventorySystem::setTimeBoosters(int amount, eTimeBoosterOperationType operation, const BValue::Map& details, bool notify) {
    if (!inventoryDataLoaded_) return pendingTimeBoosterOperations_.push_back([=, this] { setTimeBoosters(amount, operation, details); });
    addTimeBooster(amount - timeBoosters_.amount, operation, details, notify);
}

void InventorySystem::addMemoryKeys(int amount, eMemoryKeysOperationType operation, const BValue::Map& details, bool notify) {
    if (!inventoryDataLoaded_) return pendingMemoryKeysOperations_.push_back([=, this] { addMemoryKeys(amount, operation, details); });
    change(memoryKeys_, memoryKeys_.amount + amount, getMemoryKeysOperationDescByEnum(operation), details,
           operation == eMemoryKeysOperationType::RECEIVED_FROM_POINT);
    if (notify) tell(&InventorySystemListener::onInventorySystemAddMemoryKeys, amount, memoryKeys_.amount);
}

void InventorySystem::setMemoryKeys(int amount, eMemoryKeysOperationType operation, const BValue::Map& details, bool notify) {
    if (!inventoryDataLoaded_) return pendingMemoryKeysOperations_.push_back([=, this] { setMemoryKeys(amount, operation, details); });
    addMemoryKeys(amount - memoryKeys_.amount, operation, details, notify);
}

void InventorySystem::addMemoryTickets(int amount, eMemoryTicketOperationType operation, const BValue::Map& details, bool notify) {
    if (!inventoryDataLoaded_) return pendingMemoryTicketsOperations_.push_back([=, this] { addMemoryTickets(amount, operation, details); });
    const int tickets = memoryTickets_.amount + amount;
    if (memoryTickets_.amount >= ticketsInfo_.maxFreeTickets && tickets < ticketsInfo_.maxFreeTickets)
        setMemoryTicketsRestoreTime(GameDirector::getInstance().getCurrentTime());
    change(memoryTickets_, tickets, getMemoryTicketsOperationDescByEnum(operation), details, operation == eMemoryTicketOperationType::RECEIVED_FROM_POINT);
    if (notify) tell(&InventorySystemListener::onInventorySystemAddMemoryTickets, amount, memoryTickets_.amount);
}

void InventorySystem::setMemoryTickets(int amount, eMemoryTicketOperationType operation, const BValue::Map& details, bool notify) {
    if (!inventoryDataLoaded_) return pendingMemoryTicketsOperations_.push_back([=, this] { setMemoryTickets(amount, operation, details); });
    addMemoryTickets(amount - memoryTickets_.amount, operation, details, notify);
}

// --- Experience and level

void InventorySystem::modifyExp(int amount, eProgressExperienceOperationType operation, bool notify) {
    if (!inventoryDataLoaded_) return;
    change(progressExp_, progressExp_.amount + amount, getProgressExperienceOperationDescByEnum(operation), {},
           operation == eProgressExperienceOperationType::RECEIVED_FROM_POINT);
    if (notify) tell(&InventorySystemListener::onInventorySystemProgressExpChanged);
    MemoriesManager::getInstance().getMemoriesProgress().checkLevelUp();
}

void InventorySystem::modifyLevel(int amount, eProgressLevelOperationType operation, bool notify) {
    if (!inventoryDataLoaded_) return;
    change(progressLevel_, progressLevel_.amount + amount, getProgressLevelOperationDescByType(operation), {}, false);
    if (operation == eProgressLevelOperationType::GAINED_FROM_EXP) MemoriesManager::getInstance().setNotReceivedLevel(progressLevel_.amount);
    if (notify) tell(&InventorySystemListener::onInventorySystemMemoriesLevelChanged, progressLevel_.amount);
    MetricEventsManager::getInstance().reportEvent(eMetricType::PLAYER_LEVELUP, {{"step", progressLevel_.amount}});
}
