#pragma once

#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

// A developer's own "debug_config.json": the cheats menu, the items and comics that it offers, the window's size. All of it is optional.
class DebugConfig {
public:
    using Lists = std::map<std::string, std::vector<std::string>>;
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    static DebugConfig& getInstance();

    // A file that is missing or no object changes nothing.
    void parceConfig();

    BValue getParam(const std::string& key) const { return params_.at(key); }
    engine::Size getWindowsSize() const;
    // The key's own, then those of all others; none for an unknown key.
    std::vector<std::string> getRequiredInventoryItems(const std::string& key) const;
    const Lists& getChaptersCutscenes() const { return chaptersCutscenes_; }
    Pairs getCheatsMenuCheckboxPanelElements() const;
    Pairs getCheatsMenuButtonPanelElements() const;
    int getBtnPlusValueForAchievement(const std::string& achievement) const;

private:
    BValue params_;
    Lists requiredItems_, chaptersCutscenes_;
};

class CheatsHelper {
public:
    static CheatsHelper& getInstance();
    // This platform shows none.
    void showMessageBox(const char* title, const char* message) {}
};
