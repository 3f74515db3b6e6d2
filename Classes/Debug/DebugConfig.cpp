/*
 * Reads debug_config.json into a tree of values and answers questions about it. parceConfig fills
 * params_ and works out two tables of lists from it; those tables stay as they are until the next
 * reading, while the other getters look into params_ at each call.
 */
#include "Classes/Debug/DebugConfig.h"

#include "Classes/Data/JsonFields.h"
#include "corvel/game/BCommonHelper.h"

namespace {

// Both are empty for a value of another kind.
const BValue::Map& membersOf(const BValue& value) {
    // Static because a reference is returned: a local map would be gone before the caller loops
    // over it.
    static const BValue::Map none;
    return value.isStringMap() ? value.getValueMap() : none;
}

const BValue::Vector& elementsOf(const BValue& value) {
    static const BValue::Vector none;
    return value.checkType(BValue::VECTOR) ? value.getValueVector() : none;
}

// A key enters the result only with its first accepted element. With textsOnly, {"a": ["x", 3],
// "b": []} gives a list "x" for a, and b is absent.
DebugConfig::Lists listsOf(const BValue& value, bool textsOnly) {
    DebugConfig::Lists lists;
    for (const auto& [key, list] : membersOf(value))
        for (const BValue& element : elementsOf(list))
            if (!textsOnly || element.checkType(BValue::STRING)) lists[key].push_back(element.getString());
    return lists;
}

} // namespace

DebugConfig& DebugConfig::getInstance() {
    static DebugConfig config;
    return config;
}

CheatsHelper& CheatsHelper::getInstance() {
    static CheatsHelper helper;
    return helper;
}

void DebugConfig::parceConfig() {
    const rapidjson::Document file = readJsonFile("debug_config.json");
    if (!file.IsObject()) return;
    params_.clear();
    readJson(file, params_);
    // Both tables are drawn from params_, so they have to come after it has been read.
    requiredItems_ = listsOf(params_.at("required_items"), true);
    chaptersCutscenes_ = listsOf(params_.at("chapters_cutscenens"), false);
}

engine::Size DebugConfig::getWindowsSize() const {
    // Two steps: windows_size holds an alias, and the text of the size stands under that alias.
    const BValue& size = params_.at("windows_sizes_aliases").at(params_.at("windows_size").getString());
    return size.checkType(BValue::STRING) ? engine::Size(BCommonHelper::vec2FromString(size.getString())) : engine::Size(1950, 900);
}

std::vector<std::string> DebugConfig::getRequiredInventoryItems(const std::string& key) const {
    if (!requiredItems_.contains(key)) return {};
    std::vector<std::string> items = requiredItems_.at(key);
    // The others follow in the order of their keys: with a, b and c, asking for b gives b, a, c.
    // An item in two lists comes twice.
    for (const auto& [other, more] : requiredItems_)
        if (other != key) items.insert(items.end(), more.begin(), more.end());
    return items;
}

DebugConfig::Pairs DebugConfig::getCheatsMenuCheckboxPanelElements() const {
    Pairs boxes;
    for (const auto& [name, value] : membersOf(params_.at("cheats_menu_elements").at("checkbox_panel")))
        if (value.checkType(BValue::STRING)) boxes.emplace_back(name, value.getString());
    return boxes;
}

DebugConfig::Pairs DebugConfig::getCheatsMenuButtonPanelElements() const {
    Pairs buttons;
    for (const BValue& button : elementsOf(params_.at("cheats_menu_elements").at("buttons_panel")))
        if (const BValue::Map& members = membersOf(button); !members.empty()) buttons.emplace_back(members.begin()->first, members.begin()->second.getString());
    return buttons;
}

int DebugConfig::getBtnPlusValueForAchievement(const std::string& achievement) const {
    const BValue& step = params_.at("achievements_panel_plus_btn_values").at(achievement);
    // A FLOAT or DOUBLE isn't rounded, it gives 1 as well.
    return step.checkType(BValue::INT) ? step.getInt() : 1;
}
