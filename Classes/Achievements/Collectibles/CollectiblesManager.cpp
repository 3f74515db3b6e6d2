#include "Classes/Achievements/Collectibles/CollectiblesManager.h"

#include "Classes/Achievements/Collectibles/CollectibleHintsService.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <functional>
#include <span>
#include <tuple>

using sessions::profile;
using sessions::story;
using sessions::storyGoal;

namespace {

const std::string saveTag = "COLLECTIBLES";

std::string packKey(const std::string& packID) { return packID + "@PACK"; }
std::string savedStateOfPack(const std::string& packID) { return profile().getStringFromTag(saveTag, packKey(packID), ""); }

bool isTaken(const sCollectibleInfo& collectible) { return collectible.state == COLLECTIBLE_TAKEN; }
bool isCollecting(const sCollectionInfo* collection) { return collection->state == COLLECTION_COLLECTING; }
bool isCollectingPack(const sCollectionsPackInfo* pack) { return pack && std::ranges::any_of(pack->collections, isCollecting); }

using metrics::report;

void reachOnce(const std::string& point) {
    if (!point.empty() && !story().isPointReached(point)) story().notifyStoryPointReached(point);
}

template <class Number> void readNumber(const BValue& saved, Number& number) {
    if (saved.checkType(BValue::INT)) number = static_cast<Number>(saved.getInt());
}

// Of the story, and then of the memories.
std::vector<std::string> unlockedPacksOfGamePart() {
    const sGamePartInfo* part = DataManager::getInstance().getGamePartInfo(profile().getCurrentGamePart());
    if (!part) return {};
    std::vector<std::string> packs = CollectiblesManager::getUnlockedPacks(part->storyCollectionsPacksOrder);
    std::ranges::copy(CollectiblesManager::getUnlockedPacks(part->memoriesCollectionsPacksOrder), std::back_inserter(packs));
    return packs;
}

// Where it stands in a list: the greatest comes first, and those of memories after others.
auto rankOf(const sCollectionInfo* collection) {
    int64_t headway = collection->stateOrder, latest = -1;
    if (isCollecting(collection)) {
        headway = std::ranges::count_if(collection->collectibles, isTaken);
        for (const sCollectibleInfo& collectible : collection->collectibles) latest = std::max<int64_t>(latest, collectible.takeOrder);
    }
    const int priority = collection->memoryID.empty() ? -1 : MemoriesManager::getInstance().getMemoryPriority(collection->memoryID);
    return std::tuple(collection->state, headway, latest, -priority, std::string_view(collection->id));
}

} // namespace

CollectiblesManager& CollectiblesManager::getInstance() {
    static auto* const instance = new CollectiblesManager; // outlives all who point to its records
    return *instance;
}

CollectiblesManager::CollectiblesManager() : hints_(std::make_unique<CollectibleHintsService>()) {}

CollectiblesManager::~CollectiblesManager() = default;

// --- Looking up

sCollectibleInfo* CollectiblesManager::getCollectibleInfo(const std::string& collectionID, const std::string& collectibleID) {
    return getCollectibleInfo(getCollectionInfo(collectionID), collectibleID);
}

sCollectibleInfo* CollectiblesManager::getCollectibleInfo(sCollectionInfo* collection, const std::string& collectibleID) {
    if (!collection) return nullptr;
    const auto found = std::ranges::find(collection->collectibles, collectibleID, &sCollectibleInfo::id);
    return found == collection->collectibles.end() ? nullptr : &*found;
}

std::vector<std::string> CollectiblesManager::getAllCUInLoc(const std::string& locationID, bool all) {
    std::vector<std::string> closeups;
    for (const auto& [id, collection] : collections_)
        for (const sCollectibleInfo& collectible : collection.collectibles)
            if (collectible.locationID == locationID && !collectible.closeupID.empty() && (all || isCollectibleCanBeTaken(id, collectible.id)))
                closeups.push_back(collectible.closeupID);
    return closeups;
}

std::string CollectiblesManager::getCollectionLocByCUID(const std::string& closeupID) const {
    const std::string name = engine::lowerCase(closeupID);
    for (const auto& [id, collection] : collections_)
        for (const sCollectibleInfo& collectible : collection.collectibles)
            if (collectible.closeupID == name) return collectible.locationID;
    return {};
}

