#include "Classes/Achievements/Collectibles/CollectibleHintsService.h"

#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Hints/StoryHintsService.h"
#include "Classes/Hints/TeleportHighlightComp.h"
#include "Classes/Profile/PlayerProfile.h"

std::string CollectibleHintsService::getCurrentLocationID() { return PlayerProfile::getInstance().loadLastVisitScene(); }

CollectibleHintsService::eCollectibleHintType CollectibleHintsService::sActiveHintsData::getHintTypeById(const std::string& hintID) {
    return hintID == "PX" ? CHT_PERIMETER : hintID == "2X" ? CHT_AREA : hintID == "3X" ? CHT_SPOT : CHT_WAY;
}

void CollectibleHintsService::createHintsForCollectible(const sCollectibleInfo* collectible, bool restore) {
    if (collectible == active_.collectible) return;
    const bool isOnTheWay = collectible && active_.collectible && active_.level == CHT_WAY && collectible->collectionID == active_.collectible->collectionID;
    active_ = {};
    if (!collectible || collectible->hints.empty()) return;

    active_.collectible = collectible;
    active_.level = restore ? loadLastCollectibleHintType(*collectible) : isOnTheWay ? CHT_WAY : CHT_NONE;
    for (const sHintInfo& info : collectible->hints) {
        std::unique_ptr<HintBase> hint = StoryHintsService::createHint(info);
        if (!hint) continue;
        hint->setHintName(info.id);
        active_.hints[sActiveHintsData::getHintTypeById(info.id)] = std::move(hint);
    }
}

bool CollectibleHintsService::tryGenerateRepeatedHInt() {
    repeating_ = true;
    const bool started = generateHint();
    repeating_ = false;
    return started;
}

CollectibleHintsService::eCollectibleHintType CollectibleHintsService::chooseLevelInLocation() const {
    if (repeating_) return CHT_PERIMETER;
    switch (CollectiblesManager::getInstance().getHintsTutorialState()) {
    case CHTS_FIRST_DONE_AND_TRACKED: return CHT_PERIMETER;
    case CHTS_SECOND_DONE: return CHT_AREA;
    case CHTS_THIRD_DONE: return CHT_SPOT;
    default: break;
    }
    const std::string& closeup = active_.collectible->closeupID;
    if (!closeup.empty() && HintBase::isCUOpened(closeup)) return CHT_SPOT;
    switch (active_.level) {
    case CHT_NONE: case CHT_WAY: return CHT_PERIMETER;
    case CHT_PERIMETER: return CHT_AREA;
    case CHT_AREA: case CHT_SPOT: return CHT_SPOT;
    }
    return CHT_NONE;
}

void CollectibleHintsService::generateHintIDAndVisualComponents(std::string& hintID, HintComponents& components) {
    if (!active_.collectible || (repeating_ && active_.level != CHT_WAY)) return;
    const eCollectibleHintType level = getCurrentLocationID() == active_.collectible->locationID ? chooseLevelInLocation() : CHT_WAY;
    if (!repeating_ || level != CHT_WAY) saveCollectibleHintType(*active_.collectible, level);

    const auto found = active_.hints.find(level);
    if (found == active_.hints.end()) return;
    HintBase& hint = *found->second;
    hintID = hint.getName();
    level == CHT_WAY ? directToHintExecutionPlace(hint, components) : hint.generateComponents(components);
    if (!components.empty()) active_.level = level;
}

void CollectibleHintsService::directToHintExecutionPlace(const HintBase& hint, HintComponents& components) const {
    const std::vector<std::string> path = getPath(getCurrentLocationID(), hint.getExecutingSceneName());
    if (!path.empty()) components.push_back(TeleportHighlightComp::create(path.front()));
}

CollectibleHintsService::eCollectibleHintType CollectibleHintsService::loadLastCollectibleHintType(const sCollectibleInfo& collectible) {
    const BValue saved = PlayerProfile::getInstance().getValueFromTag("COLLECTIBLES", "CURRENT_HINT_TYPE", BValue::Null);
    const BValue &id = saved.at("collectible_id"), &level = saved.at("type");
    if (!id.checkType(BValue::STRING)) return CHT_NONE;
    if (id.getString() == collectible.id) return level.checkType(BValue::INT) ? static_cast<eCollectibleHintType>(level.getInt()) : CHT_NONE;
    saveCollectibleHintType(collectible, CHT_NONE);
    return CHT_NONE;
}

void CollectibleHintsService::saveCollectibleHintType(const sCollectibleInfo& collectible, eCollectibleHintType level) {
    PlayerProfile::getInstance().setValueToTag("COLLECTIBLES", "CURRENT_HINT_TYPE", BValue::Map{{"type", static_cast<int>(level)}, {"collectible_id", collectible.id}});
}
