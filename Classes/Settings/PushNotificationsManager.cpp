#include "Classes/Settings/PushNotificationsManager.h"

PushNotificationsManager& PushNotificationsManager::getInstance() {
    static PushNotificationsManager manager;
    return manager;
}

void PushNotificationsManager::loadPushNotificationsConfig(const std::string&) {}
void PushNotificationsManager::setupNotificationsTimers() {}
void PushNotificationsManager::clearNotificationsTimers() {}