CollectiblesManager::Collections CollectiblesManager::getSortedCollections(const std::vector<std::string>& packIDs) {
    Collections collections;
    for (const std::string& id : packIDs)
        if (const sCollectionsPackInfo* pack = getCollectionsPackInfo(id)) std::ranges::copy(pack->collections, std::back_inserter(collections));
    sortCollections(collections);
    return collections;
}

void CollectiblesManager::sortCollections(Collections& collections) const {
    std::ranges::sort(collections, std::greater(), rankOf);

    auto first = collections.end();
    if (tracked_) {
        first = std::ranges::find(collections, tracked_->collectionID, &sCollectionInfo::id);
    } else if (isExplorationModeOn() && !TutorialsSystem::getInstance().isTutorialCompleted("COLLECTIBLES_TRACK")) {
        // The tutorial, for which the list may be filled before it runs, begins on the terrace, and would like to show the way to another place.
        const auto liesOnTerrace = [](const sCollectibleInfo& collectible) { return !isTaken(collectible) && collectible.locationID == "TERRACE"; };
        first = std::ranges::find_if(collections, [&](const auto* each) { return isCollecting(each) && std::ranges::none_of(each->collectibles, liesOnTerrace); });
        if (first == collections.end()) first = std::ranges::find_if(collections, isCollecting);
    }
    if (first != collections.end()) std::rotate(collections.begin(), first, first + 1);
}

// --- Collecting

bool CollectiblesManager::isCollectibleCanBeTaken(const std::string& collectionID, const std::string& collectibleID) {
    sCollectionInfo* collection = getCollectionInfo(collectionID);
    const sCollectibleInfo* collectible = getCollectibleInfo(collection, collectibleID);
    if (!collectible || collectible->state != COLLECTIBLE_NOT_TAKEN || !isCollectionAvailableByOrder(collection->packID)) return false;
    if (!collectible->finishCondition.empty() && storyGoal(collectible->finishCondition).isReached()) return false;
    return collectible->startCondition.empty() || storyGoal(collectible->startCondition).isReached();
}

void CollectiblesManager::takeCollectible(sCollectibleInfo* collectible) {
    sCollectionInfo* collection = collectible ? getCollectionInfo(collectible->collectionID) : nullptr;
    if (!collection || collectible->state != COLLECTIBLE_NOT_TAKEN) return;
    collectible->state = COLLECTIBLE_TAKEN;
    collectible->takeOrder = profile().getTakenCollectiblesCount();
    profile().incrementTakenCollectiblesCount();
    lastTaken_ = collectible;

    const bool complete = std::ranges::all_of(collection->collectibles, isTaken);
    if (complete) onCollectionCollected(*collection);
    if (tracked_ && tracked_->collectionID == collection->id) {
        if (complete) track(nullptr), showTrackedCollection();
        else setCollectionTracked(collection->id);
    }
    saveCollectionState(*collection);
    report(eMetricType::COLLECTIBLES_COLLECT, {{"collection_id", collection->id}, {"collectible_id", collectible->id}, {"amount", 1}});
}

void CollectiblesManager::onCollectionCollected(sCollectionInfo& collection) {
    collection.state = COLLECTION_READY_FOR_CLAIM;
    collection.stateOrder = profile().getTakenCollectionsCount();
    collection.tracked = false;
    profile().incrementTakenCollectionsCount();

    const sCollectionsPackInfo* pack = getCollectionsPackInfo(collection.packID);
    if (!pack) return;
    if (profile().getCurrentCollectionsPack() != pack->id) profile().setCurrentCollectionsPack(pack->id);
    if (!isCollectingPack(pack)) savePackAsCollected(pack->id);
    report(eMetricType::COLLECTION_FINISHED, {{"collection_id", collection.id}});
}

bool CollectiblesManager::isThereAnyCollectionsToCollect() { return isCollectingPack(getCollectionsPackInfo(profile().getCurrentCollectionsPack())); }

bool CollectiblesManager::isCollectionReadyForClaim(const std::string& collectionID) {
    const sCollectionInfo* collection = getCollectionInfo(collectionID);
    return collection && collection->state == COLLECTION_READY_FOR_CLAIM;
}

