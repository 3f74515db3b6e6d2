/*
 * Moves interest points through three lists, pending, active and finished, as the story reaches
 * their enabling and disabling conditions. Loading fills the pending list; loadProgress() and each
 * story point reached then call advancePoints(), which passes changes on to the hints manager, and
 * listeners get the active list. Lookups search these lists by id, while requests to give or
 * interrupt a hint are forwarded to the hints manager.
 */
#include "Classes/Hints/InterestPointsManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Hints/HintsManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/TakeOut.h"

using sessions::profile;

namespace {

// Takes digits only: "0042" replaces the default, while "4a" leaves it in place.
void readMetricID(const BValue::Map& record, std::string& id) {
    const BValue* given = valueOf(record, "metric_id", BValue::STRING);
    if (given && given->getString().find_first_not_of("0123456789") == std::string::npos) id = given->getString();
}

// From the file itself: as a value, "!DOOR_OPENED" would be a size.
void readCondition(const rapidjson::Value& json, std::string_view key, Goal& goal) {
    if (const char* expression = textOf(json, key)) goal = sessions::storyGoal(expression);
}

sInterestPoint parsePointInfo(const rapidjson::Value& json) {
    BValue::Map record;
    readJson(json, record);
    sInterestPoint point;
    readValue(record, "interest_point_id", point.id);
    readValue(record, "interest_point_scene_id", point.sceneID);
    readValue(record, "interest_point_close_up_id", point.closeupID);
    readMetricID(record, point.metricID);
    readCondition(json, "enabling_condition", point.enablingCondition);
    readCondition(json, "disabling_condition", point.disablingCondition);
    // Each step first keeps its whole record as parameters, then initHintInfoFromSelfParams()
    // takes its own fields out of them.
    readValues(record, "hints", point.hints, [](const BValue& params, sHintInfo& hint) {
        hint.params = params;
        InterestPointsManager::initHintInfoFromSelfParams(hint);
    });
    return point;
}

// Null both for a missing member and for one of another type, so callers need a single test.
const rapidjson::Value* arrayOf(const rapidjson::Value& object, std::string_view key) {
    const rapidjson::Value* member = memberOf(object, key);
    return member && member->IsArray() ? member : nullptr;
}

// Answers a pointer into the vector, good only until the vector changes. Of records with the same
// id the first is found.
template <class Record> const Record* findIn(const std::vector<Record>& records, const std::string& id) {
    const auto found = std::ranges::find(records, id, &Record::id);
    return found == records.end() ? nullptr : &*found;
}

} // namespace

InterestPointsManager& InterestPointsManager::getInstance() {
    static auto* const manager = new InterestPointsManager; // outlives the scenes that give hints
    return *manager;
}

InterestPointsManager::InterestPointsManager() : hints_(std::make_unique<HintsManager>()) { sessions::story().addStoryLineListener(this); }

InterestPointsManager::~InterestPointsManager() = default;

// --- The configuration

void InterestPointsManager::loadPointsOfInterestsConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const rapidjson::Value* points = arrayOf(file, "points_of_interests");
    if (!points) return;
    // Cleared only once the new array is found, so a file without one leaves the earlier points
    // alone. Memory points wait in the same list, so their configuration has to be loaded after
    // this one.
    pendingPoints_.clear();
    for (const auto& point : points->GetArray()) pendingPoints_.push_back(parsePointInfo(point));
}

void InterestPointsManager::loadMemoriesPointOfInterestsConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const rapidjson::Value* acts = arrayOf(file, "points_of_interests_memories");
    if (!acts) return;
    for (const auto& act : acts->GetArray()) {
        const char* actID = textOf(act, "mem_act_id");
        const rapidjson::Value* points = arrayOf(act, "objectives");
        if (!actID || !*actID || !points) continue;
        std::vector<std::string>& pointIDs = memoryActs_[actID];
        // The point joins the common pending list and follows the story like the others; the act
        // keeps only its id.
        for (const auto& point : points->GetArray()) pointIDs.push_back(pendingPoints_.emplace_back(parsePointInfo(point)).id);
    }
}

void InterestPointsManager::initHintInfoFromSelfParams(sHintInfo& hint) {
    if (!hint.params.isStringMap()) return;
    // A reference, so the erasing below changes the step's own parameters: what remains is what
    // its type needs, without id and type.
    BValue::Map& params = hint.params.getValueMap();
    readValue(params, "hint_id", hint.id);
    readMetricID(params, hint.metricID);
    hint.type = HintsManager::getHintTypeFromStr(hint.params.at("hint_type").getString());
    params.erase("hint_id");
    params.erase("hint_type");
}

void InterestPointsManager::parseLocationsLinks(const std::string& path) { hints_->parseLocationsLinks(path); }

// --- Following the story

