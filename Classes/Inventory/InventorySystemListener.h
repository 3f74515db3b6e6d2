#pragma once

#include "engine/core/Geometry.h"

#include <map>
#include <string>

// Hears of every change to what the player owns, after it has happened.
class InventorySystemListener {
public:
    // --- Items. Points are in the world: where the item was taken.
    virtual void onInventorySystemAddItem(const std::string& itemID, int count, const engine::Vec2& startPoint) {}
    virtual void onInventorySystemAddSeveralItems(const std::map<std::string, engine::Vec2>& items) {}
    virtual void onInventorySystemRemoveItem(const std::string& itemID) {}
    virtual void onInventorySystemNotPaidUseItem(const std::string& itemID) {}
    // A received item was taken, but the game ended before it had landed.
    virtual void onRestoreUnhandledItemCallbacks(const std::string& itemID) {}

    // --- Energy
    virtual void onInventorySystemSetEnergy(int energy) {}
    virtual void onInventorySystemAddEnergy(int added, int energy) {}
    virtual void onInventorySystemUseEnergy(int used, int energy) {}
    virtual void onInventorySystemEnergyRestoreStarted() {}
    virtual void onInventorySystemUpdateEnergyRestoreRemainTime(int seconds) {}
    virtual void onInventorySystemEnergyRestoreStopped() {}
    virtual void onInventorySystemEnergyRestored(int restored) {}
    virtual void onCutSceneNotPaid(const std::string& cutsceneID) {}
    virtual void onMGNotPaid(const std::string& minigameID) {}
    virtual void onEnergyCheckFailed() {}

    // --- Hints
    virtual void onInventorySystemHintReloadStart() {}
    // From 100 down to 0, which is the end of the reload.
    virtual void onInventorySystemHintReloadRemainPercent(float percent) {}
    virtual void onInventorySyetemHintReloadFinish() {} // never told
    virtual void onInventorySystemSetHintsAmount(int hints) {}
    virtual void onInventorySystemAddHints(int added, int hints) {}

    // --- What the memories are played with. Changes are negative where something was spent.
    virtual void onInventorySystemSetShards(int shards, int previous) {}
    virtual void onInventorySystemPurchaseMemoryAct(const std::string& memoryID, const std::string& actID) {}
    virtual void onInventorySystemAddTimeBooster(int change, int timeBoosters) {}
    virtual void onInventorySystemTimeBoosterUsed(int timeBoosters) {}
    virtual void onInventorySystemTimeBoosterReloaded() {}
    virtual void onInventorySystemAddMemoryKeys(int change, int keys) {}
    virtual void onInventorySystemAddMemoryTickets(int change, int tickets) {}
    virtual void onInventorySystemUpdateTicketRestoreRemainTime() {}
    virtual void onInventorySystemProgressExpChanged() {}
    virtual void onInventorySystemMemoriesLevelChanged(int level) {}

protected:
    ~InventorySystemListener() = default;
};
