/*
 * Loads inventory items and characters, one file each, into maps by their id. Tables tie the JSON
 * names to fields, and the parts that need more than a plain copy have readers of their own: the
 * actions around an item's use, with their goals, and the emotions of an avatar. The conversions
 * between emotions and texts share one table with the avatar reader. A file without an id is
 * logged and stores nothing.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "Classes/Data/JsonFields.h"
#include "corvel/game/BCommonHelper.h"

namespace {

using Json = rapidjson::Value;

const JsonFields<sInvItemInfo> itemFields = {
    {"name_id", &sInvItemInfo::nameID},
    {"energy_use_consumption", &sInvItemInfo::useEnergy},
    {"energy_take_consumption", &sInvItemInfo::takeEnergy},
    {"is_need_to_show_anim", &sInvItemInfo::showAnimation},
    {"max_count", &sInvItemInfo::maxCount},
    {"cu_id", &sInvItemInfo::closeupID},
    {"tex_info", &sInvItemInfo::texInfo},
    {"extract_sound", &sInvItemInfo::extractSound},
    {"put_sound", &sInvItemInfo::putSound},
};

const JsonFields<sInvItemAdditionalAction> actionFields = {
    {"type", jsonEnum(&sInvItemAdditionalAction::type, {{"ENERGY_FOR_CS_CHECK", IIAA_ENERGY_FOR_CS_CHECK},
                                                        {"PAY_FOR_CUTSCENE", IIAA_PAY_FOR_CUTSCENE},
                                                        {"PAY_FOR_MG", IIAA_PAY_FOR_MG},
                                                        {"PAY_FOR_LOCATION_INTERACTION", IIAA_PAY_FOR_LOCATION_INTERACTION}})},
    {"params", [](const Json& json, sInvItemAdditionalAction& action) {
         if (!json.IsObject()) return;
         // Cleared first, so that no parameter of an earlier reading stays among the new ones.
         action.params.clear();
         readJson(json, action.params);
     }},
};

// Each emotion has two spellings, the plain name and the key of its frame. DSCE_DEFAULT has no
// row, because it stands for all that isn't found here.
constexpr struct {
    eDialogSpeechCharacterEmotion emotion;
    std::string_view name, frameKey;
} emotions[] = {
    {DSCE_ANGRY, "ANGRY", "angry_frame_id"},
    {DSCE_NORMAL, "NORMAL", "normal_frame_id"},
    {DSCE_SAD, "SAD", "sad_frame_id"},
    {DSCE_SMILING, "SMILING", "smiling_frame_id"},
    {DSCE_SURPRISED, "SURPRISED", "surprised_frame_id"},
    {DSCE_THOUGHTFUL, "THOUGHTFUL", "thoughtful_frame_id"},
    {DSCE_LAUGH, "LAUGH", "laugh_frame_id"},
};

void readEmotes(const Json& json, sCharacterAvatarInfo& character) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        // The default emotion, the head's place and the frames all come as texts, so other kinds
        // are passed over.
        if (!member.value.IsString()) continue;
        const std::string name = nameOf(member), value = member.value.GetString();
        // Zero, which is DSCE_DEFAULT, means that the key names no emotion, and the last branch
        // then drops it. "sad_frame_id" with "face_3" puts "face_3" under DSCE_SAD.
        const auto emotion = DataManager::convertStringToDialogSpeechCharacterEmotion(name);
        if (name == "default_emotion") character.defaultEmotion = DataManager::convertStringToDialogSpeechCharacterEmotion(value);
        else if (name == "head_pos") character.headPos = BCommonHelper::vec2FromString(value);
        else if (emotion) character.emotionFrames[emotion] = value;
    }
}

const JsonFields<sCharacterAvatarInfo> avatarFields = {
    {"pack_id", &sCharacterAvatarInfo::packID},
    {"body_frame_id", &sCharacterAvatarInfo::bodyFrameID},
    {"emotes", readEmotes},
};

// The avatar's fields lie one level deeper in the file but go into the same record, which is why
// they have a table of their own.
const JsonFields<sCharacterAvatarInfo> characterFields = {
    {"name_id", &sCharacterAvatarInfo::nameID},
    {"avatar_tex", [](const Json& json, sCharacterAvatarInfo& character) { readJson(json, character, avatarFields); }},
};

} // namespace

void DataManager::loadSingleItemInfo(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const char* id = textOf(file, "id");
    if (!id) return logMissing("id", file, path);
    // Comes after the check of the id, so a file without one makes no entry. A second file with
    // the same id writes into the same record.
    sInvItemInfo& item = items_[id];
    item.id = id;
    readJson(file, item, itemFields);
    // Both lists are read alike, so the loop pairs each key with a pointer to the list that it
    // fills.
    for (const auto& [key, actions] : {std::pair("additional_actions_before_use", &item.actionsBeforeUse),
                                       std::pair("additional_actions_before_take", &item.actionsBeforeTake)}) {
        const Json* given = memberOf(file, key);
        if (!given || !given->IsArray()) continue;
        // The list takes the length given in the file, and an earlier, longer one is cut. A
        // missing list, skipped above, leaves the old one alone.
        actions->resize(given->Size());
        for (size_t i = 0; i < actions->size(); ++i)
            parseInvItemAdditionalActionInfo((*given)[static_cast<rapidjson::SizeType>(i)], (*actions)[i]);
    }
}

void DataManager::parseInvItemAdditionalActionInfo(const Json& json, sInvItemAdditionalAction& action) {
    readJson(json, action, actionFields);
    // An action may have one goal that enables it and one that disables it. A goal whose
    // expression is missing isn't touched, and gets no checker either.
    for (const auto& [key, goal] : {std::pair("enable_goal_expression", &action.enableGoal), std::pair("disable_goal_expression", &action.disableGoal)}) {
        const char* expression = textOf(json, key);
        if (!expression) continue;
        // The goal gets the story line as its checker before it gets the expression to be checked.
        goal->setConditionsChecker(surroundings_->storyLine());
        goal->setupCheckedExpression(expression);
    }
}

void DataManager::loadSingleCharInfo(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const char* id = textOf(file, "id");
    if (!id) return logMissing("id", file, path);
    sCharacterAvatarInfo& character = characters_[id];
    character.id = id;
    readJson(file, character, characterFields);
}

// Takes either spelling, so "SAD" and "sad_frame_id" both give DSCE_SAD. The comparison heeds
// case, and "sad" gives DSCE_DEFAULT.
eDialogSpeechCharacterEmotion DataManager::convertStringToDialogSpeechCharacterEmotion(std::string_view text) {
    for (const auto& entry : emotions)
        if (text == entry.name || text == entry.frameKey) return entry.emotion;
    return DSCE_DEFAULT;
}

// Gives the plain name, not the frame key. "DEFAULT" isn't in the table either, so it finds its
// way back to DSCE_DEFAULT when it is read again.
std::string DataManager::convertDialogSpeechCharacterEmotionToString(eDialogSpeechCharacterEmotion emotion) {
    for (const auto& entry : emotions)
        if (emotion == entry.emotion) return std::string(entry.name);
    return "DEFAULT";
}
