// What the player's actions cost.
#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Memories/MemoriesManager.h"

#include <algorithm>

namespace {

// Charges energy for what the player does and remembers what has been paid. Payments that are due
// once go through payOnce(), which looks up a key, pays through payForInteraction() and then saves
// the key. Inside memories payForInteraction() takes nothing, yet the payment is still recorded,
// in the memory's own store. Items can involve several payments, so their total is checked before
// the first is made. The checks at the end compare prices with the balance and take nothing.
bool isAllFree() { return MemoriesManager::getInstance().isCurrentlyInMemories(); }

// The keys built here are what the saves hold, so a changed format would make earlier payments
// unknown. A skip has a key apart from its game: "MG@x" and "MG@x@SKIP" are paid separately.
std::string cutsceneKey(const std::string& id) { return "CS@" + id; }
std::string minigameKey(const std::string& id) { return "MG@" + id; }
std::string minigameSkipKey(const std::string& id) { return "MG@" + id + "@SKIP"; }
std::string choiceKey(const std::string& dialogID, const std::string& choiceID) { return dialogID + "@" + choiceID; }

// Each act of a memory keeps its own payments.
bool isPaid(const std::string& key) {
    const MemoriesManager& memories = MemoriesManager::getInstance();
    return memories.isCurrentlyInMemories() ? memories.getMemPayedSave(key, false) : PlayerProfile::getInstance().getBoolFromTag("PAYED", key, false);
}

// Chooses the store by the same test as isPaid(); if the two differed, a payment would not be
// found again.
void setPaid(const std::string& key, bool paid) {
    MemoriesManager& memories = MemoriesManager::getInstance();
    if (memories.isCurrentlyInMemories()) return memories.setMemPayedSave(key, paid);
    PlayerProfile::getInstance().setBoolToTag("PAYED", key, paid);
}

} // namespace

bool InventorySystem::payForInteraction(eEnergyOperationType operation) { return isAllFree() || payForMemoriesInteraction(operation); }

// Unlike payForInteraction() this charges inside memories too.
bool InventorySystem::payForMemoriesInteraction(eEnergyOperationType operation) { return useEnergy(getEnergyConsumptionByType(operation), operation); }

bool InventorySystem::payForHoFreeze() {
    constexpr auto freeze = eEnergyOperationType::PAY_FOR_FREEZ_IN_HO;
    const MemoriesManager& memories = MemoriesManager::getInstance();
    // Takes what is there when the price is too high: at a price of 10 with 4 energy left it takes
    // 4. The amount is never above the balance, so useEnergy() does not refuse it.
    return memories.isCurrentlyInMemories() || memories.isCurrentlyInMemoriesHO() || useEnergy(std::min(getEnergyConsumptionByType(freeze), getEnergy()), freeze);
}

// The flag is set after a successful payment but not read here, so a second call pays again.
bool InventorySystem::payForFirstCUEnter(const std::string& closeupID) {
    if (!payForInteraction(eEnergyOperationType::PAY_FOR_FIRST_CU_ENTER)) return false;
    PlayerProfile::getInstance().setCloseupFirstEnterPayed(closeupID, true);
    return true;
}

// --- Once

bool InventorySystem::payOnce(const std::string& key, eEnergyOperationType operation) {
    if (isPaid(key)) return true;
    if (!payForInteraction(operation)) return false;
    // Paying for any cutscene forgets the one remembered as unpaid, whether or not it is the same.
    if (operation == eEnergyOperationType::PAY_FOR_CUTSCENE) resetLastNotPaidCSInfo();
    setPaid(key, true);
    return true;
}

bool InventorySystem::payForCutScene(const std::string& cutsceneID) {
    const std::string id = cutsceneID; // it may be the one that is remembered
    if (payforTransitionCS(id)) return true;
    PlayerProfile& profile = PlayerProfile::getInstance();
    const std::string sceneID = profile.loadLastVisitScene();
    // Kept together with the scene and its mode, and saved as well, so the unpaid cutscene is
    // still known after a restart.
    lastNotPaidCSInfo_ = {id, sceneID, profile.getSceneMode(sceneID)};
    profile.saveLastNotPaidCSInfo(lastNotPaidCSInfo_);
    tell(&InventorySystemListener::onCutSceneNotPaid, id);
    return false;
}

