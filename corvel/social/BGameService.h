#pragma once

#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

enum class LanguageType;
enum eGameServiceLeaderboardScoreTime : int { GSLST_ALL_TIME, GSLST_WEEK, GSLST_TODAY };
namespace engine {
class Sprite;
}

// The device's game service: accounts, achievements, notifications for later. Java does the work; what this platform lacks does nothing.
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
    void update(float) {}

    // They hear of everything on the main thread.
    void addListener(BGameServiceListener* listener) { listeners_.add(listener); }
    void removeListener(BGameServiceListener* listener) { listeners_.remove(listener); }
    // From any thread.
    void tell(std::function<void(BGameServiceListener&)> event);

    // --- Signing in: without a view, or with one
    void authentificatePlayer();
    void showGamePlayerLoginView();
    void showPlayerLoginView();
    void playerLogout();
    void checkAuthentificatedAccessToken();
    void indentificationDeviceID() {}
    void setPlayerIdForFirebase(const std::string& playerID);

    // --- Achievements and leaderboards
    void postAchievement(const std::string& id, float progress, int count);
    void showAchievementsView();
    void loadLeaderboard(const std::string& id, int count, bool friendsOnly, eGameServiceLeaderboardScoreTime span, bool aroundPlayer) {}
    void postScoreToLeaderboard(const std::string& id, int score) {}

    // --- Notifications, in so many seconds; this platform shows their text alone, and asks for its permission by itself.
    using PushFields = std::map<std::string, std::string>;
    void sendLocalPush(const std::string& text, double delay, const std::string& title, const PushFields& fields);
    void sendNotificationPush(const std::string& text, double delay, const std::string& title, const PushFields& fields);
    // At once, so that those sent next stay. The first takes both kinds back.
    void cancelAllLocalPushes();
    void cancelAllNotificationPushes();
    bool isSilentPushNotificationSupported() const { return false; }
    void requestNotificationPermission(bool) {}
    void checkCanShowNotificationPermissionPopup();

    // --- The device
    int getServiceTime() const;
    // In seconds.
    int getLocalTimeZoneOffsetFromGMT() const;
    std::string getDeviceType(bool) const;
    std::string getOSVersion() const;
    LanguageType getLanguage() const;
    bool isDLCInstalled(const BValue&) const { return false; }
    void checkAppVersions(const std::string& app);

private:
    BGameService() = default;

    engine::ListenerList<BGameServiceListener> listeners_;
};
