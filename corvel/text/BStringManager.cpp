/*
 * Holds the languages of the game, loads their texts and fills values into them. A language must
 * be added before setupLanguage can choose it. That method fills the current tables, from the
 * files or, in multi-language mode, from the tables already loaded, then updates the labels and
 * tells the listeners last. A language's texts begin in one main file, and loading follows the
 * includes from there until no named file is left unread.
 */
#include "corvel/text/BStringManager.h"

#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/NModuleLabelConfig.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/host/MessageBox.h"

#include <algorithm>
#include <optional>

using Helper = BGDManagerHelper;
using Json = rapidjson::Value;

namespace {

// In the order of LanguageType, since positions are cast to languages and back. The codes are the
// game's own and also name its files by default; several differ from ISO 639, such as "jp" for
// "ja" and "kr" for "ko", so a system's code may need translating first.
constexpr struct LanguageName {
    std::string_view name, code;
} languageNames[] = {
    {"ENGLISH", "en"}, {"CHINESE", "ch"}, {"FRENCH", "fr"}, {"ITALIAN", "it"}, {"GERMAN", "de"},
    {"SPANISH", "es"}, {"DUTCH", "du"}, {"RUSSIAN", "ru"}, {"KOREAN", "kr"}, {"JAPANESE", "jp"},
    {"HUNGARIAN", "hg"}, {"PORTUGUESE", "pt"}, {"ARABIC", "ar"}, {"NORWEGIAN", "ng"}, {"POLISH", "pl"},
    {"TURKISH", "tu"}, {"UKRAINIAN", "ua"}, {"ROMANIAN", "ro"}, {"BULGARIAN", "bg"},
};

const LanguageName& nameOf(LanguageType language) {
    const auto index = static_cast<size_t>(language);
    // A value outside the table counts as the first entry, English.
    return languageNames[index < std::size(languageNames) ? index : 0];
}

// The member pointer picks the column to search, name or code. Unknown text gives English, so
// callers cannot tell a miss from a hit: "uk" yields ENGLISH, as Ukrainian is "ua" here.
LanguageType languageWith(std::string_view LanguageName::*member, std::string_view text) {
    const auto found = std::find_if(std::begin(languageNames), std::end(languageNames), [&](const LanguageName& n) { return n.*member == text; });
    return found == std::end(languageNames) ? LanguageType::ENGLISH : static_cast<LanguageType>(found - languageNames);
}

// Taken by length, so that a null character inside the text does not cut it short.
std::string textOf(const Json& json) { return {json.GetString(), json.GetStringLength()}; }

// A value as a place like "%.1f" shows it.
std::optional<std::string> written(const std::string& place, const BValue& value) {
    constexpr size_t longestPlace = 8; // longer ones would fill the memory with blanks
    // "%.1f" has 4 characters and passes; "%1000000d" has 9 and is left as it stands.
    if (place.size() > longestPlace) return std::nullopt;
    BValue text;
    // A format reads its argument by the letter alone, so each letter must be paired with the
    // matching C type: a C string, an int or a double.
    switch (place.back()) {
    case 's': text.initWithFormat(place.c_str(), value.getString().c_str()); break;
    case 'd':
    case 'i':
    case 'u': text.initWithFormat(place.c_str(), value.getInt()); break;
    case 'f': text.initWithFormat(place.c_str(), value.getDouble()); break;
    // Ordinary percent signs end here too: in "100% sure" the place is "% ", which is no format,
    // and fillText keeps it.
    default: return std::nullopt;
    }
    return text.getString();
}

} // namespace

void BStringManager::takeOver(BStringManager& former) {
    // Moves over who listens and which labels are shown; texts, languages and the current language
    // are not taken.
    former.listeners_.each([&](BStringManagerListener& listener) { listeners_.add(&listener); });
    former.labels_.each([&](NModuleLabelConfig& label) { labels_.add(&label); });
}

// --- Languages

