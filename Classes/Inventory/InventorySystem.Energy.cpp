// The energy's balance, and what fills the energy bank.
#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Energy/EnergyBank.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"

#include <algorithm>

namespace {

// These end a reward point of the server, even where they change nothing.
bool isEnergyFromPoint(eEnergyOperationType operation) {
    using enum eEnergyOperationType;
    // setEnergy() asks this twice: to let an unchanged balance through, and to complete the point
    // afterwards.
    return operation == SET_FROM_POINT || operation == RECEIVED_FROM_POINT || operation == REDEEM_PROMO_ENERGY;
}

// Both flags default to false, so a profile that has never stored them does not hold the offer
// back.
bool isStarterPackDue() {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    return SOffersManager::getInstance().checkManagerStage(SOMS_FREE) && DlcGroupsManager::getInstance().isDLCGroupRequired("DLC1") &&
           TutorialsSystem::getInstance().isTutorialCompleted("NO_ENERGY") && !profile.getBoolFromTag("PLAYER", "STARTER_PACK_SHOWN", false) &&
           !profile.getBoolFromTag("STATIC_VAR", "STARTER_PACK_CLAIMED", false);
}

} // namespace

// Before the inventory is loaded energy_ is not the real balance, so the answer comes from the
// saved variables. It can therefore differ from energy_, and checks of what the player can afford
// go through here.
int InventorySystem::getEnergy() const {
    if (inventoryDataLoaded_) return energy_;
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const BValue saved = profile.getMonitoringVariable("ENERGY", BValue::Null), bonus = profile.getMonitoringVariable("BONUS_ENERGY", BValue::Null);
    if (!saved.checkType(BValue::INT)) return 0;
    // A negative bonus counts as 0: 40 saved with a bonus of -5 gives 40.
    return saved.getInt() + (bonus.checkType(BValue::INT) ? std::max(0, bonus.getInt()) : 0);
}

void InventorySystem::setEnergy(int value, eEnergyOperationType operation, bool notify, const BValue::Map& details) {
    using enum eEnergyOperationType;
    PlayerProfile& profile = PlayerProfile::getInstance();
    // Comes before the early return below, so a start value equal to the current balance still
    // counts as given.
    if ((operation == SETUP_START_VALUE || operation == SETUP_START_VALUE_FOR_STORY_JUMP) && !profile.isEnergyStartValueInited())
        profile.setIsEnergyStartValueInited(true);
    if (value == energy_ && !isEnergyFromPoint(operation)) return;
    if (!inventoryDataLoaded_) return deferEnergyChange(value, operation, details);

    // std::exchange stores the new balance and hands the old one to report() in one step.
    report("ENERGY", std::exchange(energy_, value), value, getEnergyOperationDescByEnum(operation), details);
    if (isEnergyFromPoint(operation)) completeRewardPoint();
    // useEnergy() and addEnergy() pass false, because they tell the listeners of the change with
    // messages of their own.
    if (notify) tell(&InventorySystemListener::onInventorySystemSetEnergy, energy_);
    updateReloadConditions();
}

// What waits is the difference: the balance it was worked out from may not be the true one.
void InventorySystem::deferEnergyChange(int value, eEnergyOperationType operation, const BValue::Map& details) {
    const int difference = value - energy_;
    if (operation == eEnergyOperationType::NONE) {
        // The sign is turned: a drop of 10 raises this sum by 10. Changes without an operation are
        // gathered here and not queued.
        deferredNoneEnergyDelta_ -= difference;
        return;
    }
    // The details are copied into the task, as the caller's map may be gone when it runs. It must
    // run after loading, or setEnergy() would defer it again.
    pendingEnergyOperations_.push_back([=, this] {
        // energy_ is read when the task runs: 20 added to a provisional 0 turns a loaded 50 into
        // 70. A value set from a point is absolute and stays as it is.
        setEnergy(operation == eEnergyOperationType::SET_FROM_POINT ? value : energy_ + difference, operation, true, details);
    });
}

