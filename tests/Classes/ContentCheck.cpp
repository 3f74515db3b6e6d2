#include "tests/Classes/ContentCheck.h"

#include "Classes/Data/JsonFields.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <utility>

namespace {

using Exists = bool (*)(const DataManager& data, const std::string& id);

const BStringManager& strings() { return *BGameManager::getInstance()->getStringManager(); }
const BResourceManager& resources() { return *BGameManager::getInstance()->getResourceManager(); }

bool text(const DataManager&, const std::string& id) { return strings().getStringsMap().contains(id); }
// A cloth's path is that of two files, without their endings.
bool resource(const DataManager&, const std::string& id) { return resources().isResIDFileExists(id) || engine::Files::get().exists(resources().getResPath(id) + ".vao"); }
bool label(const DataManager& data, const std::string& id) {
    const sLabelConfig* config = strings().getLabelConfig(id);
    return config && text(data, config->stringId) && resource(data, config->fontId);
}
bool view(const DataManager&, const std::string& id) { return BGameManager::getInstance()->getBGDManager()->getViewInfo(id); }
bool scene(const DataManager& data, const std::string& id) { return data.getSceneInfo(id); }
bool item(const DataManager& data, const std::string& id) { return data.getItemInfo(id); }
bool character(const DataManager& data, const std::string& id) { return data.getCharacterAvatarInfo(id); }
bool dialog(const DataManager& data, const std::string& id) { return data.getDialogInfo(id); }
bool chapter(const DataManager& data, const std::string& id) { return data.getStoryJumpsInfos().contains(id); }
bool gamePart(const DataManager& data, const std::string& id) { return data.getGamePartInfo(id); }
bool worldState(const DataManager& data, const std::string& id) { return data.getWorldStateInfo(id); }

// What a key's value names, or each of a list.
const std::map<std::string, Exists> references = {
    {"name_id", text}, {"scene_name_id", text}, {"info_header_id", text}, {"info_description_id", text},
    {"idle_bbt", text}, {"bbt_id", text}, {"label_day_of_week", text}, {"label_times_of_day", text},
    {"label_act_start", text}, {"label_act_end", text},
    {"lc_id", label}, {"view_id", view}, {"core_view_id", view},
    {"res_id", resource}, {"pack_id", resource}, {"photo_id", resource}, {"received_photo_id", resource},
    {"scene_id", scene}, {"start_scene", scene}, {"mg_id", scene},
    {"items_inv", item}, {"reward_item_id", item}, {"idle_dlg", dialog}, {"story_dlg", dialog},
    {"switcher", chapter}, {"game_part", gamePart}, {"world_state", worldState},
};

// Keys whose members' names are ids.
const std::map<std::string, Exists> tables = {
    {"scenes_states", scene}, {"scenes_modes", scene}, {"opened_state_switchers", scene},
    {"characters_states", character}, {"chars_states", character},
};

Exists meaningOf(const std::string& key) {
    const auto found = references.find(key);
    if (found != references.end()) return found->second;
    if (key.ends_with("photo_str_id")) return resource;
    return key.ends_with("str_id") ? text : nullptr;
}

} // namespace

void ContentCheck::checkFile(const std::string& path) {
    const std::string outer = std::exchange(file_, path);
    const rapidjson::Document file = readJsonFile(path);
    if (file.IsNull()) complaints_.push_back(path + ": can't be read");
    walk(file);
    file_ = outer;
}

void ContentCheck::walk(const Json& json) {
    if (json.IsArray())
        for (const Json& element : json.GetArray()) walk(element);
    if (!json.IsObject()) return;
    if (const char* place = textOf(json, "scene_id")) checkMode(place, memberOf(json, "mode_id"));
    for (const auto& member : json.GetObject()) {
        const std::string key = nameOf(member);
        if (key == "tracks") continue; // their texts are names of actions
        checkMember(key, member.value);
        walk(member.value);
    }
}