std::string BStringManager::getLanguageCodeFromLanguageType(LanguageType language) { return std::string(nameOf(language).code); }
LanguageType BStringManager::getLanguageTypeFromLanguageCode(std::string_view code) { return languageWith(&LanguageName::code, code); }
std::string BStringManager::getStringFromLanguageType(LanguageType language) { return std::string(nameOf(language).name); }
LanguageType BStringManager::getLanguageTypeFromString(std::string_view name) { return languageWith(&LanguageName::name, name); }

std::vector<LanguageType> BStringManager::getEngineSupportedLanguages() {
    std::vector<LanguageType> all;
    for (size_t i = 0; i < std::size(languageNames); ++i) all.push_back(static_cast<LanguageType>(i));
    return all;
}

void BStringManager::addSupportedLanguage(LanguageType language, const std::string& stringsPath, const std::string& labelsPath, const std::string& stem) {
    sLanguageInfo& info = languages_[language];
    info.language = language;
    // The stem names the default files and is also what cloneLanguageConfigs replaces in paths.
    // For German without a stem and with "texts/" as the folder, the strings file is
    // "texts/de.str"; the folder needs its own slash at the end.
    info.stem = stem.empty() ? getLanguageCodeFromLanguageType(language) : stem;
    info.stringsPath = stringsPath.empty() ? stringsFolder_ + info.stem + ".str" : stringsPath;
    info.labelsPath = labelsPath.empty() ? labelsFolder_ + info.stem + ".lconf" : labelsPath;
    // In this mode setupLanguage reads no files, so the new language must be loaded now.
    if (multiLanguage_) loadIntoMultiMaps(info);
}

void BStringManager::setupLanguage(LanguageType language, bool force) {
    // English goes through always: it is the current language before any text is there.
    if (language == language_ && language != LanguageType::ENGLISH && !force) return;
    // A language that was not added changes neither language_ nor the tables, yet labels are still
    // refreshed and listeners still told, with the language that stayed.
    if (const auto info = languages_.find(language); info != languages_.end()) {
        language_ = language;
        if (multiLanguage_) {
            // These are copies, which is why later edits must go to both tables.
            strings_ = stringsByLanguage_[language];
            labelConfigs_ = labelConfigsByLanguage_[language];
        } else {
            loadLanguageStrings(info->second, strings_);
            loadLabelConfigsToMap(info->second.labelsPath, labelConfigs_);
        }
    }
    // Labels come before listeners, so that a listener finds them in the new language already.
    labels_.each([&](NModuleLabelConfig& label) {
        const std::string id = label.getLabelConfigID();
        if (id.empty()) return;
        label.setupLabelConfig(id, labelConfigs_[id]);
        label.applyLabelConfigParams();
    });
    // Copied, so that all listeners of this round hear the same language even if one of them
    // switches it again.
    const LanguageType current = language_;
    listeners_.each([&](BStringManagerListener& listener) { listener.onBStringManagerLanguageChanged(current, getLanguageCodeFromLanguageType(current)); });
}

// --- Texts

const std::string& BStringManager::getString(std::string_view key) const {
    // Static, because the caller gets a reference. An unknown key gives this empty text; a known
    // one gives a reference into the table, good until that entry changes or goes.
    static const std::string none;
    const auto found = strings_.find(key);
    return found == strings_.end() ? none : found->second;
}

// Cuts the text at each percent sign and fills what follows. Finished parts are not searched
// again, so a "%s" inside a value stays as it is. Places without a usable value remain in the
// text.
std::string BStringManager::fillText(std::string_view text, const std::vector<BValue>& values) {
    std::string filled;
    size_t next = 0;
    for (size_t percent; (percent = text.find('%')) != std::string_view::npos;) {
        filled += text.substr(0, percent);
        text.remove_prefix(percent);
        // A place runs to the first character that is no digit, dot, sign or dollar: "%.1f km"
        // gives "%.1f". The minimum covers a text that ends within a place, such as a lone "%" at
        // its end.
        const size_t kind = std::min(text.find_first_not_of("0123456789.-+$", 1), text.size() - 1);
        const std::string place(text.substr(0, kind + 1));
        text.remove_prefix(place.size());
        if (place == "%%") {
            filled += '%';
            continue;
        }
        const size_t dollar = place.rfind('$');
        const bool isNumbered = dollar != std::string::npos;
        // Numbers count from 1: "%2$s" takes values[1] and is written as "%s". "%0$s" wraps around
        // to a huge index, fails the size check below and stays in the text.
        const size_t index = isNumbered ? static_cast<size_t>(engine::toInt(place.substr(1))) - 1 : next;
        const auto value = index < values.size() ? written(isNumbered ? "%" + place.substr(dollar + 1) : place, values[index]) : std::nullopt;
        // Only a filled place uses up a value: in "100% sure, %d" with the value 5, "% " takes
        // nothing and "%d" still gets the 5.
        if (value && !isNumbered) ++next;
        filled += value.value_or(place);
    }
    return filled.append(text);
}

