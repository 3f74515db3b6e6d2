#pragma once

#include "corvel/value/BValue.h"

#include <cstdint>
#include <string>
#include <vector>

// Reminders that the device shows while the game is away: energy is back, a gift waits. None comes at night.
class PushNotificationsManager {
public:
    static PushNotificationsManager& getInstance();

    // From any thread; it holds from the next frame on.
    void loadPushNotificationsConfig(const std::string& path);
    // While the player's progress is there.
    void enableNotifications(bool enabled);
    // Before the game goes to the background, and when it is back.
    void setupNotificationsTimers();
    void clearNotificationsTimers();
    // Times are Unix seconds. One outside the day's window is shifted into it, or else dropped.
    void setupPushNotification(const std::string& text, int64_t time, bool shift, const BValue::Map& params = {});

    // "22:30"; 0 without a colon.
    static int64_t convertStringDayTimeToSeconds(const std::string& text);
    static int64_t calculateMidnightTime(int64_t time);
    bool isTimeInNotificationEnableTimeRange(int64_t time) const;
    int64_t shiftTimeToNotificationEnableTimeRange(int64_t time) const;

private:
    struct sPushNotificationInfo {
        std::string id;
        std::string message; // a text's key
        BValue::Map individualParams;
        std::string messagesID;
        BValue::Vector messages; // each start of the game takes the next
    };
    struct Config {
        std::vector<sPushNotificationInfo> pushes;
        int64_t dayStart = 0, dayEnd = 0; // seconds after local midnight; equal for no window
    };

    static Config readConfig(const std::string& path);
    void chooseMessages();
    static void setupPushNotificationMessage(sPushNotificationInfo& push);
    void setupBonusEnergyPeriodPush(const sPushNotificationInfo& push);
    void setupEnergyRestorePush(const sPushNotificationInfo& push);
    void setupFreeBonusEnergyOfferPush(const sPushNotificationInfo& push);
    void schedule(const sPushNotificationInfo& push, int64_t time);

    Config config_;
    bool enabled_ = false, messagesChosen_ = false;
};
