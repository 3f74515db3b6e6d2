/*
 * Plans the device's local pushes from a JSON configuration. The file is parsed on the caller's
 * thread and handed to the scheduler, which puts it in place. Messages are chosen once a
 * configuration is there and notifications are enabled, whichever comes last. Planning first
 * cancels what was planned before, then sends each push by its id to a setup that works out its
 * time; setupPushNotification finally fits that time into the day's window.
 */
#include "Classes/Settings/PushNotificationsManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/social/BGameService.h"
#include "engine/core/Text.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <charconv>
#include <ctime>
#include <optional>

using namespace offerServices;

namespace {

constexpr int64_t secondsPerDay = 86400;
// Holds "start|end" in Unix seconds, as setupFreeBonusEnergyOfferPush writes it.
constexpr const char* offerWindowKey = "push_bonus_energy_time";

// In the order in which the player earns them.
constexpr std::pair<std::string_view, eEnergyAbsenceBonus> bonusPeriods[] = {
    {"FIRST_BONUS_PERIOD", eEnergyAbsenceBonus::FIRST_BONUS}, {"SECOND_BONUS_PERIOD", eEnergyAbsenceBonus::SECOND_BONUS},
    {"THIRD_BONUS_PERIOD", eEnergyAbsenceBonus::THIRD_BONUS}, {"FOURTH_BONUS_PERIOD", eEnergyAbsenceBonus::FOURTH_BONUS}};

// Of "start|end".
std::optional<int64_t> startOfWindow(const std::string& text) {
    // "1700000000|1700003600" gives 1700000000. The second part has to be there but isn't read. A
    // start that doesn't begin with a digit, or doesn't fit 32 bits, gives nothing.
    const std::vector<std::string> parts = engine::split(text, '|');
    uint32_t start = 0;
    if (parts.size() != 2 || std::from_chars(parts[0].data(), parts[0].data() + parts[0].size(), start).ec != std::errc()) return std::nullopt;
    return start;
}

} // namespace

PushNotificationsManager& PushNotificationsManager::getInstance() {
    static PushNotificationsManager manager;
    return manager;
}

// --- The configuration

PushNotificationsManager::Config PushNotificationsManager::readConfig(const std::string& path) {
    using Push = sPushNotificationInfo;
    // A push looks up its list here while it is being read, so the lists have to be read before
    // the pushes. An id without a list leaves the push with no messages.
    BValue::Map messageLists;
    const JsonFields<Push> pushFields = {
        {"id", &Push::id},
        {"individual_params", &Push::individualParams},
        {"messages_id", [&](const rapidjson::Value& json, Push& push) {
            readJson(json, push.messagesID);
            if (const BValue& list = messageLists[push.messagesID]; list.checkType(BValue::VECTOR)) push.messages = list.getValueVector();
        }}};
    const JsonFields<Config> fields = {
        {"shared_pushes_settings", [](const rapidjson::Value& json, Config& config) {
            // A time that is missing keeps its default of 0. With both missing the two are equal,
            // which means no window at all.
            if (const char* start = textOf(json, "day_time_to_enable_notify")) config.dayStart = convertStringDayTimeToSeconds(start);
            if (const char* end = textOf(json, "day_time_to_disable_notify")) config.dayEnd = convertStringDayTimeToSeconds(end);
        }},
        {"push_notifications_messages", [&](const rapidjson::Value& json, Config&) { readJson(json, messageLists); }},
        {"push_notifications_params", jsonList(&Config::pushes, pushFields)}};
    Config config;
    readJson(readJsonFile(path), config, fields);
    return config;
}

void PushNotificationsManager::loadPushNotificationsConfig(const std::string& path) {
    // The file is read right here, on the caller's thread, as the capture is made; config_ and
    // messagesChosen_ are touched only in the posted call.
    engine::Stage::get().scheduler().post([this, config = readConfig(path)] {
        config_ = config;
        messagesChosen_ = false;
        chooseMessages();
    });
}

void PushNotificationsManager::enableNotifications(bool enabled) {
    enabled_ = enabled;
    chooseMessages();
}

// Whose turn it is stands in the progress, so this waits for that.
void PushNotificationsManager::chooseMessages() {
    // The exchange runs only when enabled, so a call made too early doesn't use up the one choice
    // each configuration gets. Disabling and enabling again doesn't choose anew.
    if (!enabled_ || std::exchange(messagesChosen_, true)) return;
    for (sPushNotificationInfo& push : config_.pushes) setupPushNotificationMessage(push);
}

void PushNotificationsManager::setupPushNotificationMessage(sPushNotificationInfo& push) {
    if (push.messages.empty()) return;
    // The index is kept by list, so pushes sharing one take turns. With three messages it goes 0,
    // 1, 2 and back to 0. A stored index outside the list, a negative one included since the cast
    // makes it huge, picks nothing and starts over at 0. The check for an empty list above keeps
    // size() - 1 from wrapping.
    const auto index = static_cast<size_t>(profile().getPushNotificationMessageIndex(push.messagesID));
    if (index < push.messages.size() && push.messages[index].checkType(BValue::STRING)) push.message = push.messages[index].getString();
    profile().savePushNotificationMessageIndex(push.messagesID, index < push.messages.size() - 1 ? static_cast<int>(index + 1) : 0);
}

// --- The day's window