bool InventorySystem::useEnergy(int amount, eEnergyOperationType operation) {
    if (getEnergy() < amount) {
        showNotEnoughEnergyNotify(amount);
        return false;
    }
    BValue::Map details;
    // Worked out before the balance changes. With 10 spent so far, a ratio of 0.5 and an amount of
    // 4 the new total is 12.
    if (isEnergyBankFilling()) details["energy_spent_new"] = getEnergySpent() + getEBConversionRatio() * static_cast<float>(amount);
    setEnergy(energy_ - amount, operation, false, details);
    tell(&InventorySystemListener::onInventorySystemUseEnergy, amount, getEnergy());

    PlayerProfile& profile = PlayerProfile::getInstance();
    MetricEventsManager& metrics = MetricEventsManager::getInstance();
    // The flag in the profile limits this event to once, until the flag is 0 again.
    if (isEnergyBankFilling() && profile.getIntFromTag("PLAYER", "eb_fill_mtrc_snt", 0) == 0 && EnergyBank::isEnergyBankFilled()) {
        metrics.reportEvent(eMetricType::ENERGY_BANK_FILLED, {{"resource_id", "ENERGY"}, {"amount", static_cast<int>(getEnergySpent())}, {"source", "QVREACH"}});
        profile.setIntToTag("PLAYER", "eb_fill_mtrc_snt", 1);
    }
    if (operation == eEnergyOperationType::PAY_FOR_ENTER_HO)
        metrics.reportEvent(eMetricType::ENTERED_MEMORY_HO_WITH_ENERGY, {{"energy_spent", "-" + std::to_string(amount)}});
    return true;
}

void InventorySystem::addEnergy(int amount, eEnergyOperationType operation, const BValue::Map& details) {
    // Zero and negative amounts are dropped without a message to anyone.
    if (amount < 1) return;
    setEnergy(energy_ + amount, operation, false, details);
    tell(&InventorySystemListener::onInventorySystemAddEnergy, amount, getEnergy());
}

// Opens either the plain window or the starter pack offer. The offer is tried only when it is due,
// and if it does not run the plain window opens after all.
void InventorySystem::showNotEnoughEnergyNotify(int needed) {
    SOffersManager& offers = SOffersManager::getInstance();
    const std::string offerID = offers.getStarterPackOfferID();
    // The offers may be unknown, or have to wait.
    if (!isStarterPackDue() || !offers.runOfferManually(offerID)) return GuiManager::getInstance().addOpenWindowsSimultaneouslyAction({{"WND_NO_ENERGY", needed}});

    offers.notifyOfferShown();
    MetricEventsManager::getInstance().reportEvent(eMetricType::SPECIAL_OFFER_AUTO_OPEN, {{"offer_id", offerID}});
    PlayerProfile::getInstance().setIntToTag("PLAYER", "NO_EN_WINDOW_SHOWN_COUNTER", 0);
    // The needed amount goes along with the offer's window, under the name of the window it
    // replaces.
    const BValue::Map params = {{"WND_NO_ENERGY", needed}, {"window_node_name", "start_window"}};
    GuiManager::getInstance().addOpenWindowsSimultaneouslyAction({{"WND_SPECIAL_OFFER", params}});
}

// --- The energy bank

bool InventorySystem::isEnergyBankFilling() const {
    return !isEnergySpentCounterFrozen() && PlayerProfile::getInstance().getBoolFromTag("STATIC_VAR", "ENERGY_BANK_UNLOCK", false);
}

// The reward is a price table entry like any other; if that is 0, addEnergy() gives nothing.
void InventorySystem::receiveEnergyBankReward() {
    addEnergy(getEnergyConsumptionByType(eEnergyOperationType::ENERGY_BANK_REWARD), eEnergyOperationType::ENERGY_BANK_REWARD);
}

float InventorySystem::getEnergySpent() const {
    const BValue spent = PlayerProfile::getInstance().getMonitoringVariable("ENERGY_SPENT", BValue::Null);
    // Both kinds of number are accepted, since a reset writes a plain 0 while spending adds
    // fractions.
    return spent.checkType(BValue::INT) || spent.checkType(BValue::FLOAT) ? spent.getFloat() : 0;
}

bool InventorySystem::isEnergySpentCounterFrozen() const { return PlayerProfile::getInstance().getBoolFromTag("PLAYER", "ENERGY_SPENT_FREEZE", false); }

void InventorySystem::setEnergySpentCounterFrozen(bool frozen) { PlayerProfile::getInstance().setBoolToTag("PLAYER", "ENERGY_SPENT_FREEZE", frozen); }

void InventorySystem::resetEnergySpent() { PlayerProfile::getInstance().setMonitoringVariable("ENERGY_SPENT", 0, BValue::Map{{"reset_value", true}}); }
