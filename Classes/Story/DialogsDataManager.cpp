/*
 * Reads the dialogs of one language from JSON files into records that are looked up by id. Nested
 * tables tie JSON keys to fields: a dialog's table reads its speeches, and a speech's table reads
 * its choices. loadForCurrentLanguage picks the folder, empties the store and reads file after
 * file; the manager listens to the string manager, so a change of language runs it again. Pointers
 * that the lookups return are good only until the next load.
 */
#include "Classes/Story/DialogsDataManager.h"

#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/JsonFields.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"

#include <algorithm>
#include <cstdlib>

namespace {

using Json = rapidjson::Value;

const JsonFields<sDialogSpeechChoiceInfo> choiceFields = {
    {"str_id", &sDialogSpeechChoiceInfo::text},
    {"dependent", &sDialogSpeechChoiceInfo::dependent},
    {"next", &sDialogSpeechChoiceInfo::next},
    {"significant_variant", &sDialogSpeechChoiceInfo::significantVariant},
    {"branch_id", &sDialogSpeechChoiceInfo::branchID},
};

// In the order of the file.
void readChoices(const Json& json, sDialogSpeechInfo& speech) {
    if (!json.IsObject()) return;
    // One entry per member is made up front, so a choice's index is its place in the file. A
    // member that is no object leaves an entry with an empty id and next at -1.
    speech.choices.resize(json.MemberCount());
    auto choice = speech.choices.begin();
    for (const auto& member : json.GetObject()) {
        if (member.value.IsObject()) {
            choice->id = nameOf(member);
            readJson(member.value, *choice, choiceFields);
        }
        ++choice;
    }
}

const JsonFields<sDialogSpeechInfo> speechFields = {
    {"char_id", &sDialogSpeechInfo::characterID},
    {"char_emotion", [](const Json& json, sDialogSpeechInfo& speech) {
         // Checked before the cast, so a number outside the enum leaves the emotion as it was,
         // DSCE_DEFAULT in a new speech.
         if (json.IsInt() && json.GetInt() >= DSCE_DEFAULT && json.GetInt() <= DSCE_LAUGH)
             speech.emotion = static_cast<eDialogSpeechCharacterEmotion>(json.GetInt());
     }},
    {"str_id", &sDialogSpeechInfo::text},
    {"avatar_side", &sDialogSpeechInfo::avatarSide},
    {"speech_mark", &sDialogSpeechInfo::speechMark},
    {"show_time", &sDialogSpeechInfo::showTime},
    {"next", &sDialogSpeechInfo::next},
    {"local_delay", &sDialogSpeechInfo::localDelay},
    {"significant_for_story_choice", &sDialogSpeechInfo::significantForStoryChoice},
    {"branch_id", &sDialogSpeechInfo::branchID},
    {"dialog_line_id", &sDialogSpeechInfo::dialogLineID},
    {"ed_pos", [](const Json& json, sDialogSpeechInfo& speech) {
         if (json.IsString()) speech.editorPos = BCommonHelper::vec2FromString(json.GetString());
     }},
    {"is_wide", &sDialogSpeechInfo::wide},
    {"game_part_id", &sDialogSpeechInfo::gamePartID},
    {"choices", readChoices},
};

const JsonFields<sDialogInfo> dialogFields = {
    {"first", &sDialogInfo::firstSpeechID},
    {"ed_size", [](const Json& json, sDialogInfo& dialog) {
         if (json.IsString()) dialog.editorSize = BCommonHelper::sizeFromString(json.GetString());
     }},
    {"sound_group", &sDialogInfo::soundGroup},
    {"is_scroll_disabled", &sDialogInfo::scrollDisabled},
    {"speeches", [](const Json& json, sDialogInfo& dialog) {
         if (!json.IsObject()) return;
         for (const auto& member : json.GetObject()) {
             if (!member.value.IsObject()) continue;
             // Keys are numbers written as text: "12" becomes 12, the form in which next and
             // firstSpeechID name a speech.
             const int id = std::atoi(nameOf(member).c_str());
             sDialogSpeechInfo& speech = dialog.speeches[id];
             speech.id = id;
             // Keys 3, 12 and 7 give 12; a dialog without speeches keeps 0.
             dialog.maxSpeechID = std::max(dialog.maxSpeechID, id);
             readJson(member.value, speech, speechFields);
         }
     }},
};

} // namespace

const sDialogSpeechChoiceInfo* sDialogSpeechInfo::findChoice(std::string_view choiceID) const {
    // The first choice with the id counts. The result points into the vector, so adding choices
    // can leave it dangling.
    const auto found = std::ranges::find(choices, choiceID, &sDialogSpeechChoiceInfo::id);
    return found == choices.end() ? nullptr : &*found;
}

const sDialogSpeechInfo* sDialogInfo::findSpeech(int speechID) const {
    const auto found = speeches.find(speechID);
    // -1 is the default of next and firstSpeechID and means no speech, even if a file had a key
    // "-1".
    return speechID == -1 || found == speeches.end() ? nullptr : &found->second;
}

std::vector<const sDialogSpeechInfo*> sDialogInfo::walkSpeeches(int firstID, const std::function<int(const sDialogSpeechInfo&)>& nextOf) const {
    std::vector<const sDialogSpeechInfo*> walked;
    // Looking for a repeat before each push ends loops: 1, 2, 3 and back to 2 gives 1, 2, 3.
    // nextOf is asked once for each speech walked.
    for (const auto* speech = findSpeech(firstID); speech && std::ranges::find(walked, speech) == walked.end(); speech = findSpeech(nextOf(*speech)))
        walked.push_back(speech);
    return walked;
}

DialogsDataManager::DialogsDataManager() {
    if (BStringManager* strings = BGameManager::getInstance()->getStringManager()) strings->addBStringManagerListener(this);
}

DialogsDataManager::~DialogsDataManager() {
    if (BStringManager* strings = BGameManager::getInstance()->getStringManager()) strings->delBStringManagerListener(this);
}

void DialogsDataManager::loadForCurrentLanguage() {
    BStringManager* strings = BGameManager::getInstance()->getStringManager();
    if (strings) strings->addBStringManagerListener(this); // this may have been made before there were any languages
    const LanguageType language = strings ? strings->getLanguageType() : LanguageType::ENGLISH;
    dialogs_.clear();
    const std::string folder = "data/dialogs/" + BStringManager::getLanguageCodeFromLanguageType(language);
    languageFolder_ = folder + "/";
    for (const std::string& path : filesBelow(folder)) loadSingleDialogInfo(path);
}

void DialogsDataManager::loadSingleDialogInfo(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (!file.IsObject()) return;
    for (const auto& member : file.GetObject()) {
        if (!member.value.IsObject()) continue;
        // An id found in two files shares one record, with path and chapter from the file read
        // last.
        sDialogInfo& dialog = dialogs_[nameOf(member)];
        dialog.id = nameOf(member);
        dialog.path = path;
        dialog.chapter = getChapterFromPath(path);
        readJson(member.value, dialog, dialogFields);
    }
}

std::string DialogsDataManager::getChapterFromPath(const std::string& path) {
    const size_t end = path.rfind('/');
    // With the only slash at 0 there is no folder name, and end - 1 would wrap around to npos.
    if (end == std::string::npos || end == 0) return {};
    // "data/dialogs/en/ch3/ch3_12.json" gives "ch3"; "ch3/a.json" has no second slash and gives an
    // empty name.
    const size_t start = path.rfind('/', end - 1);
    return start == std::string::npos ? std::string() : path.substr(start + 1, end - start - 1);
}
