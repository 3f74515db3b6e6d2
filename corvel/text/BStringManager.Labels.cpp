/*
 * Reads label configurations from JSON and builds labels from them. The create methods look an id
 * up in the current table, take the text from the current language and the font from the resource
 * manager, and pass the new label to handleLabel. That step registers it, so that later changes of
 * language or configuration reach it.
 */
#include "corvel/text/BStringManager.h"

#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BRichText.h"
#include "corvel/value/BJsonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/NModuleLabelConfig.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Label.h"

#include <algorithm>

using engine::Label;
using engine::RefPtr;

namespace {

// In the order of eLabelType, since positions are cast to types and back: "TTF_FONT" at index 3 is
// LT_TTF_FONT.
constexpr std::string_view labelTypes[] = {"NONE", "SYS_FONT", "BM_FONT", "TTF_FONT", "RICH_TEXT"};

// Takes what is there; the rest stays as it is.
void readConfig(const rapidjson::Value& json, sLabelConfig& config) {
    // Calls take only if the member exists, which is how an absent one leaves its field untouched.
    const auto read = [&](const char* name, auto&& take) {
        const auto member = json.FindMember(name);
        if (member == json.MemberEnd()) return;
        BValue value;
        BJsonHelper::parseBValueFromJsonValue(member->value, value);
        take(value);
    };
    read("font_id", [&](const BValue& value) { config.fontId = value.getString(); });
    read("type", [&](const BValue& value) { config.type = static_cast<eLabelType>(value.getInt()); });
    read("string_id", [&](const BValue& value) { config.stringId = value.getString(); });
    if (const auto params = json.FindMember("params"); params != json.MemberEnd()) BGDManagerHelper::parseBGDNodeParamsMap(params->value, config.params);
}

} // namespace

std::string BStringManager::getStringFromLabelType(eLabelType type) {
    const auto index = static_cast<size_t>(type);
    // A negative type turns into a huge index, so this one comparison sends both ends of the range
    // to "NONE".
    return std::string(labelTypes[index < std::size(labelTypes) ? index : 0]);
}

eLabelType BStringManager::getLabelTypeFromString(std::string_view name) {
    const auto found = std::find(std::begin(labelTypes), std::end(labelTypes), name);
    // The match is exact, capitals included; an unknown name gives LT_NONE.
    return found == std::end(labelTypes) ? LT_NONE : static_cast<eLabelType>(found - labelTypes);
}

void BStringManager::loadLabelConfigsToMap(const std::string& path, LabelConfigs& configs) {
    rapidjson::Document document;
    if (!BGDManagerHelper::parseText(engine::Files::get().readText(path), document)) {
        engine::logError("BStringManager error. Language file parsing error!: %s", path.c_str());
        return;
    }
    // Cleared only after the file has been parsed, so that a broken file leaves the former
    // configurations in place.
    configs.clear();
    for (const auto& member : document.GetObject()) {
        const std::string id(member.name.GetString(), member.name.GetStringLength());
        // If an id occurs twice in a file, the second is read over the first: members it lacks
        // keep the first one's values. A value that is no object is logged and adds no entry.
        if (member.value.IsObject()) readConfig(member.value, configs[id]);
        else engine::logError("BStringManager error. \"%s\" in %s is no label configuration", id.c_str(), path.c_str());
    }
}

// The pointer leads into the current table. It must not be kept across a change of language or the
// removal of the id.
const sLabelConfig* BStringManager::getLabelConfig(std::string_view id) const {
    const auto found = labelConfigs_.find(id);
    return found == labelConfigs_.end() ? nullptr : &found->second;
}

std::string BStringManager::getFontPath(const std::string& fontId) {
    const BResourceManager* resources = BGameManager::getInstance()->getResourceManager();
    // Empty as long as the game manager has no resource manager.
    return resources ? resources->getResPath(fontId) : std::string();
}

// The caller's kind decides, not the type in the configuration. Kinds other than TTF and BM fonts
// give null, as does an unknown id.
RefPtr<Label> BStringManager::createLabel(const std::string& id, eLabelType kind) {
    const sLabelConfig* config = getLabelConfig(id);
    if (!config) return nullptr;
    RefPtr<Label> label;
    if (kind == LT_TTF_FONT) label = Label::create(getString(config->stringId), engine::TrueTypeFont{getFontPath(config->fontId)});
    if (kind == LT_BM_FONT) label = Label::create(getString(config->stringId), engine::BitmapFont{getFontPath(config->fontId)});
    if (label) handleLabel(*label, id, *config);
    return label;
}

RefPtr<BRichText> BStringManager::createRichText(const std::string& id) {
    const sLabelConfig* config = getLabelConfig(id);
    // Unlike createLabel, this one insists on the configuration's own type.
    if (!config || config->type != LT_RICH_TEXT) return nullptr;
    auto text = BRichText::createWithLabelConfig(*config);
    text->setContentSize({100, 100});
    handleLabel(*text, id, *config);
    return text;
}

void BStringManager::handleLabel(engine::Node& label, const std::string& id, const sLabelConfig& config) {
    auto* module = BGDHelper::getModuleLabelConfig(&label, true);
    module->setupLabelConfig(id, config);
    // Without this, setupLanguage and rebindLabels would not find the label, and it would keep its
    // first text and look.
    labels_.add(module);
}
