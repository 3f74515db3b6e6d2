/*
 * Edits texts and label configurations in memory and writes them back to files. With the
 * multi-language mode on, each language has its own tables beside those of the current language,
 * and edits must reach both, since saving then reads the tables by language. Texts are spread
 * again over the files they were loaded from, by the key lists noted at loading. Saving does
 * nothing until a save folder is set.
 */
#include "corvel/text/BStringManager.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/NModuleLabelConfig.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <filesystem>

using engine::Files;

namespace {

using Json = rapidjson::Value;
using Helper = BGDManagerHelper;

// Normalising comes first, so that a step up hidden inside a path shows at its front:
// "a/../../x.str" becomes "../x.str" and is refused with a log entry, while "a/../b.str" becomes
// "b.str" and is written.
void writeFile(const Json& json, const std::string& folder, const std::string& path) {
    // Paths come from the files themselves, and those may come from anywhere.
    const auto plain = std::filesystem::path(path).lexically_normal();
    if (!plain.empty() && *plain.begin() == "..") return engine::logError("BStringManager error. %s lies outside the folder to save into", path.c_str());
    const std::string target = folder + plain.string();
    // Only what precedes the last slash is a folder: for "save/texts/en.str" that is "save/texts".
    Files::get().createFolder(target.substr(0, target.rfind('/')));
    Files::get().write(Helper::fileTextOf(json), target);
}

// Takes a map as well as a vector of pairs; the vector keeps the order of its keys in the file.
// The table's memory belongs to the allocator, whose document must outlive it.
template <class Texts> Json tableOf(const Texts& texts, Helper::Allocator& allocator) {
    Json table(rapidjson::kObjectType);
    for (const auto& [key, text] : texts) Helper::writeBValueToRapidObjectMap(table, allocator, key, text);
    return table;
}

// Writes {"meta": {...}, "keys": {...}}. "meta" is there even when empty, because the loader looks
// for "keys" only where it finds "meta", and otherwise takes the whole document for the table. The
// main file lists its includes even if it has none.
template <class Texts> void writeStrings(const BStringManager::sSTMFileMeta& file, const Texts& texts, bool isMain, const std::string& folder) {
    rapidjson::Document document(rapidjson::kObjectType);
    auto& allocator = document.GetAllocator();
    Json meta(rapidjson::kObjectType), keys = tableOf(texts, allocator);
    if (isMain || !file.includes.empty())
        Helper::writeBValueToRapidObjectMap(meta, allocator, "includes", BValue::Vector(file.includes.begin(), file.includes.end()));
    // AddMember moves the values out, so meta and keys are null afterwards.
    document.AddMember("meta", meta, allocator);
    document.AddMember("keys", keys, allocator);
    writeFile(document, folder, file.path);
}

// The old entry is erased before the new one is written, so value must not refer into the same
// map. An entry already stored under the new key is overwritten, and an unknown old key changes
// nothing.
template <class Map> void rename(Map& map, const std::string& from, const std::string& to, const typename Map::mapped_type& value) {
    if (!map.contains(from)) return;
    if (from != to) map.erase(from);
    map[to] = value;
}

// The same files for another language: its folder in the path, or else its name in the file's.
BStringManager::FileMetas translated(const BStringManager::FileMetas& files, const std::string& from, const std::string& to, const std::string& ending) {
    const auto inFolder = [&](const std::string& path) { return BCommonHelper::replaceString(path, "/" + from + "/", "/" + to + "/"); };
    BStringManager::FileMetas all;
    for (const auto& [path, file] : files) {
        std::string target = inFolder(path);
        // Only when the folder step changed nothing: from "en" to "de", "texts/en/ui.str" has
        // become "texts/de/ui.str" already, while "texts/en.str" becomes "texts/de.str" here.
        if (target == path) target = BCommonHelper::replaceString(path, from + ending, to + ending);
        auto& copy = all[target] = file;
        // Saving writes to the path inside the record, not to the map's key, so both must change
        // together.
        copy.path = target;
        for (std::string& include : copy.includes) include = inFolder(include);
    }
    return all;
}

} // namespace

// --- All languages at once

void BStringManager::setIsMultiLanguageMode(bool enabled) {
    // Setting the same mode again must not reload, or edits not yet saved would be lost. Switching
    // on reads all languages from their files; switching off drops the tables by language and
    // leaves the current ones as they are.
    if (enabled == multiLanguage_) return;
    multiLanguage_ = enabled;
    stringsByLanguage_.clear();
    labelConfigsByLanguage_.clear();
    if (enabled)
        for (auto& [language, info] : languages_) loadIntoMultiMaps(info);
}

