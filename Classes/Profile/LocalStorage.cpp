#include "Classes/Profile/LocalStorage.h"

#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/value/BJsonHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/core/Log.h"

namespace {

const rapidjson::Value* dataOf(const rapidjson::Value& slot) {
    const rapidjson::Value* data = BGDManagerHelper::find(slot, "data");
    return data && data->IsObject() ? data : nullptr;
}

} // namespace

LocalStorage* LocalStorage::create() {
    auto* storage = new LocalStorage;
    storage->setSaveSlotCidState(false);
    return storage;
}

void LocalStorage::recalcSaveMetaData(Json& slot, Allocator& allocator) const {
    const Json* data = dataOf(slot);
    if (!data) return;
    Profile profile;
    for (const auto& entry : data->GetObject()) BJsonHelper::parseBValueFromJsonValue(entry.value, profile[BJsonHelper::getText(entry.name)]);
    const sSaveSlotMeta fresh = generateSaveSlotMeta();

    Json meta(rapidjson::kObjectType);
    meta.AddMember("sese", BJsonHelper::makeText(fresh.sese, allocator), allocator);
    meta.AddMember("cid", calculateProfileCid(fresh.seed, profile), allocator);
    while (slot.RemoveMember("meta")) {}
    slot.AddMember("meta", meta, allocator);
}

void LocalStorage::applySave(const Json& slot) {
    if (!dataOf(slot)) return engine::logError("[LocalStorage::applySave] a save without data");
    rapidjson::Document copy;
    copy.CopyFrom(slot, copy.GetAllocator());
    recalcSaveMetaData(copy, copy.GetAllocator());

    const std::string current = getCurrentSaveSlot();
    addSaveSlot("Player");
    setCurrentSaveSlot("Player");
    getCurrentSaveSlotProfile().clear();
    loadSaveSlotFromJson("Player", copy);
    setCurrentSaveSlot(current); // settings would go to the player's slot otherwise
    flushData();
}

void LocalStorage::getProfileSave(Json& slot, Allocator& allocator) {
    sSaveSlotMeta meta = generateSaveSlotMeta();
    meta.cid = calculateProfileCid(meta.seed, getCurrentSaveSlotProfile());
    saveSaveSlotToJsonValue(slot, getCurrentSaveSlotProfile(), meta, allocator);
}

const BProfileManager::Profile& LocalStorage::getTagData(const std::string& slot) {
    const std::string current = getCurrentSaveSlot();
    setCurrentSaveSlot(slot);
    const Profile& data = getCurrentSaveSlotProfile();
    setCurrentSaveSlot(current);
    return data;
}

void LocalStorage::parentSafelyFlushData() {
    const BConfiguration* configuration = BGameManager::getInstance()->getConfiguration();
    if (!configuration || !configuration->getDebugValue("DISABLE_FLUSH_DATA", false).getBool()) flushData();
}