void InventorySystem::resetLastNotPaidCSInfo() {
    lastNotPaidCSInfo_ = {};
    PlayerProfile::getInstance().saveLastNotPaidCSInfo(lastNotPaidCSInfo_);
}

// The bare payment: on failure it neither remembers the cutscene nor tells the listeners, which
// payForCutScene() adds.
bool InventorySystem::payforTransitionCS(const std::string& cutsceneID) { return payOnce(cutsceneKey(cutsceneID), eEnergyOperationType::PAY_FOR_CUTSCENE); }

bool InventorySystem::payForMiniGame(const std::string& minigameID) {
    if (payOnce(minigameKey(minigameID), eEnergyOperationType::PAY_FOR_MINIGAME)) return true;
    tell(&InventorySystemListener::onMGNotPaid, minigameID);
    return false;
}

bool InventorySystem::payForMiniGameSkip(const std::string& minigameID) {
    return payOnce(minigameSkipKey(minigameID), eEnergyOperationType::PAY_FOR_MINIGAME_SKIP);
}

bool InventorySystem::payForDialogChoice(const std::string& dialogID, const std::string& choiceID) {
    // With an empty id the answer is false without any charge, since the key would not name one
    // choice.
    return !dialogID.empty() && !choiceID.empty() && payOnce(choiceKey(dialogID, choiceID), eEnergyOperationType::PAY_FOR_DIALOG_CHOICE);
}

bool InventorySystem::isCutSceneViewPayed(const std::string& cutsceneID) const { return isPaid(cutsceneKey(cutsceneID)); }
bool InventorySystem::isMiniGamePayed(const std::string& minigameID) const { return isPaid(minigameKey(minigameID)); }
bool InventorySystem::isMiniGameSkipPayed(const std::string& minigameID) const { return isPaid(minigameSkipKey(minigameID)); }

bool InventorySystem::isDialogChoicePaid(const std::string& dialogID, const std::string& choiceID) {
    return !dialogID.empty() && !choiceID.empty() && isPaid(choiceKey(dialogID, choiceID));
}

void InventorySystem::resetDialogChoices(const std::string& dialogID) {
    const sDialogInfo* dialog = DataManager::getInstance().getDialogInfo(dialogID);
    if (!dialog) return;
    // Every choice of the dialog is marked, including those never paid. The marks go to the store
    // in use now, so inside memories the profile's own stay untouched.
    for (const auto& [number, speech] : dialog->speeches)
        for (const sDialogSpeechChoiceInfo& choice : speech.choices) setPaid(choiceKey(dialogID, choice.id), false);
}

// --- Items

bool InventorySystem::isAdditionalActionActiv(const Goal& enable, const Goal& disable) {
    // An empty goal sets no condition: an empty enable goal counts as met, an empty disable goal
    // as not met.
    return (enable.getGoalExpression().empty() || enable.isReached()) && (disable.getGoalExpression().empty() || !disable.isReached());
}

bool InventorySystem::payForUseItem(const std::string& itemID) {
    const sInvItemInfo* item = DataManager::getInstance().getItemInfo(itemID);
    // An unknown item is charged the ordinary price and has no additional actions.
    if (!item) return payForItem(eEnergyOperationType::PAY_FOR_USE_ITEM, true, {});
    return payForItem(eEnergyOperationType::PAY_FOR_USE_ITEM, item->useEnergy != 0, item->actionsBeforeUse);
}

bool InventorySystem::payForTakeItem(const std::string& itemID) {
    const sInvItemInfo* item = DataManager::getInstance().getItemInfo(itemID);
    if (!item) return payForItem(eEnergyOperationType::PAY_FOR_TAKE_ITEM, true, {});
    return payForItem(eEnergyOperationType::PAY_FOR_TAKE_ITEM, item->takeEnergy != 0, item->actionsBeforeTake);
}