bool CollectiblesManager::isThereAnyCollectionsReadyForClaim() const {
    return std::ranges::any_of(collections_, [](const auto& entry) { return entry.second.state == COLLECTION_READY_FOR_CLAIM; });
}

void CollectiblesManager::claimRewardForCollection(const std::string& collectionID) {
    if (!isCollectionReadyForClaim(collectionID)) return;
    sCollectionInfo& collection = *getCollectionInfo(collectionID);
    collection.state = COLLECTION_CLAIMED;
    collection.stateOrder = profile().getClaimedCollectionsCount();
    profile().incrementClaimedCollectionsCount();
    saveCollectionState(collection);

    InventorySystem& inventory = InventorySystem::getInstance();
    const int amount = inventory.getEnergyConsumptionByType(eEnergyOperationType::COLLECTIBLE_REWARD);
    inventory.addEnergy(amount, eEnergyOperationType::COLLECTIBLE_REWARD);
    report(eMetricType::COLLECTION_REWARD, {{"collection_id", collectionID}, {"resource_id", "ENERGY"}, {"amount", amount}});
}

// --- Packs

std::vector<std::string> CollectiblesManager::getUnlockedPacks(const std::vector<std::string>& order) {
    const auto running = std::ranges::find_if(order, [](const std::string& id) { return !story().isPointReached(getPackEndSP(id)); });
    return {order.begin(), running == order.end() ? running : running + 1};
}

bool CollectiblesManager::isCollectionAvailableByOrder(const std::string& packID) { return std::ranges::count(unlockedPacksOfGamePart(), packID) > 0; }

bool CollectiblesManager::isCollectionsPackClaimed(const std::string& packID) {
    const sCollectionsPackInfo* pack = getCollectionsPackInfo(packID);
    return !pack || std::ranges::all_of(pack->collections, [](const sCollectionInfo* collection) { return collection->state == COLLECTION_CLAIMED; });
}

void CollectiblesManager::determineCurrentCollectionsPack() {
    for (const std::string& id : unlockedPacksOfGamePart())
        if (!story().isPointReached(getPackEndSP(id))) return profile().setCurrentCollectionsPack(id);
}

sCollectionsPackInfo* CollectiblesManager::getNotFinalizedCollectedPack() {
    const std::string id = profile().getCurrentCollectionsPack();
    return story().isPointReached(getPackCollectedSP(id)) && !story().isPointReached(getPackEndSP(id)) ? getCollectionsPackInfo(id) : nullptr;
}

void CollectiblesManager::finalizeCurrentCollectedPack() {
    const sCollectionsPackInfo* pack = getNotFinalizedCollectedPack();
    if (!pack) return;
    savePackAsFinalized(pack->id);
    determineCurrentCollectionsPack();
}

void CollectiblesManager::savePackAsCollected(const std::string& packID) {
    story().notifyStoryPointReached(getPackCollectedSP(packID));
    profile().setStringToTag(saveTag, packKey(packID), "COLLECTED");
}

void CollectiblesManager::savePackAsFinalized(const std::string& packID) {
    story().notifyStoryPointReached(getPackEndSP(packID));
    profile().setStringToTag(saveTag, packKey(packID), "END");
}

void CollectiblesManager::onPlayerProfileGamePartSwitched(const std::string& gamePartID) {
    if (questsController_) questsController_->setExplorationModeState(gamePartID.find("EXPLORATION") != std::string::npos);
    determineCurrentCollectionsPack();
}

// --- Saving and loading

void CollectiblesManager::saveCollectionState(const sCollectionInfo& collection) {
    BValue::Map collectibles;
    for (const sCollectibleInfo& collectible : collection.collectibles)
        collectibles[collectible.id] = BValue::Map{{"state", static_cast<int>(collectible.state)}, {"state_order", collectible.takeOrder}};
    profile().saveCollectionState(collection.id, BValue::Map{{"state", static_cast<int>(collection.state)}, {"state_order", collection.stateOrder},
                                                             {"is_tracked", collection.tracked}, {"collectibles", collectibles}});
}

