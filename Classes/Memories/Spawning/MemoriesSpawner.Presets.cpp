/*
 * Reads hand-made item lists from the configuration, grouped by the number of the round they are
 * for, and picks one by weight for the round about to be played. Choosing a preset lowers its
 * weight, and being passed over often enough restores it. The names in the chosen list are then
 * matched against the places on offer, and in the pairs mode reduced to twins.
 */
#include "Classes/Memories/Spawning/MemoriesSpawner.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Memories/MemoriesManager.h"
#include "engine/core/Random.h"

#include <algorithm>

namespace {

using Json = rapidjson::Value;

// A zone is known by its lowest template.
void readZone(const Json& json, sMemoriesPreset& preset) {
    if (!json.IsArray()) return;
    // Above every template number of the map, so the first id replaces it; an array without whole
    // numbers leaves a zone that matches nothing.
    preset.templateId = 100;
    for (const Json& id : json.GetArray())
        if (id.IsInt()) preset.templateId = std::min(preset.templateId, id.GetInt());
}

const JsonFields<sMemoriesPreset> presetFields = {
    {"templates", readZone},
    {"game_mode", jsonEnum(&sMemoriesPreset::gameMode, {{"silhouettes", HOM_MEM_SILHOUETTES}, {"pairs", HOM_MEM_PAIRS}})},
    {"modificator", jsonEnum(&sMemoriesPreset::modifier, {{"doubler", HOGM_DOUBLE_TIME}, {"mirror", HOGM_MIRROR}, {"sequence", HOGM_SEQUENCE}})},
    {"item_list", &sMemoriesPreset::itemList},
};

// Each with the first other of its kind; one that has none is left out.
SpawnPlaces inPairs(SpawnPlaces items) {
    SpawnPlaces pairs;
    for (auto item = items.begin(); item != items.end(); ++item) {
        const auto twin = std::ranges::find(item + 1, items.end(), item->name, &sHOSpawnInfo::name);
        if (twin == items.end()) continue;
        pairs.insert(pairs.end(), {*item, *twin});
        // The twin stands behind the current item, so erasing it leaves that iterator valid. Of
        // three with one name, the first two form a pair and the third is dropped.
        items.erase(twin);
    }
    return pairs;
}

} // namespace

void MemoriesSpawner::parsePresets(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);
    const Json* groups = memberOf(config, "searchable_items_list_presets");
    if (!groups || !groups->IsArray()) return;
    if (const Json* level = memberOf(config, "presets_disable_lvl")) readJson(*level, presetsDisableLevel_);
    for (const Json& group : groups->GetArray()) {
        const Json *round = memberOf(group, "playthrough"), *list = memberOf(group, "preset_list");
        if (!round || !round->IsInt() || !list || !list->IsObject()) continue;
        for (const auto& member : list->GetObject()) {
            if (!member.value.IsObject()) continue;
            // The entry for a round is made only together with its first preset, so a group found
            // later is not empty. Groups with the same round number add to one list.
            sMemoriesPreset& preset = presets_[round->GetInt()].emplace_back();
            preset.name = nameOf(member);
            readJson(member.value, preset, presetFields);
            readSpawnWeight(member.value, preset);
        }
    }
}

// Only for the very mode and modifier that the slot machine has drawn; empty where no preset applies.
SpawnPlaces MemoriesSpawner::runItemSpawningPresetted(const SpawnPlaces& places, eHOTemplateID id) {
    const MemoriesProgress& progress = memories_.getMemoriesProgress();
    // The count is of rounds already played, so the first round looks for group 1.
    const auto group = presets_.find(progress.getTotalHOPlayTime() + 1);
    if (group == presets_.end() || progress.getCurrentLevel() >= presetsDisableLevel_) return {};

    const eHOMode mode = GameDirector::getInstance().getCurrentHOMode();
    std::vector<int> weights;
    for (const sMemoriesPreset& preset : group->second) {
        // The whole list of modifiers is compared, so a round with two of them matches no preset.
        const bool applies = preset.templateId == id && preset.gameMode == mode && memories_.getCurrentHoModifiers() == std::vector{preset.modifier};
        weights.push_back(applies ? std::max(preset.currentWeight, 0) : 0);
    }
    // The distribution needs a weight above zero; returning here also leaves the weights and
    // missed counts as they were.
    if (std::ranges::max(weights) == 0) return {};
    const sMemoriesPreset& chosen = group->second[std::discrete_distribution(weights.begin(), weights.end())(engine::randomEngine())];

    for (sMemoriesPreset& preset : group->second) {
        // Presets that did not apply count as missed too. With a weight of 10, a delta of 4 and a
        // reset time of 2, being chosen leaves 6, and two misses in a row bring back 10.
        preset.missedSessions = &preset == &chosen ? 0 : preset.missedSessions + 1;
        if (&preset == &chosen) preset.currentWeight -= preset.weightDelta;
        else if (preset.missedSessions >= preset.timeToReset) preset.currentWeight = preset.weight;
    }
    SpawnPlaces items;
    // Keeps the order of the list and skips names that have no place here, so the result can be
    // shorter than the list or empty.
    for (const std::string& name : chosen.itemList)
        if (const auto place = std::ranges::find(places, name, &sHOSpawnInfo::id); place != places.end()) items.push_back(*place);
    return mode == HOM_MEM_PAIRS ? inPairs(std::move(items)) : items;
}
