#include "Classes/Server/VXNPointsChecker.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr const char* givenPointType = "point_to_delete";

// They were dealt with at the start, and only wait to be removed.
constexpr std::string_view initPointTypes[] = {"ad_hint_reward", "ad_energy_reward", "watch_third_hint_ad", "watch_second_hint_ad"};

// The second reaches the server in one batch with the removal, and so tells whether it has heard of that.
constexpr const char *inProgressKey = "POINT_IN_PROGRESS_ID", *removedKey = "REMOVED_POINT_ID";

void savePoint(const char* key, int id) {
    PlayerProfile::getInstance().setIntToTag("PLAYER", key, id);
}

// "type:value", by itself or as the "point" of a map.
std::string pointText(const BValue& entry) {
    const BValue& text = entry.isStringMap() ? entry.at("point") : entry;
    return text.checkType(BValue::STRING) ? text.getString() : std::string();
}

} // namespace

void VXNPointsChecker::removeVXNPointCheckerListener(VXNPointsCheckerListener* listener) {
    if (listener_ == listener) listener_ = nullptr;
}

void VXNPointsChecker::setActive(bool active) {
    active_ = active;
    if (!queue_.empty() && queue_.front().isDue) processPoints();
}

void VXNPointsChecker::startProcessingPoints() {
    if (!std::exchange(started_, true)) processPoints();
}

void VXNPointsChecker::reset() {
    queue_.clear();
    dropped_.clear();
    varToAskAgain_.clear();
    given_.reset();
    clearCurrentPoint();
    started_ = false;
}

void VXNPointsChecker::clearCurrentPoint() {
    currentPoint_.reset();
    removalIsDue_ = false;
    savePoint(inProgressKey, -1);
    savePoint(removedKey, -1);
}

// --- From the server

void VXNPointsChecker::loadStartPoints(const BValue::Map& points) {
    if (!queue_.empty()) return;
    parsePointsInfoFromBValueMap(points);
    for (sPoint& point : queue_) point.cameWithStart = point.isDue = true;
    processInitPoints();
}

void VXNPointsChecker::checkGivenPoint(const BValue& playInfo) {
    if (!given_) return;
    const BValue &removed = playInfo.at("PLAYER").at(removedKey), &points = playInfo.at("POINTS");
    if (removed.checkType(BValue::INT) && removed.getInt() == given_->id) return given_.reset();
    if (points.isStringMap()) parsePointsInfoFromBValueMap(points.getValueMap());
    given_.reset();
    if (queue_.empty() || queue_.front().type != givenPointType) return dropQueue(); // they are asked for as ever
    currentPoint_ = std::move(queue_.front());
    queue_.pop_front();
    removePoint(static_cast<unsigned>(currentPoint_->id));
}

