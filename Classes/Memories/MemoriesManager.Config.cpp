/*
 * Fills the manager's tables from JSON files. The constant field tables pair each JSON key with a
 * record member or a reader function, and parseMemoriesConfig walks the sections of one document
 * and applies the fitting table to each record. Sections are optional, and entries of an
 * unexpected type are mostly skipped. The results are the base for loading progress, for the zones
 * and for the rounds, so the configuration has to be parsed before loadProgress runs. Spawn pools
 * and presets are handed on to the spawner, which therefore has to exist by then.
 */
#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/Spawning/MemoriesSpawner.h"
#include "Classes/Story/StoryLine.h"
#include "engine/core/Text.h"

namespace {

using Json = rapidjson::Value;

// Each member of the section that is an object itself, in the order of the file.
template <class Read> void forEachObject(const Json* section, Read&& read) {
    // A section missing from the file arrives here as a null pointer, so callers can pass the
    // result of memberOf without testing it.
    if (!section || !section->IsObject()) return;
    for (const auto& member : section->GetObject())
        if (member.value.IsObject()) read(nameOf(member), member.value);
}

// A missing key gives a default BValue, on which the callers go on with at() or membersOf()
// without a test of their own.
BValue valueAt(const Json& object, std::string_view key) {
    BValue value;
    if (const Json* member = memberOf(object, key)) readJson(*member, value);
    return value;
}

// What is no text is left out.
template <class Record> auto texts(std::vector<std::string> Record::*member) {
    // The member pointer is captured by value, because the reader is kept in a table long after
    // this call has returned.
    return [member](const Json& json, Record& record) {
        BValue list;
        readJson(json, list);
        // The list is replaced as a whole, so reading a record again does not append to its old
        // texts.
        record.*member = textsOf(list);
    };
}

// Keeps only doubles, booleans and strings. To rapidjson 5.0 is a double but 5 is not, so a number
// must be written with a decimal point to be stored here, and it is stored as a float. Objects,
// lists and null create no entry.
void readGeneratedValues(const Json& json, sMemoriesActInfo& act) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        if (member.value.IsDouble()) act.generatedMemSaveValues[nameOf(member)] = member.value.GetFloat();
        else if (member.value.IsBool() || member.value.IsString()) readJson(member.value, act.generatedMemSaveValues[nameOf(member)]);
    }
}

// The tables are built from top to bottom, so one that is used inside another has to stand above
// it: captionFields before actFields, and actFields before memoryFields.
const JsonFields<sTransitionSeting> transitionFields = {{"use_fade_in", &sTransitionSeting::useFadeIn}, {"use_fade_out", &sTransitionSeting::useFadeOut}};
const JsonFields<sDayTimeOptions> captionFields = {{"trigger_event", &sDayTimeOptions::triggerEvent}, {"label_text", &sDayTimeOptions::labelText}};

// A key leads either to a member that is read directly, or to a function that gets the JSON value
// and the record when the value needs its own conversion.
const JsonFields<sMemoriesActInfo> actFields = {
    {"id_act", &sMemoriesActInfo::id},
    {"id_art_act", &sMemoriesActInfo::artId},
    {"start_scene_id", &sMemoriesActInfo::startSceneId},
    {"start_scene_mode", &sMemoriesActInfo::startSceneMode},
    {"str_time", &sMemoriesActInfo::strTime},
    {"str_day", &sMemoriesActInfo::strDay},
    {"str_day_time", &sMemoriesActInfo::strDayTime},
    {"str_day_optional", jsonList(&sMemoriesActInfo::strDayOptional, captionFields)},
    {"str_day_time_optional", jsonList(&sMemoriesActInfo::strDayTimeOptional, captionFields)},
    {"lbl_act", &sMemoriesActInfo::lblAct},
    {"act_quest_id", &sMemoriesActInfo::actQuestId},
    {"cost_act", [](const Json& json, sMemoriesActInfo& act) { readWholeNumber(json, act.cost); }},
    {"inv_items", texts(&sMemoriesActInfo::invItems)},
    {"generated_story_points_for_act", texts(&sMemoriesActInfo::generatedStoryPoints)},
    {"generated_mem_save_values_for_act", readGeneratedValues},
    {"transition_setting", [](const Json& json, sMemoriesActInfo& act) {
        // The key of each inner object becomes the id of the transition. The entry is created even
        // if the object holds neither of the two flags.
        forEachObject(&json, [&](const std::string& id, const Json& setting) { readJson(setting, act.transitionSettings[id], transitionFields); });
    }},
};

const JsonFields<sMemoriesInfo> memoryFields = {
    {"mem_node_name", &sMemoriesInfo::memNodeName},
    {"str_memories", &sMemoriesInfo::strMemories},
    {"str_character", &sMemoriesInfo::strCharacter},
    {"str_memories_acts", &sMemoriesInfo::strMemoriesActs},
    {"popup_memories", &sMemoriesInfo::popupMemories},
    {"achievement_id", &sMemoriesInfo::achievementId},
    {"dlc_pack_id", &sMemoriesInfo::dlcPackId},
    {"scene_mods", texts(&sMemoriesInfo::sceneMods)},
    {"acts_memories", jsonList(&sMemoriesInfo::acts, actFields)},
    {"trigger_memories", [](const Json& json, sMemoriesInfo& memory) {
        // Without a string the trigger gets neither checker nor expression.
        if (!json.IsString()) return;
        memory.trigger.setConditionsChecker(&StoryLine::getInstance());
        memory.trigger.setupCheckedExpression(json.GetString());
    }},
};