// Gathers what has to be paid, compares the total with the balance, and pays only then, so that a
// shortage found here leaves nothing half paid. An item that is not charged itself can still cost
// energy through its actions.
bool InventorySystem::payForItem(eEnergyOperationType operation, bool charged, const std::vector<sInvItemAdditionalAction>& actions) {
    using enum eEnergyOperationType;
    const bool isUse = operation == PAY_FOR_USE_ITEM; // taking leads to nothing but cutscenes
    std::vector<eEnergyOperationType> interactions;
    std::vector<std::string> cutscenes, minigames;
    int cutscenesToCome = 0; // the energy must be there, but they are paid when they start

    if (charged && getEnergyConsumptionByType(operation) > 0) interactions.push_back(operation);
    for (const sInvItemAdditionalAction& action : actions) {
        if (!isAdditionalActionActiv(action.enableGoal, action.disableGoal)) continue;
        const BValue* cutscene = valueOf(action.params, "cutscene_id", BValue::STRING);
        const BValue* minigame = valueOf(action.params, "mg_id", BValue::STRING);
        // Counted without regard to whether a cutscene has been paid, as no id is looked at here.
        if (action.type == IIAA_ENERGY_FOR_CS_CHECK) ++cutscenesToCome;
        if (action.type == IIAA_PAY_FOR_CUTSCENE && cutscene && !isCutSceneViewPayed(cutscene->getString())) cutscenes.push_back(cutscene->getString());
        if (action.type == IIAA_PAY_FOR_MG && isUse && minigame && !isMiniGamePayed(minigame->getString())) minigames.push_back(minigame->getString());
        if (action.type == IIAA_PAY_FOR_LOCATION_INTERACTION && isUse) interactions.push_back(PAY_FOR_LOCATION_INTERACTION);
    }

    // With a use price of 5, cutscenes at 10 and minigames at 20, one cutscene to come, one to pay
    // now and one minigame need 5 + 20 + 20 = 45. Of these 35 are taken below.
    const int needed = costOf(interactions) + (cutscenesToCome + static_cast<int>(cutscenes.size())) * getEnergyConsumptionByType(PAY_FOR_CUTSCENE) +
                       static_cast<int>(minigames.size()) * getEnergyConsumptionByType(PAY_FOR_MINIGAME);
    if (getEnergy() < needed && !isAllFree()) {
        showNotEnoughEnergyNotify(needed);
        return false;
    }
    // The results can be ignored because the total has been checked. Inside memories these calls
    // take no energy but still mark cutscenes and minigames as paid.
    for (const eEnergyOperationType interaction : interactions) payForInteraction(interaction);
    for (const std::string& id : cutscenes) payForCutScene(id);
    for (const std::string& id : minigames) payForMiniGame(id);
    return true;
}

// --- Checks

int InventorySystem::costOf(const std::vector<eEnergyOperationType>& operations) const {
    int cost = 0;
    // An operation that is listed twice is counted twice.
    for (const eEnergyOperationType operation : operations) cost += getEnergyConsumptionByType(operation);
    return cost;
}

bool InventorySystem::checkEnergy(const std::vector<eEnergyOperationType>& operations) {
    if (isEnoughEnergy(operations) || isAllFree()) return true;
    // The window is given the whole sum, not the part that is missing.
    showNotEnoughEnergyNotify(costOf(operations));
    tell(&InventorySystemListener::onEnergyCheckFailed);
    return false;
}

// For several payments of one kind: 3 times a price of 5 needs 15. Unlike checkEnergy() it does
// not tell the listeners of a failure.
bool InventorySystem::checkEnergyFor(eEnergyOperationType operation, int times) {
    const int needed = times * getEnergyConsumptionByType(operation);
    if (getEnergy() >= needed || isAllFree()) return true;
    showNotEnoughEnergyNotify(needed);
    return false;
}