void VXNPointsChecker::parsePointsInfoFromBValueMap(const BValue::Map& points) {
    const BValue* count = valueOf(points, "POINTS_COUNT", BValue::INT);
    // A count beyond what the map holds must not keep the game busy.
    const int listed = count ? std::clamp(count->getInt(), 0, 10'000) : 0;
    for (int index = listed - 1; index >= 0; --index) {
        const auto entry = points.find(std::to_string(index));
        const std::string text = entry == points.end() ? std::string() : pointText(entry->second);
        const size_t colon = text.find(':');
        if (colon == std::string::npos || (currentPoint_ && currentPoint_->index == index)) continue;
        queue_.push_front({nextPointId_++, index, text, text.substr(0, colon), text.substr(colon + 1)});
    }
    // What was given stays given, though the server hasn't heard of it, and what waited behind it is what it was.
    auto point = queue_.begin();
    if (const auto given = std::exchange(given_, {}); given && point != queue_.end() && point->entry == given->entry) (point++)->type = givenPointType;
    for (const sPoint& earlier : std::exchange(dropped_, {})) {
        if (point == queue_.end() || point->entry != earlier.entry) break;
        point->type = earlier.type;
        (point++)->cameWithStart = earlier.cameWithStart;
    }
}

void VXNPointsChecker::processInitPoints() {
    for (sPoint& point : queue_) {
        if (!std::ranges::count(initPointTypes, point.type)) continue;
        if (listener_) listener_->processInitPoint(point);
        point.type = givenPointType;
    }
}

void VXNPointsChecker::checkPointsInfo() {
    if (!started_ || !active_) return;
    if (!varToAskAgain_.empty()) return updateMonitoringVar(std::exchange(varToAskAgain_, {}));
    if (queue_.empty()) sendCommand("update_points", {}, [this](const BValue&, const BValue& response) { onSuccessfullPointsUpdated(response); });
}

void VXNPointsChecker::onSuccessfullPointsUpdated(const BValue& response) {
    if (!queue_.empty() || !response.isStringMap()) return;
    parsePointsInfoFromBValueMap(response.getValueMap());
    if (queue_.empty()) return;
    if (queue_.front().type != "video_reward") return processPoints();
    comparedBefore_ = false;

    switch (PlayerProfile::getInstance().getLastViewedAdResourceType()) {
    case eGivenResourceType::ENERGY: return updateMonitoringVar("ENERGY", true);
    case eGivenResourceType::HINTS: return updateMonitoringVar("HINTS_AMOUNT", true);
    case eGivenResourceType::BOOSTER: return updateMonitoringVar("TIME_BOOSTER", true);
    case eGivenResourceType::SHARDS: return updateMonitoringVar("SHARDS", true);
    case eGivenResourceType::NONE: // more time for a round
    case eGivenResourceType::TOKEN:
    case eGivenResourceType::TOKEN_BOOST: return processPoints();
    default: return;
    }
}

void VXNPointsChecker::updateMonitoringVar(const std::string& name, bool atOnce) {
    const auto send = atOnce ? &VXNCmdSender::sendForcedCommand : &VXNCmdSender::sendCommand;
    (this->*send)(
        "update_monitoring_vars", BValue::Map{{"updated_var", name}},
        [this, name](const BValue&, const BValue& response) { onSuccessfullUpdateMonitoringVar(name, response); },
        [this, name](const BValue&, const BValue&) { varToAskAgain_ = name; });
}

void VXNPointsChecker::onSuccessfullUpdateMonitoringVar(const std::string& name, const BValue& response) {
    const BValue& amount = response.at(name);
    if (isNumber(amount) && processVideoRewardIfWasValidated(name, amount.getInt())) return;
    // What the player has spent meanwhile can have replaced the amount with the reward in it, which then never comes.
    if (std::exchange(comparedBefore_, true)) processPoints();
    else updateMonitoringVar(name);
}

bool VXNPointsChecker::processVideoRewardIfWasValidated(const std::string& name, int serverValue) {
    const InventorySystem& inventory = InventorySystem::getInstance();
    // Energy may have come back with time on one side only.
    const bool counted = name == "ENERGY"         ? std::abs(int64_t{serverValue} - inventory.getEnergy() - inventory.getAdReward()) <= 1
                         : name == "HINTS_AMOUNT" ? serverValue == inventory.getHintsAmount() + 1
                         : name == "TIME_BOOSTER" ? serverValue == inventory.getTimeBoosters() + 1
                                                  : serverValue == inventory.getShards() + 1;
    if (counted) processPoints();
    return counted;
}

// --- To the game, and away

void VXNPointsChecker::processPoints() {
    if (queue_.empty()) return;
    queue_.front().isDue = true;
    if (!active_ || !started_ || !listener_ || currentPoint_ || !PlayerProfile::getInstance().isProgressLoaded()) return;
    const sPoint point = std::move(queue_.front());
    queue_.pop_front();
    currentPoint_ = point;
    savePoint(inProgressKey, point.id);
    listener_->processPoint(point);
}

void VXNPointsChecker::removePoint(unsigned id) {
    if (!currentPoint_ || static_cast<unsigned>(currentPoint_->id) != id) return;
    removalIsDue_ = true;
    savePoint(removedKey, currentPoint_->id);
}

// The server removes its oldest.
void VXNPointsChecker::sendRemoval() {
    if (!std::exchange(removalIsDue_, false)) return;
    const int id = currentPoint_->id;
    sendCommand(
        "rm_older_point", {}, [this, id](const BValue&, const BValue&) { onSuccessfulPointRemoved(id); },
        [this, id](const BValue&, const BValue&) { onFailPointRemoved(id); });
}

void VXNPointsChecker::onSuccessfulPointRemoved(int id) {
    if (currentPoint_ && currentPoint_->id == id) clearCurrentPoint();
    // The list has moved up, so that the next answer names the others by smaller numbers.
    for (sPoint& point : queue_) --point.index;
    processPoints();
}

void VXNPointsChecker::onFailPointRemoved(int id) {
    if (currentPoint_ && currentPoint_->id == id) {
        given_ = currentPoint_;
        clearCurrentPoint();
    }
    dropQueue();
}
