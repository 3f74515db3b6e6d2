// How energy comes back: with time, for staying away, and for allowing notifications.
#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/AdsManager.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace {

int64_t serverTime() { return GameDirector::getInstance().getCurrentTime(); }

BProfileManager& deviceStore() { return *BGameManager::getInstance()->getProfileManager(); }

// How much energy so many seconds give, the maximum aside.
int64_t energyRestoredIn(int64_t seconds, const sEnergySystemInfo& info) {
    return info.restoreTime > 0 ? seconds / info.restoreTime * info.restoreAmount : 0;
}

// Two numbers in one saved text.
std::string joinNumbers(int64_t first, int64_t second) { return std::to_string(first) + "|" + std::to_string(second); }

std::optional<std::pair<int64_t, int64_t>> splitNumbers(const std::string& text) {
    const std::vector<std::string> parts = engine::split(text, '|');
    if (parts.size() != 2) return {};
    return std::pair<int64_t, int64_t>(std::atoll(parts[0].c_str()), std::atoll(parts[1].c_str()));
}

} // namespace

// --- With time

void InventorySystem::updateReloadConditions() {
    const bool missing = energy_ < getMaxEnergyAmount();
    if (missing == energyRestoreActive_) return;
    energyRestoreActive_ = missing;
    if (!missing) return tell(&InventorySystemListener::onInventorySystemEnergyRestoreStopped);
    setEnergyRestoreClock(serverTime());
    tell(&InventorySystemListener::onInventorySystemEnergyRestoreStarted);
}

void InventorySystem::setEnergyRestoreClock(int64_t time) {
    lastEnergyRestoreTime_ = time;
    PlayerProfile::getInstance().saveLastEnergyRestoreTime(time);
}

void InventorySystem::chechEnergyRestoreTimeExternal() {
    if (energyRestoreActive_ && !adInProgress_) restoreEnergy(serverTime());
}

void InventorySystem::restoreEnergy(int64_t now) {
    if (now == 0) return;
    if (lastEnergyRestoreTime_ == 0) return setEnergyRestoreClock(now);
    if (now < lastEnergyRestoreTime_) setEnergyRestoreClock(now - 1); // the clock was ahead
    const int64_t elapsed = now - lastEnergyRestoreTime_;
    if (elapsed == 0 || energy_ >= getMaxEnergyAmount()) return;

    tell(&InventorySystemListener::onInventorySystemUpdateEnergyRestoreRemainTime, static_cast<int>(getEnergyRestoreTime() - elapsed));
    const auto restored = static_cast<int>(std::min<int64_t>(energyRestoredIn(elapsed, energySystemInfo_), getMaxEnergyAmount() - energy_));
    if (restored <= 0) return;
    setEnergy(energy_ + restored, eEnergyOperationType::RESTORE_FOR_TIME);
    setEnergyRestoreClock(now - elapsed % getEnergyRestoreTime()); // the period under way carries over
    tell(&InventorySystemListener::onInventorySystemEnergyRestored, restored);
}

// --- When to notify

int InventorySystem::getSessionDayTimeDelta() const {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const int64_t lastStart = profile.getPlayerLastSessionStartTime(), lastFinish = profile.getPlayerLastSessionFinishTime();
    // Who is back finds what he was notified of, which went by the session before.
    const bool isBack = lastStart > lastFinish && profile.getSessionStartTimeBefore() != 0;
    const int64_t start = isBack ? profile.getSessionStartTimeBefore() : lastStart != 0 ? lastStart : serverTime();
    const int64_t end = lastFinish != 0 && lastFinish >= start ? lastFinish : serverTime();
    const int64_t delta = start + bonusPeriod - end;
    return static_cast<int>(delta >= 0 ? delta : (delta % bonusPeriod + bonusPeriod) % bonusPeriod);
}

int64_t InventorySystem::getNewEnergyRestorePushTime() const {
    const int64_t missing = getMaxEnergyAmount() - getEnergy();
    if (missing < 1) return 0;
    return serverTime() + (getEnergyRestoreAmount() > 0 ? missing / getEnergyRestoreAmount() * getEnergyRestoreTime() : 0);
}

int64_t InventorySystem::getFirstEnergyRestorePushTime() const {
    const int delta = getSessionDayTimeDelta();
    const bool fullByThen = energy_ + energyRestoredIn(delta, energySystemInfo_) >= getMaxEnergyAmount();
    return PlayerProfile::getInstance().getPlayerLastSessionFinishTime() + delta + (fullByThen ? 0 : bonusPeriod);
}

// --- For staying away

std::string InventorySystem::getStringFromEnergyAbsenceBonusType(eEnergyAbsenceBonus bonus) {
    switch (bonus) {
    case eEnergyAbsenceBonus::FIRST_BONUS: return "FIRST_BONUS";
    case eEnergyAbsenceBonus::SECOND_BONUS: return "SECOND_BONUS";
    case eEnergyAbsenceBonus::THIRD_BONUS: return "THIRD_BONUS";
    case eEnergyAbsenceBonus::FOURTH_BONUS: return "FOURTH_BONUS";
    default: return {};
    }
}

