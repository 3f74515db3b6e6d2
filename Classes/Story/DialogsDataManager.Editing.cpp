#include "Classes/Story/DialogsDataManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cstdio>

namespace {

using OrderedJson = nlohmann::ordered_json;

constexpr std::string_view dialogPrefix = "DLG_";

// Ids become the names of files.
bool isPlainDialogID(std::string_view id) {
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-'; };
    return id.size() > dialogPrefix.size() && id.starts_with(dialogPrefix) && std::ranges::all_of(id, isPlain);
}

// --- A dialog as its file has it; what is as by default is left out

std::string pairText(engine::Vec2 pair) {
    char text[96];
    std::snprintf(text, sizeof text, "%.2f %.2f", pair.x, pair.y);
    return text;
}

void putText(OrderedJson& json, const char* key, const std::string& text) {
    if (!text.empty()) json[key] = text;
}

void putID(OrderedJson& json, const char* key, int id) {
    if (id >= 0) json[key] = id;
}

OrderedJson choiceToJson(const sDialogSpeechChoiceInfo& choice) {
    OrderedJson json = OrderedJson::object();
    putText(json, "str_id", choice.text);
    putText(json, "dependent", choice.dependent);
    putText(json, "branch_id", choice.branchID);
    putText(json, "significant_variant", choice.significantVariant);
    putID(json, "next", choice.next);
    return json;
}

OrderedJson speechToJson(const sDialogSpeechInfo& speech) {
    OrderedJson json;
    putText(json, "char_id", speech.characterID);
    if (speech.emotion != DSCE_DEFAULT) json["char_emotion"] = static_cast<int>(speech.emotion);
    putText(json, "str_id", speech.text);
    putText(json, "avatar_side", speech.avatarSide);
    putText(json, "speech_mark", speech.speechMark);
    if (speech.showTime > 0) json["show_time"] = speech.showTime;
    if (speech.localDelay != 0) json["local_delay"] = speech.localDelay;
    putText(json, "branch_id", speech.branchID);
    putID(json, "next", speech.next);
    json["ed_pos"] = pairText(speech.editorPos);
    putID(json, "dialog_line_id", speech.dialogLineID);
    if (speech.significantForStoryChoice) json["significant_for_story_choice"] = true;
    if (speech.wide) json["is_wide"] = true;
    putText(json, "game_part_id", speech.gamePartID);
    for (const sDialogSpeechChoiceInfo& choice : speech.choices) json["choices"][choice.id] = choiceToJson(choice);
    return json;
}

OrderedJson dialogToJson(const sDialogInfo& dialog) {
    OrderedJson json;
    putID(json, "first", dialog.firstSpeechID);
    json["ed_size"] = pairText(dialog.editorSize.toVec());
    putText(json, "sound_group", dialog.soundGroup);
    if (dialog.scrollDisabled) json["is_scroll_disabled"] = true;
    json["speeches"] = OrderedJson::object();
    for (const auto& [id, speech] : dialog.speeches) json["speeches"][std::to_string(id)] = speechToJson(speech);
    return json;
}

// Null where there is none, or no object to have it.
OrderedJson* memberIn(OrderedJson* json, const std::string& key) { return json && json->contains(key) ? &(*json)[key] : nullptr; }

void saveDialogStrIDs(const sDialogInfo& dialog, OrderedJson& file) {
    const auto replaceText = [](OrderedJson* json, const std::string& text) {
        if (OrderedJson* old = memberIn(json, "str_id"); old && old->is_string()) *old = text;
    };
    OrderedJson* speeches = memberIn(memberIn(&file, dialog.id), "speeches");
    for (const auto& [id, speech] : dialog.speeches) {
        OrderedJson* json = memberIn(speeches, std::to_string(id));
        replaceText(json, speech.text);
        if (OrderedJson* emotion = memberIn(json, "char_emotion"); emotion && emotion->is_number_integer()) *emotion = static_cast<int>(speech.emotion);
        for (const sDialogSpeechChoiceInfo& choice : speech.choices) replaceText(memberIn(memberIn(json, "choices"), choice.id), choice.text);
    }
}

// A file that is missing begins empty, and one that ends empty goes. One that is damaged is left for a person to look at.
template <class Change> bool changeDialogFile(const std::string& path, Change&& change) {
    const engine::Files& files = engine::Files::get();
    const std::string text = files.readText(path);
    OrderedJson file = text.empty() ? OrderedJson::object() : OrderedJson::parse(text, nullptr, false);
    bool done = file.is_object();
    if (done) change(file);
    if (done && file.empty()) {
        done = text.empty() || files.remove(path);
    } else if (done) {
        files.createFolder(path.substr(0, path.rfind('/') + 1));
        done = files.write(file.dump(4, ' ', false, OrderedJson::error_handler_t::replace), path);
    }
    if (!done) engine::logError("[DialogsDataManager] can't change \"%s\"", path.c_str());
    return done;
}

} // namespace

void DialogsDataManager::setResourcesRootPath(const std::string& path) { rootPath_ = path.empty() || path.ends_with('/') ? path : path + '/'; }

std::string DialogsDataManager::generateDialogPathFromID(std::string_view id) const {
    return isPlainDialogID(id) ? languageFolder_ + engine::lowerCase(id.substr(dialogPrefix.size())) + ".json" : languageFolder_;
}

bool DialogsDataManager::addNewDialog(const std::string& id) { return addDialogAs({}, id); }

bool DialogsDataManager::addDialogAs(sDialogInfo dialog, const std::string& id) {
    if (isDialogExists(id) || !isPlainDialogID(id)) return false;
    dialog.id = id;
    dialog.path = generateDialogPathFromID(id);
    dialog.chapter = getChapterFromPath(dialog.path);
    dialogs_[id] = std::move(dialog);
    if (saveDialog(id)) return true;
    dialogs_.erase(id);
    return false;
}

// The old one goes only once the new one is written.
bool DialogsDataManager::changeDialogNameAndFile(const std::string& oldID, const std::string& newID) {
    const sDialogInfo* dialog = getDialogInfo(oldID);
    return dialog && addDialogAs(*dialog, newID) && delDialog(oldID);
}

bool DialogsDataManager::delDialog(const std::string& id) {
    const auto found = dialogs_.find(id);
    if (found == dialogs_.end() || !changeDialogFile(rootPath_ + found->second.path, [&](OrderedJson& file) { file.erase(id); })) return false;
    dialogs_.erase(found);
    return true;
}

bool DialogsDataManager::saveDialog(const std::string& id) const {
    const sDialogInfo* dialog = getDialogInfo(id);
    return dialog && changeDialogFile(rootPath_ + dialog->path, [&](OrderedJson& file) { file[id] = dialogToJson(*dialog); });
}

bool DialogsDataManager::saveAllDialogs() const {
    bool saved = true;
    for (const auto& [id, dialog] : dialogs_) saved = saveDialog(id) && saved;
    return saved;
}

bool DialogsDataManager::saveAllStrIDs() const {
    bool saved = true;
    for (const auto& entry : dialogs_)
        saved = changeDialogFile(rootPath_ + entry.second.path, [&](OrderedJson& file) { saveDialogStrIDs(entry.second, file); }) && saved;
    return saved;
}
