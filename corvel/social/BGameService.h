#pragma once

#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

namespace engine {
class Sprite;
}

// The device's game service: accounts, achievements and leaderboards.
class BGameService {
public:
    class BGameServiceListener {
    public:
        virtual void onGameServiceIndentificationDeviceID(std::string id) {}
        virtual void onGameServiceAuthentificatePlayer(bool success, const std::string& id, const std::string& name, const std::string& error) {}
        virtual void onGameServiceAuthentificatePlayerWithAccessToken(bool success, const std::string& id, const std::string& name, const std::string& token) {}
        virtual void onGameServicePostAchievement(bool success, const std::string& achievement) {}
        virtual void onGameServiceAchievementsViewShow() {}
        virtual void onGameServiceAchievementsViewHide() {}
        virtual void onGameServiceLeaderboardInfoRecieved(std::string leaderboard, std::vector<std::map<std::string, BValue>> entries) {}
        virtual void onGameServicePostLeaderboardScore(bool success, const std::string& leaderboard) {}
        virtual void onGameServiceLoadedUserIcon(const std::string& user, engine::Sprite* icon) {}
        virtual void onAppVersionsReceived(const std::string& current, const std::string& newest) {}
        virtual void onCheckCanShowNotificationPermissionPopup(bool can) {}
        virtual void onCheckCanNotifyPlayer(bool can) {}
        virtual ~BGameServiceListener() = default;
    };
};
