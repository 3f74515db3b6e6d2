#include "Classes/Director/GameDirector.h"

#include "Classes/Data/StoryJumpInfo.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Server/Point.h"
#include "Classes/Server/ServerCommunicator.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"

#include <algorithm>

namespace {

// The inventory takes the point off the server's list itself, together with the change.
const struct ResourcePoint {
    std::string_view type;
    void (*give)(InventorySystem& inventory, int amount);
    bool needsSomething = false;
} resourcePoints[] = {
    {"energy", [](InventorySystem& i, int n) { i.addEnergy(n, eEnergyOperationType::RECEIVED_FROM_POINT); }, true},
    {"RedeemPromoEnergy", [](InventorySystem& i, int n) { i.addEnergy(n, eEnergyOperationType::REDEEM_PROMO_ENERGY); }, true},
    {"energy_set", [](InventorySystem& i, int n) { i.setEnergy(n, eEnergyOperationType::SET_FROM_POINT); }},
    {"hints_set", [](InventorySystem& i, int n) { i.setHintsAmount(n, eHintsOperationType::RECEIVED_FROM_POINT); }},
    {"shards_set", [](InventorySystem& i, int n) { i.setShards(n, eShardsOperationType::RECEIVED_FROM_POINT); }},
    {"time_booster_set", [](InventorySystem& i, int n) { i.setTimeBoosters(n, eTimeBoosterOperationType::RECEIVED_FROM_POINT); }},
    {"tickets_set", [](InventorySystem& i, int n) { i.setMemoryTickets(n, eMemoryTicketOperationType::RECEIVED_FROM_POINT); }},
    {"memory_keys_set", [](InventorySystem& i, int n) { i.setMemoryKeys(n, eMemoryKeysOperationType::RECEIVED_FROM_POINT); }},
    {"add_time_booster", [](InventorySystem& i, int n) { i.addTimeBooster(n, eTimeBoosterOperationType::RECEIVED_FROM_POINT); }},
    {"add_memory_keys", [](InventorySystem& i, int n) { i.addMemoryKeys(n, eMemoryKeysOperationType::RECEIVED_FROM_POINT); }},
    {"add_pr_exp", [](InventorySystem& i, int n) { i.addExpByPoint(n); }},
};

constexpr std::string_view adPoints[] = {"ad_hint_reward", "ad_energy_reward", "watch_third_hint_ad", "watch_second_hint_ad"};
constexpr std::string_view offerPoints[] = {"120", "swid_reward", "video_reward", "spent_energy_set", "zuq_crp_r1_taken"};

} // namespace

void GameDirector::startProcessPoints() {
    if (communicator_) communicator_->startProcessPoints();
}

void GameDirector::processInitPoint(const sPoint& point) {
    if (std::ranges::count(adPoints, point.type)) AdsManager::getInstance().processInitPoint(point);
}

void GameDirector::processPoint(const sPoint& point) {
    constexpr std::string_view seedPrefix = "seed-";
    const bool isText = point.value.checkType(BValue::STRING);
    const auto* resource = std::ranges::find(resourcePoints, point.type, &ResourcePoint::type);
    if (resource != std::end(resourcePoints) && (isText || point.value.checkType(BValue::INT))) {
        const int amount = point.value.getInt();
        if (amount > 0 || !resource->needsSomething) return resource->give(InventorySystem::getInstance(), amount);
    }
    if (point.type == "chp" && isText && isStoryJumpStringValid(point.value.getString())) return processStoryJumpPoint(point);
    if (std::ranges::count(adPoints, point.type) || std::ranges::count(offerPoints, point.type)) return AdsManager::getInstance().processPoint(point);
    if (point.type.starts_with(seedPrefix)) BGameManager::getInstance()->getProfileManager()->setString("HO_seed", point.type.substr(seedPrefix.size()));
    communicator_->removePoint(point.id);
}

void GameDirector::processStoryJumpPoint(const sPoint& point) {
    closeSession();
    const bool leavesMemory = MemoriesManager::getInstance().isCurrentlyInMemories();
    communicator_->applyStoryJump(getStoryJumpInfoFromString(point.value.getString(), '@', false), [this, leavesMemory, id = point.id](bool done) {
        if (done) return communicator_->removePoint(id);
        // The point stays with the server, for the next start.
        if (leavesMemory) {
            reloadProgress(true);
            MemoriesManager::returnHudToStory();
        }
        if (gameScene_) openLastVisitedStoryScene();
    });
}