void CollectiblesManager::loadProgress() {
    // No sooner: the manager is made on the loading thread.
    profile().addPlayerProfileListener(this);
    TutorialsSystem::getInstance().addTutorialSystemListener(this);

    restorePacksProgress();
    for (auto& [id, collection] : collections_) {
        parseCollectionSaveData(collection, profile().getCollectionState(id));
        restoreCollectionProgress(collection);
    }
    determineCurrentCollectionsPack();
    tutorialState_ = static_cast<eCollectiblesHintsTutorialState>(profile().getIntFromTag(saveTag, "HINTS_TRL_STATE", CHTS_NONE));
    fixBrokenCollectibles();
}

void CollectiblesManager::resetProgress() {
    for (auto& [id, collection] : collections_) {
        collection.state = COLLECTION_COLLECTING;
        collection.stateOrder = -1;
        collection.tracked = false;
        for (sCollectibleInfo& collectible : collection.collectibles) {
            collectible.state = COLLECTIBLE_NOT_TAKEN;
            collectible.takeOrder = -1;
        }
    }
    track(nullptr);
}

void CollectiblesManager::parseCollectionSaveData(sCollectionInfo& collection, const BValue& saved) {
    if (!saved.isStringMap()) return;
    readNumber(saved.at("state"), collection.state);
    readNumber(saved.at("state_order"), collection.stateOrder);
    if (const BValue& tracked = saved.at("is_tracked"); tracked.checkType(BValue::BOOL) || tracked.checkType(BValue::INT)) collection.tracked = tracked.getBool();
    for (sCollectibleInfo& collectible : collection.collectibles) {
        const BValue& own = saved.at("collectibles").at(collectible.id);
        readNumber(own.at("state"), collectible.state);
        readNumber(own.at("state_order"), collectible.takeOrder);
    }

    const bool tracks = collection.tracked && isExplorationModeOn() && TutorialsSystem::getInstance().isTutorialCompleted("COLLECTIBLES_TRACK");
    sCollectibleInfo* nearest = tracks ? calculateNearestCollectible(collection.id) : nullptr;
    collection.tracked = nearest;
    if (nearest) track(nearest, true);
}

// The story line keeps its points by chapter, so what has been collected tells them anew.
void CollectiblesManager::restorePacksProgress() {
    for (const auto& [id, pack] : packs_) {
        const std::string state = savedStateOfPack(id);
        if (state == "COLLECTED" || state == "END") reachOnce(getPackCollectedSP(id));
        if (state == "END") reachOnce(getPackEndSP(id));
    }
}

void CollectiblesManager::restoreCollectionProgress(const sCollectionInfo& collection) {
    for (const sCollectibleInfo& collectible : collection.collectibles) {
        if (!isTaken(collectible)) continue;
        reachOnce(collectible.storyPointBeforeTakeAnim);
        reachOnce(collectible.storyPointAfterTakeAnim);
    }
}

// Some saves hold a pack as done though one of its collections isn't. It begins again, with all after it; once for each player.
void CollectiblesManager::fixBrokenCollectibles() {
    static const std::vector<std::string> order{"STORY_PACK_1", "EXPLORATION_PACK_1", "EXPLORATION_PACK_2", "EXPLORATION_PACK_3"};
    BValue group = profile().getValueFromTag("STR_LN", "EXPLORATION", BValue::Null);
    if (profile().getBoolFromTag("STATIC_VAR", "COL_FX", false) || !group.isStringMap()) return;
    const auto broken = std::ranges::find_if(order, [this](const std::string& id) {
        return isCollectingPack(getCollectionsPackInfo(id)) && (savedStateOfPack(id) == "COLLECTED" || savedStateOfPack(id) == "END");
    });
    if (broken == order.end()) return;

    profile().setCurrentCollectionsPack(*broken);
    BValue::Map& states = group.getValueMap();
    for (const std::string& id : std::span(broken, order.end())) {
        profile().setStringToTag(saveTag, packKey(id), "");
        if (states.contains(id)) states[id] = "";
    }
    profile().setValueToTag("STR_LN", "EXPLORATION", group);
    story().updateStoryPoints("EXPLORATION", states);
    profile().setBoolToTag("PLAYER", "NEW_COLLECTIBLES_MENU", false);
    if (story().isPointReached("STORY_PACK_1@END")) story().resetStoryPoint("STORY_PACK_1@END");
    profile().setBoolToTag("STATIC_VAR", "COL_FX", true);
    restorePacksProgress();
}