void ContentCheck::checkMember(const std::string& key, const Json& value) {
    if (const auto table = tables.find(key); table != tables.end() && value.IsObject()) {
        for (const auto& member : value.GetObject()) {
            const std::string id = nameOf(member);
            if (!table->second(data_, id)) complain(key, id);
            if (key == "scenes_modes") checkMode(id, &member.value);
            if (key == "scenes_states") checkMode(id, memberOf(member.value, "mode"));
            if (key == "scenes_states" && member.value.IsArray())
                for (const Json& state : member.value.GetArray()) checkMode(id, memberOf(state, "mode"));
        }
    }

    if (key == "game_parts_switchers" && value.IsObject())
        for (const auto& part : value.GetObject()) checkStart(nameOf(part), textOf(part.value, "start_chapter"));

    const Exists exists = meaningOf(key);
    std::vector<std::string> ids;
    if (value.IsString()) ids = {value.GetString()};
    else readJson(value, ids);
    for (std::string id : ids) {
        if (id.starts_with("-")) id.erase(0, 1);
        if (!exists || id.empty() || (key == "pack_id" && id.find("_PACK_") != std::string::npos)) continue;
        if (!exists(data_, id)) complain(key, id);
    }
}

void ContentCheck::checkMode(const std::string& place, const Json* mode) {
    const sSceneInfo* info = data_.getSceneInfo(place);
    if (info && mode && mode->IsString() && !info->modes.contains(mode->GetString())) complain(place + "'s mode", mode->GetString());
}

// A chapter of another game part would take the player there.
void ContentCheck::checkStart(const std::string& gamePart, const char* chapter) {
    const sStoryJumpInfo* jump = chapter ? data_.getStoryJumpInfo(chapter) : nullptr;
    if (chapter && (!jump || jump->gamePart != gamePart)) complain(gamePart + "'s start_chapter", chapter);
}

void ContentCheck::checkRecords() {
    for (const auto& [id, hidden] : data_.getScenesInfos()) {
        file_ = "scene " + id;
        for (const auto& [mode, info] : hidden.modes)
            for (const auto& point : info.attentionPoints)
                for (const auto& action : point.actions)
                    if (!(action.type == SAT_DIALOG ? dialog : action.type == SAT_PHOTO ? resource : text)(data_, action.id)) complain(point.id, action.id);
        const sHiddenInfo* objects = data_.getHiddenInfo(id);
        if (!objects) continue;
        for (const auto& [mode, info] : objects->templates) {
            std::vector<std::string> all = info.objects;
            std::erase_if(all, [&](const std::string& name) { return std::ranges::count(info.objectsSets, name, &sTemplateHOSet::name) > 0; });
            all.insert(all.end(), info.trashObjects.begin(), info.trashObjects.end());
            for (const auto& set : info.objectsSets) all.insert(all.end(), set.objects.begin(), set.objects.end());
            for (const std::string& object : all)
                if (!objects->objects.contains(object)) complain(mode, object);
        }
    }
    for (const auto& [id, info] : data_.getItemInfosMap()) {
        file_ = "item " + id;
        checkFrame(info.texInfo.at("pack_id").getString(), info.texInfo.at("frame_id").getString());
    }
    for (const auto& [id, info] : data_.getCharacterAvatarInfos()) {
        file_ = "character " + id;
        checkFrame(info.packID, info.bodyFrameID);
        for (const auto& [emotion, frame] : info.emotionFrames) checkFrame(info.packID, frame);
    }
    for (const auto& [id, info] : data_.getDialogsInfos()) {
        file_ = info.path;
        for (const auto& [number, speech] : info.speeches)
            if (!character(data_, speech.characterID)) complain("char_id", speech.characterID);
    }
}

void ContentCheck::checkFrame(const std::string& pack, const std::string& frame) {
    const engine::Value content = engine::Files::get().readPropertyList(resources().getResPath(pack));
    if (!content["frames"].asMap().contains(frame)) complain(pack, frame);
}

void ContentCheck::complain(const std::string& key, const std::string& id) {
    complaints_.push_back(file_ + ": " + key + " names \"" + id + "\", which isn't there");
}