void BStringManager::loadIntoMultiMaps(sLanguageInfo& language) {
    // Besides the texts, this rebuilds the language's list of files and keys, which saving needs.
    loadLanguageStrings(language, stringsByLanguage_[language.language]);
    loadLabelConfigsToMap(language.labelsPath, labelConfigsByLanguage_[language.language]);
}

// The current tables stay even if their language is the one removed. Saving the current language
// then finds no entry for it and writes nothing.
void BStringManager::delSupportedLanguage(LanguageType language) {
    languages_.erase(language);
    stringsByLanguage_.erase(language);
    labelConfigsByLanguage_.erase(language);
}

void BStringManager::cloneLanguageConfigs(LanguageType source, LanguageType target) {
    if (!multiLanguage_ || source == target) return;
    const sLanguageInfo& from = languages_[source];
    sLanguageInfo& to = languages_[target];
    // Files the target has already stay in its list, unless a translated path equals theirs.
    for (auto& [path, file] : translated(from.stringFiles, from.stem, to.stem, ".str")) to.stringFiles[path] = file;
    for (auto& [path, file] : translated(from.labelFiles, from.stem, to.stem, ".lconf")) to.labelFiles[path] = file;
    // The target's texts and configurations are replaced whole. This happens in memory only; files
    // change with the next save.
    stringsByLanguage_[target] = Strings(stringsByLanguage_[source]);
    labelConfigsByLanguage_[target] = LabelConfigs(labelConfigsByLanguage_[source]);
}

// --- Texts

void BStringManager::addString(const std::string& key, const std::string& text) {
    strings_[key] = text;
    // Every language gets the same text, to be translated later by updateString. No file lists the
    // new key yet, so saving puts it into the main file.
    for (auto& [language, strings] : stringsByLanguage_) strings[key] = text;
}

// Changes the current language only, unlike addString and delString. The text is a copy of its
// own, so that it outlives the entry which rename erases.
void BStringManager::updateString(const std::string& oldKey, const std::string& newKey, std::string text) {
    rename(strings_, oldKey, newKey, text);
    if (multiLanguage_) rename(stringsByLanguage_[language_], oldKey, newKey, text);
}

void BStringManager::delString(const std::string& key) {
    strings_.erase(key);
    // The key may still stand in a file's key list; saving skips keys that have no text.
    for (auto& [language, strings] : stringsByLanguage_) strings.erase(key);
}

void BStringManager::updateStringsMapForCurrentLanguage(const Strings& strings) {
    // Merges: keys that are not among the given strings keep their texts.
    for (const auto& [key, text] : strings) strings_[key] = stringsByLanguage_[language_][key] = text;
}

void BStringManager::cleanupLanguagesMaps() {
    // Only the tables are emptied. The list of languages, their files and the mode stay.
    strings_.clear();
    labelConfigs_.clear();
    stringsByLanguage_.clear();
    labelConfigsByLanguage_.clear();
}

// --- Label configurations. Labels keep their own copy of one that is gone.

void BStringManager::rebindLabels(const std::string& oldId, const std::string& newId) {
    const auto found = labelConfigs_.find(newId);
    if (found == labelConfigs_.end()) return;
    // A copy, so that it holds even if a label changes the table while it is being updated.
    const sLabelConfig config = found->second;
    labels_.each([&](NModuleLabelConfig& label) {
        if (label.getLabelConfigID() != oldId) return;
        label.setupLabelConfig(newId, config);
        label.applyLabelConfigParams();
    });
}

void BStringManager::addLabelConfig(const std::string& id, const sLabelConfig& config) {
    labelConfigs_[id] = config;
    for (auto& [language, configs] : labelConfigsByLanguage_) configs[id] = config;
    // The id stays the same here; the call makes labels that already use it show the new
    // configuration.
    rebindLabels(id, id);
}

// The caller's config is changed too: non-empty params in the table win over those passed in, and
// are copied into it. So this method alters type, font and text key, but cannot replace params
// that are already stored.
void BStringManager::updateLabelConfig(const std::string& oldId, const std::string& newId, sLabelConfig& config) {
    const auto update = [&](LabelConfigs& configs) {
        const auto stored = configs.find(oldId);
        if (stored == configs.end()) return;
        if (!stored->second.params.empty()) config.params = stored->second.params;
        rename(configs, oldId, newId, config);
    };
    update(labelConfigs_);
    // Works on the config as the first update left it; the language's own params, if it has some,
    // replace those once more.
    if (multiLanguage_) update(labelConfigsByLanguage_[language_]);
    // Last, because it looks for newId, which exists only after the renaming.
    rebindLabels(oldId, newId);
}