bool InventorySystem::checkBonusEnable(eEnergyAbsenceBonus bonus) const {
    const auto reward = std::ranges::find(energyAbsenceRewards_, getStringFromEnergyAbsenceBonusType(bonus), &sEnergyAbsenceInfo::id);
    return reward != energyAbsenceRewards_.end() && reward->enable;
}

int64_t InventorySystem::getBonusPeriodTime(const std::string& bonusID) const {
    const auto reward = std::ranges::find(energyAbsenceRewards_, bonusID, &sEnergyAbsenceInfo::id);
    const int64_t days = reward == energyAbsenceRewards_.end() ? 0 : reward->energyPeriod;
    return PlayerProfile::getInstance().getPlayerLastSessionFinishTime() + getSessionDayTimeDelta() + days * bonusPeriod;
}

void InventorySystem::updateBonusEnergy() {
    if (inventoryDataLoaded_ && !energyRestoreActive_) updateBonusEnergyInternal();
}

// Only the highest that is due is given; those below it count as taken.
void InventorySystem::updateBonusEnergyInternal() {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (profile.getPlayerLastSessionFinishTime() == 0) return;
    for (auto period = static_cast<int>(energyAbsenceRewards_.size()); period > std::max(0, profile.getTakenBonusEnergyPeriod()); --period) {
        const std::string id = getStringFromEnergyAbsenceBonusType(static_cast<eEnergyAbsenceBonus>(period));
        const auto reward = std::ranges::find_if(energyAbsenceRewards_, [&](const sEnergyAbsenceInfo& info) { return info.id == id && info.enable; });
        if (reward == energyAbsenceRewards_.end() || serverTime() < getBonusPeriodTime(id)) continue;

        setPushReward(reward->amountEnergy);
        profile.setTakenBonusEnergyPeriod(period);
        MetricEventsManager::getInstance().reportEvent(eMetricType::PUSH_BONUS_REWARD, {{"amount", getPushReward()}, {"object", "Local|" + id}});
        addEnergy(getPushReward(), eEnergyOperationType::RECEIVED_BONUS);
        AdsManager::getInstance().setPushRewardAvailable(true);
        return;
    }
}

// --- The reminder

void InventorySystem::onBeforeLostFocus() {
    if (remindPending_ || !canShowSystemNotificationWindow_ || !canReCheckEnergyRemindWindow_) return;
    const bool low = getEnergy() * 4 < getMaxEnergyAmount();
    PlayerProfile::getInstance().setStringToTag("PLAYER", "energy_s", low ? joinNumbers(getEnergy(), serverTime()) : "");
}

int InventorySystem::checkEnergyRemindWindow() {
    constexpr int worthReminding = 50;
    if (!canShowSystemNotificationWindow_ || !canCheckRemind_) return 0;
    const auto saved = splitNumbers(PlayerProfile::getInstance().getStringFromTag("PLAYER", "energy_s", ""));
    if (!saved || !deviceStore().getBool("push_new", false)) return 0;
    const auto [energy, time] = *saved;
    const auto lost = static_cast<int>(energy + energyRestoredIn(serverTime() - time, energySystemInfo_) - getMaxEnergyAmount());
    if (lost <= worthReminding) return 0;
    remindPending_ = true;
    return lost;
}

void InventorySystem::setNotificationEnergyShown() {
    remindPending_ = canCheckRemind_ = false;
    PlayerProfile::getInstance().setStringToTag("PLAYER", "energy_s", "");
}

// --- For allowing notifications: free energy for whoever comes back within a span of time

void InventorySystem::onCheckCanNotifyPlayer(bool allowed) {
    notificationsAllowed_ = allowed;
    BProfileManager& store = deviceStore();
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (!allowed || !store.getString("push_bonus_energy_time", "").empty()) return;
    if (!store.getBool("enable_bonus_offer", false)) return profile.setBoolToTag("PLAYER", "waiting_bonus_offer", true);

    const int delay = store.getInt("send_time_delay", 0), length = store.getInt("free_energy_time", 0);
    if (delay == 0 || length == 0 || serverTime() == 0) return;
    const bool waited = profile.getBoolFromTag("PLAYER", "waiting_bonus_offer", false);
    const int64_t start = serverTime() + (waited ? store.getInt("bonus_offer_reset_time", 82800) : delay);
    store.setString("push_bonus_energy_time", joinNumbers(start, start + length));
    store.flushData();
    profile.setBoolToTag("PLAYER", "waiting_bonus_offer", false);
}

bool InventorySystem::checkBonusEnergyOffer() {
    if (!notificationsAllowed_ || !canGiveEnergyBonus_ || PlayerProfile::getInstance().getBoolFromTag("PLAYER", "received_bonus_en", false)) return false;
    const auto span = splitNumbers(deviceStore().getString("push_bonus_energy_time", ""));
    if (!span) return false;
    const bool due = span->first < serverTime() && serverTime() < span->second;
    if (due) energyBonusGiven_ = true;
    else canGiveEnergyBonus_ = false;
    return due;
}
