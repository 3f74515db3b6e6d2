#pragma once

#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <functional>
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

    static BGameService& getInstance();
    bool init() { return true; }

    // They hear of everything on the main thread.
    void addListener(BGameServiceListener* listener) { listeners_.add(listener); }
    void removeListener(BGameServiceListener* listener) { listeners_.remove(listener); }
    // From any thread.
    void tell(std::function<void(BGameServiceListener&)> event);

    // --- Signing in: without a view, or with one
    void authentificatePlayer();
    void showGamePlayerLoginView();
    void setPlayerIdForFirebase(const std::string& playerID);

    // --- Notifications. This platform asks for its permission by itself.
    void requestNotificationPermission(bool) {}
    void checkCanShowNotificationPermissionPopup();

private:
    BGameService() = default;

    engine::ListenerList<BGameServiceListener> listeners_;
};