int64_t PushNotificationsManager::convertStringDayTimeToSeconds(const std::string& text) {
    const size_t colon = text.find(':');
    // "22:30" gives 22 * 3600 + 30 * 60 = 81000.
    return colon == std::string::npos ? 0 : engine::toInt(text.substr(0, colon)) * int64_t{3600} + engine::toInt(text.substr(colon + 1)) * int64_t{60};
}

int64_t PushNotificationsManager::calculateMidnightTime(int64_t time) {
    const std::time_t moment = time;
    std::tm date{};
    // Both conversions use the device's time zone, so the result is the Unix time of the local
    // midnight before the given moment.
    localtime_r(&moment, &date);
    date.tm_hour = date.tm_min = date.tm_sec = 0;
    return std::mktime(&date);
}

bool PushNotificationsManager::isTimeInNotificationEnableTimeRange(int64_t time) const {
    const int64_t timeOfDay = time - calculateMidnightTime(time);
    // Both ends belong to the window. From 09:00 to 21:00, that is 32400 to 75600, a push at
    // 21:00:00 passes and one at 21:00:01 doesn't.
    return config_.dayStart == config_.dayEnd || (config_.dayStart <= timeOfDay && timeOfDay <= config_.dayEnd);
}

int64_t PushNotificationsManager::shiftTimeToNotificationEnableTimeRange(int64_t time) const {
    // Gives the next start of the window after the time. With a start at 09:00, 03:00 moves to
    // 09:00 of the same day and 22:00 to 09:00 of the next.
    const int64_t start = calculateMidnightTime(time) + config_.dayStart;
    return time >= start ? start + secondsPerDay : start;
}

// --- Scheduling

void PushNotificationsManager::clearNotificationsTimers() {
    if (enabled_) BGameService::getInstance().cancelAllLocalPushes();
}

void PushNotificationsManager::setupNotificationsTimers() {
    // Without this, each further call would add the same pushes a second time.
    clearNotificationsTimers();
    if (!enabled_) return;
    for (const sPushNotificationInfo& push : config_.pushes) {
        if (push.id == "FIRST_ENERGY_RESTORE") setupEnergyRestorePush(push);
        else if (push.id == "FREE_BONUS_ENERGY_OFFER") setupFreeBonusEnergyOfferPush(push);
        else setupBonusEnergyPeriodPush(push);
    }
}

void PushNotificationsManager::setupPushNotification(const std::string& text, int64_t time, bool shift, const BValue::Map& params) {
    const int64_t now = serverTime();
    // A moment already past never suits, even inside the window. It is shifted from its own day,
    // so the result may still lie in the past, and the check on the delay then drops it. At 20:00,
    // a push due at 23:00 with a window from 09:00 to 21:00 gets a delay of 13 hours, 46800
    // seconds.
    const bool suits = time >= now && isTimeInNotificationEnableTimeRange(time);
    const int64_t delay = (suits ? time : shiftTimeToNotificationEnableTimeRange(time)) - now;
    if ((!suits && !shift) || delay < 0 || text.empty()) return;
    BGameService::PushFields fields;
    for (const auto& [name, value] : params) fields[name] = value.getString();
    BGameService::getInstance().sendNotificationPush(text, static_cast<double>(delay), "", fields);
}

void PushNotificationsManager::schedule(const sPushNotificationInfo& push, int64_t time) {
    setupPushNotification(gui::translated(push.message), time, true);
}

void PushNotificationsManager::setupBonusEnergyPeriodPush(const sPushNotificationInfo& push) {
    const auto* period = std::ranges::find_if(bonusPeriods, [&](const auto& known) { return known.first == push.id; });
    // The place in bonusPeriods is compared with the number stored in the progress: a stored 2
    // skips the first and second periods and lets the third through. An id that isn't in the table
    // ends here as well.
    if (period == std::end(bonusPeriods) || profile().getTakenBonusEnergyPeriod() > period - bonusPeriods) return;
    if (!inventory().checkBonusEnable(period->second)) return;
    schedule(push, inventory().getBonusPeriodTime(InventorySystem::getStringFromEnergyAbsenceBonusType(period->second)));
}

void PushNotificationsManager::setupEnergyRestorePush(const sPushNotificationInfo& push) {
    // Zero means that there is nothing to remind of.
    if (const int64_t full = inventory().getNewEnergyRestorePushTime()) schedule(push, full);
}

void PushNotificationsManager::setupFreeBonusEnergyOfferPush(const sPushNotificationInfo& push) {
    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    std::optional<int64_t> start = startOfWindow(device.getString(offerWindowKey, ""));
    if (!start || !device.getBool("enable_bonus_offer", false) || playerFlag("received_bonus_en") || inventory().isEnergyBonusGiven()) return;

    // Moves a start that has passed on by whole periods, rounded up, to the first one not before
    // now. With a period of 82800 and a start 100000 seconds ago it moves by 2 * 82800 = 165600,
    // which is 65600 seconds ahead. A start exactly now stays. The check on the period guards the
    // division.
    if (const int64_t late = serverTime() - *start; late >= 0) {
        const int64_t period = device.getInt("bonus_offer_reset_time", 82800);
        if (period <= 0) return;
        *start += (late + period - 1) / period * period;
        // Stored so that the next call counts on from the moved window.
        device.setString(offerWindowKey, std::to_string(*start) + "|" + std::to_string(*start + device.getInt("free_energy_time", 3600)));
        device.flushData();
    }
    schedule(push, *start);
    // Reached only when the offer passed the checks above, and set even if setupPushNotification
    // dropped the push.
    inventory().setCanGiveEnergyBonus(true);
}
