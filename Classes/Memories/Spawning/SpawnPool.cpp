/*
 * Keeps the items that rounds may draw from, with weights that fall when an item comes up and
 * recover while it stays away. The config fills the full list, and a level picks the current one
 * from it, on which all weights change. During a spawn each placed item is reported by itself, and
 * one closing call lets the others recover, picks the items to repeat and saves. The repeating
 * queue lives in the player's profile, the weights in the device's storage.
 */
#include "Classes/Memories/Spawning/SpawnPool.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <numeric>

namespace {

// Only the first eight placements of a round, 0 to 7, can be given to a repeated item.
constexpr int repeatingPositions = 8;

const JsonFields<sSpawnPoolItemInfo> itemFields = {{"name", &sSpawnPoolItemInfo::name}, {"save_id", &sSpawnPoolItemInfo::saveId},
                                                   {"weight_plus", &sSpawnPoolItemInfo::weightPlus}};

BProfileManager& device() { return *BGameManager::getInstance()->getProfileManager(); }
BValue savedList(const std::string& key) { return PlayerProfile::getInstance().getValueFromTag("PLAYER", key, BValue::Null); }
template <class List> void saveList(const std::string& key, const List& list) {
    PlayerProfile::getInstance().setValueToTag("PLAYER", key, BValue::Vector(list.begin(), list.end()));
}

void appendRecord(const std::string& key, const std::string& record) {
    std::vector<std::string> records = textsOf(savedList(key));
    records.push_back(record);
    saveList(key, records);
}

// Without a record the device's value stays as it is, and the caller learns of it by the false.
bool applyLastRecord(const std::string& key, const std::string& deviceKey) {
    const std::vector<std::string> records = textsOf(savedList(key));
    if (!records.empty()) device().setString(deviceKey, records.back());
    return !records.empty();
}

// No two side by side, as long as there are others.
std::vector<int> pickPositions(size_t count) {
    std::vector<int> picked, open(repeatingPositions), neighbours;
    std::iota(open.begin(), open.end(), 0);
    while (picked.size() < std::min<size_t>(count, repeatingPositions)) {
        // Once only neighbours are left, they become the open ones. The count is capped at eight,
        // so there is a position to pick on every pass.
        if (open.empty()) open.swap(neighbours);
        const int position = picked.emplace_back(open[engine::randomInt(0, static_cast<int>(open.size()) - 1)]);
        // Picking 3 sets 2 and 4 aside and leaves 0, 1, 5, 6 and 7. Positions that are out of
        // range or gone already aren't erased, so none is set aside twice.
        for (const int beside : {position - 1, position + 1})
            if (std::erase(open, beside)) neighbours.push_back(beside);
        std::erase(open, position);
    }
    return picked;
}

} // namespace

void SpawnPool::parseConfig(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);
    if (const rapidjson::Value* items = memberOf(config, "searchable_items_list"); items && items->IsArray())
        for (const rapidjson::Value& json : items->GetArray()) {
            if (!json.IsObject()) continue;
            readJson(json, fullSpawnPool_.emplace_back(), itemFields);
            readSpawnWeight(json, fullSpawnPool_.back());
        }

    BValue::Map namesByLevel;
    if (const rapidjson::Value* levels = memberOf(config, "level_unlock")) readJson(*levels, namesByLevel);
    // A name listed under several levels keeps the highest. Names that aren't in the list are
    // passed over, and items without a level stay at 0.
    for (const auto& [level, names] : namesByLevel)
        for (const std::string& name : textsOf(names))
            if (const auto item = std::ranges::find(fullSpawnPool_, name, &sSpawnPoolItemInfo::name); item != fullSpawnPool_.end())
                item->levelUnlock = std::max(item->levelUnlock, engine::toInt(level));
    // fillCurrentSpawnPool searches by level and needs this order.
    std::ranges::sort(fullSpawnPool_, {}, [](const sSpawnPoolItemInfo& item) { return std::tie(item.levelUnlock, item.name); });
}

void readSpawnWeight(const rapidjson::Value& json, sSpawnWeight& weight) {
    static const JsonFields<sSpawnWeight> fields{{"weight", &sSpawnWeight::weight}, {"weight_delta", &sSpawnWeight::weightDelta},
                                                 {"time_to_reset", &sSpawnWeight::timeToReset}};
    readJson(json, weight, fields);
    // Without this a freshly read item would start at 0, not at its full weight.
    weight.currentWeight = weight.weight;
}

void SpawnPool::fillCurrentSpawnPool(int level) {
    // With items of the levels 0, 1, 3 and 5, level 3 takes the first three. They are copies, so
    // the full list keeps its weights, but pointers from find end here.
    currentSpawnPool_.assign(fullSpawnPool_.begin(), std::ranges::upper_bound(fullSpawnPool_, level, {}, &sSpawnPoolItemInfo::levelUnlock));
    loadSpawnPoolProgress();
}