void BStringManager::loadLanguageStrings(sLanguageInfo& language, Strings& strings) {
    // Cleared before reading, so a main file that cannot be parsed leaves the language without
    // texts.
    strings.clear();
    language.stringFiles.clear();
    std::map<std::string, bool> files{{language.stringsPath, false}};
    // A file may name one that sorts before it: that one waits for the next walk.
    while (std::any_of(files.begin(), files.end(), [](const auto& file) { return !file.second; })) {
        // Loading adds to this map during the walk, which std::map allows. If "b.str" includes
        // "a.str" and "c.str", c is read in this walk and a in the next. Where files share a key,
        // the one read later wins, so path order matters and not the order of includes.
        for (auto& [path, loaded] : files) {
            if (loaded) continue;
            sSTMFileMeta& file = language.stringFiles[path];
            file.path = path;
            loadLanguageStringsFromMetaRecursively(file, strings, files);
        }
    }
}

// Calls itself nowhere: it only enters the includes into files, and the walk in
// loadLanguageStrings reads them.
void BStringManager::loadLanguageStringsFromMetaRecursively(sSTMFileMeta& file, Strings& strings, std::map<std::string, bool>& files) {
    // Marked before reading, so that a file which fails to parse is not tried forever.
    files[file.path] = true;
    rapidjson::Document document;
    if (!Helper::parseText(engine::Files::get().readText(file.path), document)) {
        engine::logError("BStringManager error. Language file parsing error!: %s", file.path.c_str());
        return;
    }
    const Json* meta = Helper::find(document, "meta");
    const Json* includes = meta ? Helper::find(*meta, "includes") : nullptr;
    if (includes && includes->IsArray()) {
        for (const Json& include : includes->GetArray()) {
            if (!include.IsString()) continue;
            file.includes.push_back(textOf(include));
            // Leaves a known path's mark alone, so files that include each other are read once
            // each.
            files.try_emplace(file.includes.back(), false);
        }
    }
    // A document without "meta" is itself the table; one with "meta" but no "keys" adds no texts,
    // which is no error.
    const Json* table = meta ? Helper::find(document, "keys") : &document;
    if (table && !loadStringsToMap(*table, strings, createCache_ ? &file.keys : nullptr))
        engine::logError("BStringManager error. Not everything in %s is a text", file.path.c_str());
}

// Returns false if something was skipped, but every member that is a text is still taken.
bool BStringManager::loadStringsToMap(const Json& table, Strings& strings, std::vector<std::string>* keys) {
    if (!table.IsObject()) {
        engine::logError("BStringManager::loadStringsToMap error. Main json value must me Object");
        return false;
    }
    bool onlyTexts = true;
    for (const auto& member : table.GetObject()) {
        if (!member.value.IsString()) {
            onlyTexts = false;
            continue;
        }
        const std::string key = textOf(member.name);
        std::string text = textOf(member.value);
        const auto [entry, isNew] = strings.try_emplace(key);
        // Must come before the assignment below: until then the entry holds the old text, and the
        // new one has not been moved away.
        if (debug_ && !isNew)
            engine::showMessageBox("String Duplicate Detected: \nKEY: \"" + key + "\" already have VALUE: \"" + entry->second + "\"\nChanged to: \"" + text + "\"",
                                   "BStringManager DEBUG MODE");
        entry->second = std::move(text);
        if (keys) keys->push_back(key);
    }
    return onlyTexts;
}