void BStringManager::delLabelConfig(const std::string& id) {
    labelConfigs_.erase(id);
    for (auto& [language, configs] : labelConfigsByLanguage_) configs.erase(id);
}

void BStringManager::cloneLabelConfToMultiMap(const std::string& id) {
    if (multiLanguage_) labelConfigsByLanguage_[language_][id] = labelConfigs_[id];
}

// --- Saving

void BStringManager::setSaveFolderPath(const std::string& path) {
    saveFolder_ = path;
    // Paths are joined by plain appending: without the slash, "save" and "texts/en.str" would give
    // "savetexts/en.str". An empty path stays empty, which turns saving off.
    if (!path.empty() && !path.ends_with('/')) saveFolder_ += '/';
}

const std::string& BStringManager::getSaveFolderPath() {
    // Asking for the folder has an effect: if none was set, the writable folder is taken, and from
    // then on saving writes files.
    if (saveFolder_.empty()) setSaveFolderPath(Files::get().writableFolder());
    return saveFolder_;
}

void BStringManager::saveStringsFiles() {
    if (!multiLanguage_) return saveStringsFileForCurrentLanguage();
    for (const auto& [language, strings] : stringsByLanguage_) saveLanguageStringsToFile(languages_[language], strings);
}

void BStringManager::saveStringsFileForCurrentLanguage() {
    const auto info = languages_.find(language_);
    // With the mode on, the table by language is what gets saved, not strings_.
    if (info != languages_.end()) saveLanguageStringsToFile(info->second, multiLanguage_ ? stringsByLanguage_[language_] : strings_);
}

void BStringManager::saveLabelConfigsFiles() {
    if (!multiLanguage_) return saveLabelConfigFileForCurrentLanguage();
    for (const auto& [language, configs] : labelConfigsByLanguage_) saveLabelConfigsToFile(languages_[language].labelsPath, configs);
}

void BStringManager::saveLabelConfigFileForCurrentLanguage() {
    const auto info = languages_.find(language_);
    if (info != languages_.end()) saveLabelConfigsToFile(info->second.labelsPath, multiLanguage_ ? labelConfigsByLanguage_[language_] : labelConfigs_);
}

void BStringManager::saveLanguageStringsToFile(const sLanguageInfo& language, const Strings& strings) {
    if (saveFolder_.empty()) return;
    // Starts with all texts and loses those that find their place in an included file; what is
    // left goes to the main file. With a, b and c in memory and a file listing a and b, only c
    // remains. The key lists are filled at loading only while createCache_ is set, so this split
    // depends on it.
    Strings rest = strings;
    for (const auto& [path, file] : language.stringFiles) {
        if (path == language.stringsPath) continue;
        std::vector<std::pair<std::string, std::string>> own; // in the file's order
        for (const std::string& key : file.keys) {
            // Searched in strings, not in rest, so that a key listed by two files is written to
            // both.
            const auto text = strings.find(key);
            if (text == strings.end()) continue;
            own.push_back(*text);
            rest.erase(key);
        }
        writeStrings(file, own, false, saveFolder_);
    }
    // The main file comes last, as its share is known only after all the others.
    const auto main = language.stringFiles.find(language.stringsPath);
    if (main != language.stringFiles.end()) writeStrings(main->second, rest, true, saveFolder_);
}

void BStringManager::saveLabelConfigsToFile(const std::string& path, const LabelConfigs& configs) {
    if (saveFolder_.empty()) return;
    rapidjson::Document document(rapidjson::kObjectType);
    auto& allocator = document.GetAllocator();
    for (const auto& [id, config] : configs) {
        Json json(rapidjson::kObjectType);
        Helper::writeBValueToRapidObjectMap(json, allocator, "type", config.type);
        // Empty members are left out; readConfig leaves what is missing at its default, so nothing
        // is lost.
        if (!config.fontId.empty()) Helper::writeBValueToRapidObjectMap(json, allocator, "font_id", config.fontId);
        if (!config.stringId.empty()) Helper::writeBValueToRapidObjectMap(json, allocator, "string_id", config.stringId);
        if (!config.params.empty()) Helper::writeBGDNodeParamsMap(json, allocator, config.params);
        // The id is copied into the document's allocator; otherwise rapidjson would keep a mere
        // pointer to it.
        document.AddMember(Json(id.c_str(), allocator), json, allocator);
    }
    writeFile(document, saveFolder_, path);
}

void BStringManager::saveStringsToFile(const std::string& path, const Strings& strings) {
    if (saveFolder_.empty()) return;
    // Serves only as the owner of the table's memory and must live until the file is written. The
    // file gets the bare table without "meta", a form the loader accepts.
    rapidjson::Document document;
    writeFile(tableOf(strings, document.GetAllocator()), saveFolder_, path);
}