bool InterestPointsManager::advancePoints() {
    // Enabling comes before disabling, so a point with both conditions reached goes from pending
    // through active to finished in one call. This lets a loaded story catch up without replaying
    // its steps; the hints manager sees such a point added and then removed.
    const auto enabled = engine::takeOut(pendingPoints_, [](const sInterestPoint& point) { return point.enablingCondition.isReached(); });
    for (const sInterestPoint& point : enabled) hints_->addActiveInterestPoint(activePoints_.emplace_back(point));
    const auto disabled = engine::takeOut(activePoints_, [](const sInterestPoint& point) { return point.disablingCondition.isReached(); });
    for (const sInterestPoint& point : disabled) hints_->delActiveInterestPoint(finishedPoints_.emplace_back(point).id);
    return !enabled.empty() || !disabled.empty();
}

void InterestPointsManager::onStoryPointReached(const std::string&) {
    // Listeners hear of a story point only if it moved an interest point.
    if (advancePoints()) notifyChanges();
}

void InterestPointsManager::loadProgress() {
    advancePoints();
    // Unconditional, unlike onStoryPointReached(): after loading, listeners get the list even if
    // nothing moved.
    notifyChanges();
}

void InterestPointsManager::resetProgress() {
    // Has to come before the lists are emptied, as the ids are read from them.
    for (const sInterestPoint& point : activePoints_) hints_->delActiveInterestPoint(point.id);
    for (auto* points : {&finishedPoints_, &activePoints_}) {
        // Each list goes in front of what is pending. With A and B finished, C active and D
        // pending, the result is C, A, B, D. The points stay there until the next advancePoints().
        pendingPoints_.insert(pendingPoints_.begin(), points->begin(), points->end());
        points->clear();
    }
    notifyChanges();
}

void InterestPointsManager::notifyChanges() {
    listeners_.each([&](InterestPointsManagerListener& listener) { listener.onInterestPointsChanges(activePoints_); });
}

// --- Points and their steps

bool InterestPointsManager::isPointOfInterestSceneID(const std::string& sceneID) const {
    // Looks at active points only, so a scene stops counting once its last point is finished.
    return std::ranges::find(activePoints_, sceneID, &sInterestPoint::sceneID) != activePoints_.end();
}

bool InterestPointsManager::isMemoriesPoint(const std::string& pointID) const {
    return std::ranges::any_of(memoryActs_, [&](const auto& act) { return std::ranges::count(act.second, pointID) > 0; });
}

bool InterestPointsManager::isPointOfMemoriesAct(const std::string& pointID, const std::string& actID) const {
    // The act is checked first because at() needs a key that exists.
    return isMemoriesActID(actID) && std::ranges::count(memoryActs_.at(actID), pointID) > 0;
}

// Searches all three lists, so a point is found whatever its progress. The pointer leads into one
// of them and must not be kept across loading, advancing or resetting.
const sInterestPoint* InterestPointsManager::findInterestPointInfo(const std::string& pointID) const {
    for (const auto* points : {&pendingPoints_, &activePoints_, &finishedPoints_})
        if (const sInterestPoint* point = findIn(*points, pointID)) return point;
    return nullptr;
}

const sHintInfo* InterestPointsManager::findHintInfo(const std::string& pointID, const std::string& hintID) const {
    const sInterestPoint* point = findInterestPointInfo(pointID);
    return point ? findIn(point->hints, hintID) : nullptr;
}

// True only if the point is active, the step belongs to it, and the profile doesn't have it as
// completed. Empty ids are turned away before the search.
bool InterestPointsManager::checkIsHintActive(const std::string& pointID, const std::string& hintID) const {
    const sInterestPoint* point = pointID.empty() || hintID.empty() ? nullptr : findIn(activePoints_, pointID);
    return point && findIn(point->hints, hintID) && !profile().getHintCompleteProgress(pointID, hintID);
}

void InterestPointsManager::setHintCompleted(const std::string& pointID, const std::string& hintID) {
    // The search covers pending and finished points too, so a step can be completed before its
    // point is enabled; unknown ids are dropped.
    if (findHintInfo(pointID, hintID)) hints_->setHintCompleted(pointID, hintID);
}

// --- Giving hints

void InterestPointsManager::setHintsService(HintsServiceBase* service) { hints_->setHintsService(service); }
void InterestPointsManager::restorHintsService() { hints_->restorHintsService(); }
const HintsServiceBase& InterestPointsManager::getHintsService() const { return hints_->getHintsService(); }
bool InterestPointsManager::generateHint() { return hints_->generateHint(); }
void InterestPointsManager::interruptHintToPhone() { hints_->interruptHintToPhone(); }
void InterestPointsManager::interruptHintToInvItem(const std::string& itemID) { hints_->interruptHintToInvItem(itemID); }

void InterestPointsManager::interruptHintToInventoryPanel() {
    // Goes through everything owned, since an item that the running hint doesn't show is ignored
    // by the service. Once the last shown item is gone the hint ends, and the remaining calls find
    // nothing.
    for (const auto& [item, count] : InventorySystem::getInstance().getItemsVec()) interruptHintToInvItem(item);
}