const sSpawnPoolItemInfo* SpawnPool::find(const std::string& name) const {
    const auto found = std::ranges::find(currentSpawnPool_, name, &sSpawnPoolItemInfo::name);
    return found != currentSpawnPool_.end() ? &*found : nullptr;
}

bool SpawnPool::isItemFromRepeatingPool(const std::string& name) const { return std::ranges::count(repeatingItems_, name) > 0; }
bool SpawnPool::isRepeatingPosition(int position) const { return std::ranges::count(repeatingItemPositions_, position) > 0; }

// --- A spawn

void SpawnPool::onHOObjectSpawned(const std::string& name, int position) {
    // Positions are stored from 0 and arrive from 1, hence the step back.
    if (!repeatingItems_.empty() && repeatingItems_.front() == name && isRepeatingPosition(position - 1)) {
        spawnedRepeatingItems_.push_back(name);
        dropNextRepeatingItem();
    }
    const auto item = std::ranges::find(currentSpawnPool_, name, &sSpawnPoolItemInfo::name);
    if (item == currentSpawnPool_.end()) return;
    item->missedSessions = 0;
    // Never below 1, so the item can still be drawn: 4 with a delta of 6 gives 1, not -2.
    item->currentWeight = std::max(item->currentWeight - item->weightDelta, 1);
}

void SpawnPool::onHOObjectsSpawned(const Names& drawn, int repeatCount) {
    for (sSpawnPoolItemInfo& item : currentSpawnPool_) {
        if (std::ranges::count(drawn, item.name)) continue;
        // With a weight of 10, a weightPlus of 2 and a timeToReset of 3, an item at 1 goes to 3,
        // to 5, and on the third missed round straight to 10.
        if (++item.missedSessions >= item.timeToReset) {
            item.missedSessions = 0;
            item.currentWeight = item.weight;
        }
        if (item.currentWeight < item.weight) item.currentWeight += item.weightPlus;
    }
    chooseAndSaveRepeatingItems(drawn, repeatCount);
    saveSpawnPoolProgress();
}

// Nothing comes a third time.
void SpawnPool::chooseAndSaveRepeatingItems(Names names, int count) {
    std::erase_if(names, [this](const std::string& name) { return std::ranges::count(spawnedRepeatingItems_, name) > 0; });
    // The fixed seed gives the same names the same order each time. The positions come from
    // another generator and do vary.
    std::ranges::shuffle(names, std::minstd_rand(1));
    // A negative count is raised to 0 first, since it would turn into a huge unsigned number. The
    // size has to be read before the names are moved away.
    repeatingItemPositions_ = pickPositions(std::min<size_t>(names.size(), std::max(count, 0)));
    // All names are kept, even if there are fewer positions. The spare ones step in when an
    // earlier name has no place in the next zone.
    repeatingItems_ = std::move(names);
    saveList("SPAWN_REPEAT_ITEMS", repeatingItems_);
    saveList("SPAWN_REPEAT_POS", repeatingItemPositions_);
}

void SpawnPool::loadSpawnPoolProgress() {
    repeatingItems_ = textsOf(savedList("SPAWN_REPEAT_ITEMS"));
    repeatingItemPositions_.clear();
    // Entries that aren't simple values are skipped.
    for (const BValue& position : elementsOf(savedList("SPAWN_REPEAT_POS")))
        if (position.isSimpleType()) repeatingItemPositions_.push_back(position.getInt());
}

// --- Records

void SpawnPool::saveSpawnPoolProgress() const {
    // One record per item, such as "ab|4|0|@": its save id, its current weight and the rounds it
    // has missed.
    std::string text;
    for (const sSpawnPoolItemInfo& item : currentSpawnPool_)
        text += item.saveId + "|" + std::to_string(item.currentWeight) + "|" + std::to_string(item.missedSessions) + "|@";
    device().setString("MEM_SPAWN_POOL", text);
    device().flushData();
}

// Sets the weights aside as last saved. It must run before a spawn saves new ones, or
// saveCurrentWeights would record the state after the round.
void SpawnPool::presaveSpawnPool() { device().setString("MEM_SPAWN_POOL_PRE", device().getString("MEM_SPAWN_POOL", "")); }
void SpawnPool::saveCurrentSpawnSeed(const std::string& seed) { appendRecord("SPAWN_SEED", seed); }
void SpawnPool::saveCurrentWeights() { appendRecord("SPAWN_WEIGHTS", device().getString("MEM_SPAWN_POOL_PRE", "")); }
void SpawnPool::applyLastSeed() { applyLastRecord("SPAWN_SEED", "HO_seed"); }

void SpawnPool::applyLastWeights() {
    // Reads back only the repeating queue. The weights of the current pool stay as they are.
    if (applyLastRecord("SPAWN_WEIGHTS", "MEM_SPAWN_POOL")) loadSpawnPoolProgress();
}
