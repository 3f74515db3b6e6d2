/*
 * Tracks the purchased templates, matches them to the zones of the map and puts together what the
 * next round needs. A round takes its templates from getHOTemplatesToUse and its spawner settings
 * from the mode's configuration, changed by the current difficulty. Purchases are written to the
 * shared save as they happen, whereas the chosen zone stays in memory. The same current zone,
 * modifiers and difficulty also feed the metric parameters.
 */
#include "Classes/Memories/MemoriesManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Memories/Spawning/MemoriesSpawner.h"
#include "Classes/Profile/PlayerProfile.h"
#include "engine/core/Text.h"

#include <algorithm>

// --- The map

bool MemoriesManager::isTemplatePurchased(eHOTemplateID id) const { return std::ranges::count(purchasedTemplates_, id) > 0; }

// Purchases are kept in the order they were made, so both lists are copied and sorted before
// comparing. With {3, 1} purchased, asking for {1} is true, but false if exact, which wants the
// same set. An empty request is false either way.
bool MemoriesManager::areTemplatesPurchased(HOTemplates templates, bool exact) const {
    HOTemplates purchased = purchasedTemplates_;
    std::ranges::sort(templates);
    std::ranges::sort(purchased);
    return !templates.empty() && (exact ? purchased == templates : std::ranges::includes(purchased, templates));
}

void MemoriesManager::addPurchasedTemplates(const HOTemplates& templates) {
    const size_t before = purchasedTemplates_.size();
    // Checking against the growing list also drops ids repeated within the argument.
    for (const eHOTemplateID id : templates)
        if (!isTemplatePurchased(id)) purchasedTemplates_.push_back(id);
    // The whole list is written under the key that loadProgress reads, and only if something was
    // added.
    if (purchasedTemplates_.size() > before) saveShared("PURCH_HO_TPL", BValue::Vector(purchasedTemplates_.begin(), purchasedTemplates_.end()));
}

HOTemplates MemoriesManager::parseZoneTemplate(ID zone) {
    HOTemplates templates;
    // Only pieces made of digits count: "zone_1_2" gives 1 and 2, plain "zone" gives nothing.
    for (const std::string& piece : engine::split(zone, '_'))
        if (!piece.empty() && piece.find_first_not_of("0123456789") == std::string::npos) templates.push_back(engine::toInt(piece));
    return templates;
}

std::string MemoriesManager::getZoneNodeNameFromPurchasedTemplates(const HOTemplates& templates) const {
    HOTemplates sorted = templates;
    std::ranges::sort(sorted);
    // The first zone wins that contains all the given templates and is itself fully purchased;
    // otherwise the plain "zone" is returned. std::ranges::includes needs both sides sorted, so
    // every zone has to list its templates in ascending order.
    for (const MemoryZone& zone : memoryZones)
        if (!sorted.empty() && std::ranges::includes(zone.templates(), sorted) && areTemplatesPurchased(zone.templates(), false)) return "zone_" + zone.id();
    return "zone";
}

sMemoriesHOTemplateInfo MemoriesManager::getMemoriesHOTemplate(ID name) const {
    // Templates are found by their skin string, not their number. An unknown name gives a default
    // record, not an error.
    const auto found = std::ranges::find(hoTemplatesInfo_, name, &sMemoriesHOTemplateInfo::getSkinStr);
    return found != hoTemplatesInfo_.end() ? *found : sMemoriesHOTemplateInfo();
}

// --- The next round

bool MemoriesManager::isLastMemoriesHOSessionCompleted() { return PlayerProfile::getInstance().getBoolFromTag("MEMORIES", "SM_RESET", true); }

void MemoriesManager::setCurrentZoneTemplate(HOTemplates templates) {
    // Sorting makes the order of selection irrelevant and puts the lowest id in front, which
    // getDefaultMetricParams relies on.
    std::ranges::sort(templates);
    currentZoneTemplate_ = std::move(templates);
}

