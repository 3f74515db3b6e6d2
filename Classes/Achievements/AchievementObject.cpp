#include "Classes/Achievements/AchievementObject.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Profile/PlayerProfile.h"

#include <cstdlib>

void sStageInfo::moveTo(eAchievementState state) {
    actual.state = state;
    actual.timestamp = GameDirector::getInstance().getCurrentTime();
    if (state == ACH_FULFILLED) dirty = true;
    if (state == ACH_COMPLETED) visible = actual;
}

void AchievementObject::pay(sStageInfo& stage, const std::string& rewardID) {
    if (!stage.isOwed()) return;
    stage.accrued = true;
    InventorySystem::getInstance().addEnergy(stage.energyReward, eEnergyOperationType::ACHIEVEMENT_REWARD, {{"rew_id", rewardID}});
    saveState();
    formRewardMetric(stage.energyReward);
}

void AchievementObject::formCompleteMetric() const {
    MetricEventsManager::getInstance().reportEvent(eMetricType::ACHIEVEMENT_COMPLETE, getMetricParams(ACH_FULFILLED));
}

void AchievementObject::formRewardMetric(int amount) const {
    BValue::Map params = getMetricParams(ACH_COMPLETED);
    params.insert({{"resource_id", "ENERGY"}, {"amount", amount}});
    MetricEventsManager::getInstance().reportEvent(eMetricType::ACHIEVEMENT_REWARD, params);
}

// --- The saved form

void AchievementObject::saveToProfile(const BValue& value) const { PlayerProfile::getInstance().setValueToTag("ACHIEVEMENTS", id_, value); }

BValue AchievementObject::loadFromProfile() const { return PlayerProfile::getInstance().getValueFromTag("ACHIEVEMENTS", id_, BValue::Null); }

BValue::Map AchievementObject::progressToBValueMap(const sStageProgress& progress, bool withCount) {
    BValue::Map saved{{"STATE", static_cast<int>(progress.state)}, {"TS", std::to_string(progress.timestamp)}};
    if (withCount) saved["PROGRESS"] = progress.progress;
    return saved;
}

void AchievementObject::progressFromBValueMap(sStageProgress& progress, const BValue& saved) {
    if (const BValue& count = saved.at("PROGRESS"); count.checkType(BValue::INT)) progress.progress = count.getInt();
    if (const BValue& state = saved.at("STATE"); state.checkType(BValue::INT)) progress.state = static_cast<eAchievementState>(state.getInt());
    if (const BValue& time = saved.at("TS"); time.checkType(BValue::STRING)) progress.timestamp = std::strtoll(time.getString().c_str(), nullptr, 10);
}

void AchievementObject::loadFlag(bool& flag, const BValue& saved) {
    if (saved.checkType(BValue::BOOL)) flag = saved.getBool();
}
