#pragma once

#include <string>

// Reminders that the device shows while the game is away: energy is back, a gift waits.
class PushNotificationsManager {
public:
    static PushNotificationsManager& getInstance();

    void loadPushNotificationsConfig(const std::string& path);
    void enableNotifications(bool enabled) { enabled_ = enabled; }
    // Before the game goes to the background, and when it is back.
    void setupNotificationsTimers();
    void clearNotificationsTimers();

private:
    bool enabled_ = false;
};
