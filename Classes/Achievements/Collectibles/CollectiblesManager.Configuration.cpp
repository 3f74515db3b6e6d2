#include "Classes/Achievements/Collectibles/CollectiblesManager.h"

#include "Classes/Achievements/Collectibles/CollectibleHintsService.h"
#include "Classes/Data/JsonFields.h"
#include "Classes/Hints/HintsManager.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace {

using Json = rapidjson::Value;

void readFlyAnimMode(const Json& json, sCollectibleInfo& collectible) {
    const std::string mode = BJsonHelper::getText(json);
    collectible.flyAnimMode = mode == "BEFORE_TAKE_ANIM" ? CFM_BEFORE_TAKE_ANIM : mode == "ON_SPINE_EVENT" ? CFM_ON_SPINE_EVENT : CFM_AFTER_TAKE_ANIM;
}

const JsonFields<sCollectibleInfo> collectibleFields = {
    {"collectible_id", &sCollectibleInfo::id},
    {"location_id", &sCollectibleInfo::locationID},
    {"cu_id", &sCollectibleInfo::closeupID},
    {"gatherable_at_start", &sCollectibleInfo::gatherableAtStart},
    {"start_condition", &sCollectibleInfo::startCondition},
    {"finish_condition", &sCollectibleInfo::finishCondition},
    {"storypoint_before_take_anim", &sCollectibleInfo::storyPointBeforeTakeAnim},
    {"storypoint_after_take_anim", &sCollectibleInfo::storyPointAfterTakeAnim},
    {"auto_enable_cu", &sCollectibleInfo::autoEnableCloseup},
    {"close_cu_delay", &sCollectibleInfo::closeCloseupDelay},
    {"fly_anim_mode", readFlyAnimMode},
    {"take_track_id", &sCollectibleInfo::takeTrackID},
    {"take_event_id", &sCollectibleInfo::takeEventID},
};

const JsonFields<sCollectionInfo> collectionFields = {
    {"pack_id", &sCollectionInfo::packID},
    {"mem_id", &sCollectionInfo::memoryID},
    {"title_str_id", &sCollectionInfo::titleStrID},
    {"description_str_id", &sCollectionInfo::descriptionStrID},
};

sHintInfo parseHintInfo(const Json& json, const std::string& locationID) {
    BValue::Map params;
    readJson(json, params);
    sHintInfo hint;
    if (const char* id = textOf(json, "hint_id")) hint.id = id;
    if (const char* type = textOf(json, "hint_type")) hint.type = HintsManager::getHintTypeFromStr(type);
    params.erase("hint_id");
    params.erase("hint_type");
    params.try_emplace("scene_id", locationID);
    hint.params = std::move(params);
    return hint;
}

void parseCollectible(const Json& json, const std::string& collectionID, sCollectibleInfo& collectible) {
    if (!json.IsObject()) return;
    collectible.collectionID = collectionID;
    readJson(json, collectible, collectibleFields);

    collectible.animSlotIDs.clear();
    if (const Json* slots = memberOf(json, "anim_slot_id")) readJson(*slots, collectible.animSlotIDs);
    if (const char* slot = textOf(json, "anim_slot_id")) collectible.animSlotIDs.emplace_back(slot);
    collectible.animSlotIDs.insert(collectible.animSlotIDs.begin(), engine::lowerCase(collectible.getFullIDUppercase()));

    const Json* hints = memberOf(json, "hints");
    if (!hints || !hints->IsArray()) return;
    collectible.hints.clear();
    for (const Json& hint : hints->GetArray()) collectible.hints.push_back(parseHintInfo(hint, collectible.locationID));
}

} // namespace

void CollectiblesManager::initWithCollectiblesConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const Json* entries = memberOf(file, "collections");
    if (!entries || !entries->IsObject()) return;
    for (const auto& member : entries->GetObject()) {
        if (!member.value.IsObject()) continue;
        sCollectionInfo& collection = collections_[nameOf(member)];
        collection.id = nameOf(member);
        readJson(member.value, collection, collectionFields);
        if (textOf(member.value, "pack_id")) {
            sCollectionsPackInfo& pack = packs_[collection.packID];
            pack.id = collection.packID;
            if (std::ranges::count(pack.collections, &collection) == 0) pack.collections.push_back(&collection);
        }

        const Json* collectibles = memberOf(member.value, "collectibles");
        if (!collectibles || !collectibles->IsArray()) continue;
        collection.collectibles.resize(collectibles->Size());
        for (rapidjson::SizeType i = 0; i < collectibles->Size(); ++i) parseCollectible((*collectibles)[i], collection.id, collection.collectibles[i]);
    }
}

void CollectiblesManager::parseLocationsLinks(const std::string& path) { hints_->parseLocationsLinks(path); }