std::vector<std::string> MemoriesManager::getHOTemplatesToUse() {
    // Debug templates come first, then the chosen zone, then a random zone among the fully
    // purchased ones. With none of these the list is empty.
    if (useDebugHoTemplates_) return debugTemplates_;
    HOTemplates templates = currentZoneTemplate_;
    if (templates.empty()) {
        std::vector<MemoryZone> bought;
        // The drawn zone is not stored in currentZoneTemplate_, so the next call draws again and
        // the metrics carry no template_id for such a round.
        std::ranges::copy_if(memoryZones, std::back_inserter(bought), [this](const MemoryZone& zone) { return areTemplatesPurchased(zone.templates(), false); });
        // Never the last of several, or a seed would bring back another round.
        if (!bought.empty()) templates = bought[spawner_->getRandom().generateInt(0, static_cast<int>(bought.size()) - 1)].templates();
    }
    std::vector<std::string> names;
    // A temporary record is enough to form the name, the same one that getMemoriesHOTemplate
    // searches by.
    for (const eHOTemplateID id : templates) names.push_back(sMemoriesHOTemplateInfo{id}.getSkinStr());
    return names;
}

// The truth value turns into a number: 1 for a mirrored scene, 0 otherwise.
int MemoriesManager::getCurrentSceneOrientation() const { return std::ranges::count(currentHoModifiers_, HOGM_MIRROR) > 0; }

// The pointer leads into difficultyModifiers_, so do not keep it across another parse of the
// configuration. An unknown difficulty gives null.
const MemoriesDifficultyModifier* MemoriesManager::getDifficultyModifierForDifficulty(ID difficulty) const {
    const auto found = std::ranges::find(difficultyModifiers_, difficulty, &MemoriesDifficultyModifier::getName);
    return found != difficultyModifiers_.end() ? &*found : nullptr;
}

BValue::Map MemoriesManager::getItemSpawnerInfo(eHOMode mode, ID difficulty) const {
    const BValue* ofMode = valueOf(itemGeneratorInfo_, GameDirector::getStringFromHOMode(mode), BValue::MAP);
    if (!ofMode) return {};
    // Works on a copy, so the modifier does not pile up on the stored settings from call to call.
    // Without a modifier the mode's settings are returned as they are.
    BValue::Map settings = ofMode->getValueMap();
    if (const MemoriesDifficultyModifier* modifier = getDifficultyModifierForDifficulty(difficulty)) modifier->modify(settings);
    return settings;
}

BValue::Map MemoriesManager::getCurrentItemSpawnerInfo() const { return getItemSpawnerInfo(GameDirector::getInstance().getCurrentHOMode(), currentDifficulty_); }

// Replaces all settings of the mode; the difficulty modifier is still applied on top when they are
// read.
void MemoriesManager::setItemSpawnerInfo(eHOMode mode, BValue::Map info) { itemGeneratorInfo_[GameDirector::getStringFromHOMode(mode)] = std::move(info); }

// --- Reports

std::string MemoriesManager::getTemplateStringForMetric(eHOTemplateID id) {
    // Only the zone's first template is compared, so an id that stands first in no zone gives an
    // empty text. The number is the position counted from 1: the third zone reports "template_3",
    // and reordering memoryZones would change the reports.
    const auto zone = std::ranges::find(memoryZones, id, &MemoryZone::first);
    return zone != memoryZones.end() ? "template_" + std::to_string(zone - memoryZones.begin() + 1) : "";
}

BValue::Map MemoriesManager::getDefaultMetricParams() const {
    BValue::Map params{{"mode_id", GameDirector::getStringFromHOMode(GameDirector::getInstance().getCurrentHOMode())},
                       {"modifier_id", DataManager::getStringFromModifiersVec(currentHoModifiers_)},
                       {"difficulty_level", currentDifficulty_}};
    if (!currentZoneTemplate_.empty()) params["template_id"] = getTemplateStringForMetric(currentZoneTemplate_.front());
    return params;
}

const BValue::Map& MemoriesManager::getMemoriesDebugInfo() const { return spawner_->getStatistics(); }

void MemoriesManager::tryOpenMemoriesDebugInfo() const {
    // The old window has to go before the new one is asked for with the current statistics.
    GuiManager::getInstance().unregisterWindowAndCleanup("MEM_HO_INFO_POPUP");
    GuiManager::getInstance().addOpenWndAction("MEM_HO_INFO_POPUP", getMemoriesDebugInfo());
}
