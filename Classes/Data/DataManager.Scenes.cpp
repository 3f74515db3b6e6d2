/*
 * Turns scene description files into entries of scenes_. The tables pair JSON keys with record
 * members or with small readers for shapes that need extra handling, and the methods at the end
 * hand these tables to readJson. loadSingleSceneInfo finds or makes the entry for the file's
 * scene_id, fills its fields, then sends each mode through parseSingleSceneModeInfo, which sends
 * each attention point through parseAttentionPoint. Records are filled in place, so a second file
 * with the same id works on what the first one left. The scene's type adds one step before the
 * modes or after them.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "Classes/Data/JsonFields.h"

#include <algorithm>
#include <utility>

namespace {

using Json = rapidjson::Value;

// Searched in both directions. A type that isn't listed reads as ST_CUSTOM and is written as
// "CUSTOM", so a new type needs its row here to survive the way there and back.
constexpr std::pair<std::string_view, eSceneType> sceneTypes[] = {{"LC", ST_LOCATION}, {"MG", ST_MINIGAME}, {"HO", ST_HIDDEN}};

// One content pack, or several.
auto groups(std::vector<std::string> sSceneModeInfo::*member) {
    // A plain string becomes a list of one and replaces what the member held: "base" gives
    // {"base"}. The singular and the plural key in modeFields lead to the same member, so either
    // spelling may carry either shape.
    return [member](const Json& json, sSceneModeInfo& mode) {
        if (json.IsString()) mode.*member = {json.GetString()};
        else readJson(json, mode.*member);
    };
}

// Keeps the places of the array: the list gets its size first, and element i of the JSON goes to
// entry i. An element that isn't a string map leaves its entry as it was, so on a first read three
// elements with a number in the middle give three entries, the second of them empty.
void readSwitchPoints(const Json& json, sSceneModeInfo& mode) {
    if (!json.IsArray()) return;
    mode.ambientSwitchPoints.resize(json.Size());
    for (size_t i = 0; i < mode.ambientSwitchPoints.size(); ++i) {
        BValue point;
        readJson(json[static_cast<rapidjson::SizeType>(i)], point);
        if (point.isStringMap()) mode.ambientSwitchPoints[i] = point.getValueMap();
    }
}

// A template because two record types have a member of this enum; both take the same two words.
template <class Record> auto arrowAction(eTeleportArrowAction Record::*member) {
    return jsonEnum(member, {{"SHOW", TAA_SHOW}, {"HIDE", TAA_HIDE}});
}

// Filled straight into the mode, not into a record of its own. The first key shares its member
// with "ambient" in modeFields.
const JsonFields<sSceneModeInfo> ambientRules = {
    {"defalult_abmient", &sSceneModeInfo::ambient},
    {"switch_points", readSwitchPoints},
};

const JsonFields<sCUCachedNodeInfo> cachedNodeFields = {
    {"cu_name", &sCUCachedNodeInfo::closeupName},
    {"node_name", &sCUCachedNodeInfo::nodeName},
    {"paused", &sCUCachedNodeInfo::paused},
};

// "touchable" goes by way of BValue, so getBool decides what counts as true.
const JsonFields<sCharacterLogicState> characterStateFields = {
    {"idle_bbt", &sCharacterLogicState::idleBlackBarText},
    {"idle_dlg", &sCharacterLogicState::idleDialog},
    {"story_dlg", &sCharacterLogicState::storyDialog},
    {"touchable", [](const Json& json, sCharacterLogicState& state) {
         BValue touchable;
         readJson(json, touchable);
         state.touchable = touchable.getBool();
     }},
    {"cached", &sCharacterLogicState::cached},
};

const JsonFields<sSceneStoryPointAlignment> alignmentFields = {
    {"percent", [](const Json& json, sSceneStoryPointAlignment& alignment) { alignment.percent = valueFrom(json).getFloat(); }},
    {"enable_condition", &sSceneStoryPointAlignment::enableCondition},
    {"disable_condition", &sSceneStoryPointAlignment::disableCondition},
};

const JsonFields<sTeleportLockAnimTriger> lockTrigerFields = {
    {"id", &sTeleportLockAnimTriger::id},
    {"anim_type", jsonEnum(&sTeleportLockAnimTriger::animType, {{"LOCK", TLA_LOCK}, {"UNLOCK", TLA_UNLOCK}})},
    {"teleport_arrow_action", arrowAction(&sTeleportLockAnimTriger::arrowAction)},
    {"start_condition", &sTeleportLockAnimTriger::startCondition},
    {"finish_condition", &sTeleportLockAnimTriger::finishCondition},
};

const JsonFields<sTeleportArrowVisibilitySwitcherInfo> arrowSwitcherFields = {
    {"id", &sTeleportArrowVisibilitySwitcherInfo::id},
    {"action_type", arrowAction(&sTeleportArrowVisibilitySwitcherInfo::actionType)},
    {"activate_condition", &sTeleportArrowVisibilitySwitcherInfo::activateCondition},
};

void readCharactersStates(const Json& json, sSceneModeInfo& mode) {
    if (!json.IsObject()) return;
    for (const auto& character : json.GetObject()) {
        if (!character.value.IsObject()) continue;
        // The entry is made before its states are looked at, so a character with an empty object
        // still appears in charactersStates. A character whose value isn't an object gets no
        // entry.
        auto& states = mode.charactersStates[nameOf(character)];
        for (const auto& state : character.value.GetObject())
            if (state.value.IsObject()) readJson(state.value, states[nameOf(state)], characterStateFields);
    }
}

// Attention points depend on the screen, and are read apart from these.
const JsonFields<sSceneModeInfo> modeFields = {
    {"view_id", &sSceneModeInfo::viewID},
    {"skin_id", &sSceneModeInfo::skinID},
    {"required_dlc_group", groups(&sSceneModeInfo::requiredGroups)},
    {"required_dlc_groups", groups(&sSceneModeInfo::requiredGroups)},
    {"background_dlc_group", groups(&sSceneModeInfo::backgroundGroups)},
    {"background_dlc_groups", groups(&sSceneModeInfo::backgroundGroups)},
    {"save_key", &sSceneModeInfo::saveKey},
    {"ambient", &sSceneModeInfo::ambient},
    {"ambients_play_rules", [](const Json& json, sSceneModeInfo& mode) { readJson(json, mode, ambientRules); }},
    {"sounds_groups", &sSceneModeInfo::soundsGroups},
    {"params", &sSceneModeInfo::params},
    {"cached_cu_nodes", jsonList(&sSceneModeInfo::cachedCloseupNodes, cachedNodeFields)},
    {"chars_states", readCharactersStates},
    {"sp_alignments", jsonList(&sSceneModeInfo::storyPointAlignments, alignmentFields)},
    {"teleport_lock_anim_trigers", jsonList(&sSceneModeInfo::teleportLockTrigers, lockTrigerFields)},
    {"teleport_arrow_show_hide_triger", jsonList(&sSceneModeInfo::teleportArrowSwitchers, arrowSwitcherFields)},
    {"random_generators", &sSceneModeInfo::randomGenerators},
};

// These stand in the point itself, while attentionDataFields stand in a nested object that
// parseAttentionPoint picks by screen shape. That is why one record has two tables.
const JsonFields<sSceneAttentionPoint> attentionPointFields = {
    {"point_id", &sSceneAttentionPoint::id},
    {"start_condition", &sSceneAttentionPoint::startCondition},
    {"node_to_scroll", &sSceneAttentionPoint::nodeToScroll},
};

const JsonFields<sSceneAttentionPoint> attentionDataFields = {
    {"relative_pos", [](const Json& json, sSceneAttentionPoint& point) {
         point.relativePos = valueFrom(json).getVec2();
     }},
    {"delay", &sSceneAttentionPoint::delay},
    {"zoom_scale_factor", &sSceneAttentionPoint::zoomScaleFactor},
};

const JsonFields<sSceneInfo> sceneFields = {
    {"scene_name_id", &sSceneInfo::nameID},
    {"scene_params", &sSceneInfo::params},
    {"sounds_groups", &sSceneInfo::soundsGroups},
    {"collectibles_closeups", &sSceneInfo::collectiblesCloseups},
    {"random_generators", [](const Json& json, sSceneInfo& scene) {
         if (!json.IsObject()) return;
         // Emptied so that generators from an earlier file don't stay beside the new ones. This
         // comes after the type check: a value that isn't an object leaves the earlier ones alone.
         scene.randomGenerators.clear();
         readJson(json, scene.randomGenerators);
     }},
};

} // namespace

// The match is exact and minds case: "MG" gives ST_MINIGAME, "mg" gives ST_CUSTOM. Unknown text is
// not reported.
eSceneType DataManager::convertStringToSceneType(std::string_view text) {
    const auto found = std::ranges::find(sceneTypes, text, &std::pair<std::string_view, eSceneType>::first);
    return found == std::end(sceneTypes) ? ST_CUSTOM : found->second;
}

std::string DataManager::convertSceneTypeToString(eSceneType type) {
    const auto found = std::ranges::find(sceneTypes, type, &std::pair<std::string_view, eSceneType>::second);
    return found == std::end(sceneTypes) ? "CUSTOM" : std::string(found->first);
}

void DataManager::loadSingleSceneInfo(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const char* id = textOf(file, "scene_id");
    const char* type = textOf(file, "scene_type");
    // Both keys are needed, and the check stands before scenes_ is touched, so a file without them
    // leaves no half-made entry. When both are absent, scene_id is the one reported.
    if (!id || !type) return logMissing(id ? "scene_type" : "scene_id", file, path);

    sSceneInfo& scene = scenes_[id];
    scene.id = id;
    scene.type = convertStringToSceneType(type);
    readJson(file, scene, sceneFields);
    // Has to follow readJson, which fills the params that are passed on here.
    if (scene.type == ST_MINIGAME) parseMinigameInfo(scene.id, scene.params);

    if (const Json* modes = memberOf(file, "scene_modes"); modes && modes->IsObject()) {
        for (const auto& member : modes->GetObject()) {
            // Checked before the lookup, because indexing scene.modes would make an empty mode for
            // the name.
            if (!member.value.IsObject()) continue;
            sSceneModeInfo& mode = scene.modes[nameOf(member)];
            mode.id = nameOf(member);
            parseSingleSceneModeInfo(member.value, mode);
        }
    }
    // Comes last, so that it gets the scene with its params and modes already read.
    if (scene.type == ST_HIDDEN) createHiddenInfo(scene);
}

void DataManager::parseSingleSceneModeInfo(const Json& json, sSceneModeInfo& mode) {
    readJson(json, mode, modeFields);
    const Json* points = memberOf(json, "attention_points");
    if (!points || !points->IsArray()) return;
    // Points are matched by position, not by id: the first point of a second file is read over the
    // first point of the earlier one, and the list takes the length of the newer array. Without an
    // array the method returns above and the earlier points stay.
    mode.attentionPoints.resize(points->Size());
    for (size_t i = 0; i < mode.attentionPoints.size(); ++i)
        parseAttentionPoint((*points)[static_cast<rapidjson::SizeType>(i)], mode.attentionPoints[i]);
}

void DataManager::parseAttentionPoint(const Json& json, sSceneAttentionPoint& point) {
    if (!json.IsObject()) return;
    readJson(json, point, attentionPointFields);

    point.actions.clear(); // a second file for the scene must not make it say everything twice
    // Without an array of story_actions the point object itself is read as its single action. An
    // empty array makes no call, which leaves the point without actions.
    if (const Json* actions = memberOf(json, "story_actions"); actions && actions->IsArray()) {
        for (const Json& action : actions->GetArray()) parseAttentionPointAction(action, point);
    } else {
        parseAttentionPointAction(json, point);
    }

    // The 4x3 block is looked for only when the screen isn't wide, and it replaces action_data
    // instead of adding to it: if both exist on a narrow screen, action_data is not read. A narrow
    // screen without its own block falls back to action_data.
    const Json* data = surroundings_->isScreenWide() ? nullptr : memberOf(json, "action_data_4x3");
    if (!data) data = memberOf(json, "action_data");
    if (data) readJson(*data, point, attentionDataFields);
}
