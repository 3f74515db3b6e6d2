#pragma once

#include "corvel/text/BLabelConfig.h"
#include "engine/core/ListenerList.h"
#include "engine/core/RefCounted.h"

#include <rapidjson/fwd.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

class BRichText;
class NModuleLabelConfig;
namespace engine {
class Label;
class Node;
}

// Numbered and named as saved games and files know them.
enum class LanguageType {
    ENGLISH, CHINESE, FRENCH, ITALIAN, GERMAN, SPANISH, DUTCH, RUSSIAN, KOREAN, JAPANESE,
    HUNGARIAN, PORTUGUESE, ARABIC, NORWEGIAN, POLISH, TURKISH, UKRAINIAN, ROMANIAN, BULGARIAN,
};

class BStringManagerListener {
public:
    virtual void onBStringManagerLanguageChanged(LanguageType language, const std::string& code) = 0;
    virtual ~BStringManagerListener() = default;
};

// The texts of the current language by key, and its label configurations by id.
// Labels made here change with the language.
class BStringManager {
public:
    template <class T> using ById = std::map<std::string, T, std::less<>>;
    using Strings = ById<std::string>;
    using LabelConfigs = ById<sLabelConfig>;

    struct sSTMFileMeta {
        std::string path;
        std::vector<std::string> includes;
        std::vector<std::string> keys; // those it defines; known only with the cache
    };
    using FileMetas = std::map<std::string, sSTMFileMeta>;

    struct sLanguageInfo {
        LanguageType language = LanguageType::ENGLISH;
        std::string stem; // names the files that aren't named otherwise
        std::string stringsPath, labelsPath;
        FileMetas stringFiles, labelFiles;
    };
    using Languages = std::map<LanguageType, sLanguageInfo>;

    virtual ~BStringManager() = default;
    // The cache remembers which file each key came from, for saving.
    void init(bool createCache) { createCache_ = createCache; }
    // Takes the listeners and the labels on the screen over from a manager about to go.
    void takeOver(BStringManager& former);
    // Whether keys defined twice are reported in a message box.
    void setIsDebugModeEnabled(bool enabled) { debug_ = enabled; }

    void addBStringManagerListener(BStringManagerListener* listener) { listeners_.add(listener); }
    void delBStringManagerListener(BStringManagerListener* listener) { listeners_.remove(listener); }

    // --- Languages. The codes are the framework's own. What is unknown is English.
    static std::string getLanguageCodeFromLanguageType(LanguageType language);
    static LanguageType getLanguageTypeFromLanguageCode(std::string_view code);
    static std::string getStringFromLanguageType(LanguageType language);
    static LanguageType getLanguageTypeFromString(std::string_view name);
    static std::vector<LanguageType> getEngineSupportedLanguages();

    // Paths and stem may be empty; the usual ones are used then.
    void addSupportedLanguage(LanguageType language, const std::string& stringsPath, const std::string& labelsPath, const std::string& stem);
    void delSupportedLanguage(LanguageType language);
    const Languages& getSupportedLanguages() const { return languages_; }
    // Does nothing for the current language, other than English, unless forced.
    void setupLanguage(LanguageType language, bool force);
    LanguageType getLanguageType() const { return language_; }
    const std::string& getStringsSearchPath() const { return stringsFolder_; }
    const std::string& getLabelConfSearchPath() const { return labelsFolder_; }

    // --- Texts. An unknown key reads as the empty text.
    const std::string& getString(std::string_view key) const;
    const Strings& getStringsMap() const { return strings_; }
    // Fills the places of a text as printf does: "%d keys", "%2$s and %1$s". Translators write such texts, so a place
    // that asks for a value that isn't there, or for something unknown, stays as it is written.
    static std::string fillText(std::string_view text, const std::vector<BValue>& values);
    void loadLanguageStrings(sLanguageInfo& language, Strings& strings);
    // Loads one file, and adds those that it includes to the files to load.
    void loadLanguageStringsFromMetaRecursively(sSTMFileMeta& file, Strings& strings, std::map<std::string, bool>& files);
    // False where something in the table isn't a text; the rest is taken.
    bool loadStringsToMap(const rapidjson::Value& table, Strings& strings, std::vector<std::string>* keys);

    // --- Labels
    static std::string getStringFromLabelType(eLabelType type);
    static eLabelType getLabelTypeFromString(std::string_view name);
    // A file that can't be read leaves the configurations as they are.
    void loadLabelConfigsToMap(const std::string& path, LabelConfigs& configs);
    const sLabelConfig* getLabelConfig(std::string_view id) const;
    const LabelConfigs& getLabelConfigsMap() const { return labelConfigs_; }
    // Null where there is no such configuration or its font is missing. The kind asked for counts, not the configuration's.
    engine::RefPtr<engine::Label> createLabel(const std::string& id, eLabelType kind);
    engine::RefPtr<BRichText> createRichText(const std::string& id);
    // The file of a configuration's font.
    static std::string getFontPath(const std::string& fontId);
    // The module of a label that goes.
    void unhandleLabel(NModuleLabelConfig* module) { labels_.remove(module); }

    // --- Editing. In multi-language mode the texts and configurations of all languages are held at once.
    void setIsMultiLanguageMode(bool enabled);
    bool isMultilanguageMode() const { return multiLanguage_; }
    void addString(const std::string& key, const std::string& text);
    void updateString(const std::string& oldKey, const std::string& newKey, std::string text);
    void delString(const std::string& key);
    void updateStringsMapForCurrentLanguage(const Strings& strings);
    void addLabelConfig(const std::string& id, const sLabelConfig& config);
    // Parameters that are stored already stay, and are handed back.
    void updateLabelConfig(const std::string& oldId, const std::string& newId, sLabelConfig& config);
    void delLabelConfig(const std::string& id);
    void cloneLabelConfToMultiMap(const std::string& id);
    void cleanupLanguagesMaps();
    // Starts a language with the files, texts and labels of another; in multi-language mode only.
    void cloneLanguageConfigs(LanguageType source, LanguageType target);

    // --- Saving, into the folder set for it; each key goes back into the file it came from.
    void setSaveFolderPath(const std::string& path);
    const std::string& getSaveFolderPath();
    // Of all languages in multi-language mode, else of the current one.
    void saveStringsFiles();
    void saveStringsFileForCurrentLanguage();
    void saveLabelConfigsFiles();
    void saveLabelConfigFileForCurrentLanguage();
    void saveLanguageStringsToFile(const sLanguageInfo& language, const Strings& strings);
    void saveLabelConfigsToFile(const std::string& path, const LabelConfigs& configs);
    void saveStringsToFile(const std::string& path, const Strings& strings);

private:
    void handleLabel(engine::Node& label, const std::string& id, const sLabelConfig& config);
    void rebindLabels(const std::string& oldId, const std::string& newId);
    void loadIntoMultiMaps(sLanguageInfo& language);

    bool createCache_ = false, debug_ = false, multiLanguage_ = false;
    engine::ListenerList<BStringManagerListener> listeners_;
    engine::ListenerList<NModuleLabelConfig> labels_;
    Languages languages_;
    Strings strings_;
    LabelConfigs labelConfigs_;
    std::map<LanguageType, Strings> stringsByLanguage_;
    std::map<LanguageType, LabelConfigs> labelConfigsByLanguage_;
    LanguageType language_ = LanguageType::ENGLISH;
    std::string stringsFolder_ = "locale/strings/", labelsFolder_ = "locale/labels/", saveFolder_;
};