const JsonFields<sMemoriesHOTemplateInfo> templateFields = {
    {"background_id", &sMemoriesHOTemplateInfo::backgroundId},
    {"background_position", [](const Json& json, sMemoriesHOTemplateInfo& info) {
        // "120:45" becomes {120, 45}. Text that does not split into exactly two parts leaves the
        // position as it was.
        const std::vector<std::string> parts = engine::split(json.IsString() ? json.GetString() : "", ':');
        if (parts.size() == 2) info.backgroundPosition = {static_cast<float>(engine::toInt(parts[0])), static_cast<float>(engine::toInt(parts[1]))};
    }},
};

const JsonFields<sMemoriesActsProgressionCheatInfo> cheatFields = {{"mem_id", &sMemoriesActsProgressionCheatInfo::memId},
                                                                   {"act_id", &sMemoriesActsProgressionCheatInfo::actId}};

} // namespace

// Memories are merged by id, while cheats, templates and difficulty modifiers are appended, so a
// second call adds those again.
void MemoriesManager::parseMemoriesConfig(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);

    forEachObject(memberOf(config, "memories"), [&](ID id, const Json& json) {
        sMemoriesInfo& memory = memoriesInfo_[id];
        // The old id is empty only when the entry has just been created. A memory met again is
        // read anew but keeps its priority and is not listed twice. The third new memory gets
        // priority 2, its index in memoryIds_, so the order in the file matters.
        if (std::exchange(memory.id, id).empty()) {
            memory.priority = static_cast<int>(memoryIds_.size());
            memoryIds_.push_back(id);
        }
        readJson(json, memory, memoryFields);
    });
    forEachObject(memberOf(config, "acts_progression"), [&](ID name, const Json& json) {
        // The new element is filled through the reference from emplace_back within the same
        // statement, before the list can grow again.
        readJson(json, actsProgressionCheats_.emplace_back(sMemoriesActsProgressionCheatInfo{name}), cheatFields);
    });

    forEachObject(memberOf(config, "memories_ho_templates"), [&](ID number, const Json& json) {
        // The key of the object is the template's number as text, so "7" gives the id 7.
        readJson(json, hoTemplatesInfo_.emplace_back(sMemoriesHOTemplateInfo{engine::toInt(number)}), templateFields);
    });
    // These templates are given to a player whose profile holds no purchased ones, see
    // loadProgress.
    for (const BValue& id : elementsOf(valueAt(config, "ho_templates_info").at("default_templates")))
        if (id.checkType(BValue::INT)) defaultTemplates_.push_back(id.getInt());
    for (const auto& [zone, price] : membersOf(valueAt(config, "keys").at("map_zones_price")))
        if (price.checkType(BValue::INT)) zonePrices_[zone] = price.getInt();

    // Stored under the mode's text name, which must match what GameDirector::getStringFromHOMode
    // returns, as getItemSpawnerInfo looks it up that way.
    forEachObject(memberOf(config, "item_generator_info"), [&](ID mode, const Json& json) { readJson(json, itemGeneratorInfo_[mode]); });
    for (const auto& [difficulty, changes] : membersOf(valueAt(config, "difficulty_modifiers"))) {
        BValue::Map params = membersOf(changes);
        // Only strings, integers and string maps stay as parameters of a modifier, so a float or a
        // boolean in the file has no effect.
        std::erase_if(params, [](const auto& param) { return !param.second.checkType(BValue::STRING) && !param.second.checkType(BValue::INT) && !param.second.isStringMap(); });
        difficultyModifiers_.emplace_back(difficulty, std::move(params));
    }
    spawner_->setTrashTable(valueAt(config, "trash_items"));

    const BValue debug = valueAt(config, "debug_item_generator_info");
    debugTemplates_ = textsOf(debug.at("templates"));
    // Pairs the flag's name in the file with the kind it is stored under. A flag that is missing
    // or not a boolean leaves debugShowFlags_ untouched.
    for (const auto& [key, kind] : {std::pair("show_search_items", "search"), {"show_patches", "patch"}, {"show_trash_objects", "trash"}})
        if (debug.at(key).checkType(BValue::BOOL)) debugShowFlags_[kind] = debug.at(key).getBool();

    if (const Json* tickets = memberOf(config, "tickets")) InventorySystem::getInstance().updateTicketsInfo(*tickets);
    // Only the presence of the section is checked here; the level progress gets the path and reads
    // the file itself.
    if (memberOf(config, "ho_levels")) progress_.parseLevelConfig(path);
}

void MemoriesManager::parseSpawnPoolConfig(const std::string& path) { spawner_->getPool().parseConfig(path); }

void MemoriesManager::parseMemoriesPresetsConfig(const std::string& path) { spawner_->parsePresets(path); }
