/*
 * Carries the result of a sign-in to the listener and keeps the player's wish in the profile. Both
 * service callbacks post their work to the stage's scheduler and meet in handleSignIn, which
 * compares the id with the one in info_ and picks the listener's call. The profile's two flags
 * decide whether a sign-in is needed at the next start.
 */
#include "Classes/Server/AutherizationManager.h"

#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Trace.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

namespace {

constexpr const char* usesServiceKey = "is_login_google";
constexpr const char* needLoginKey = "need_login";

BProfileManager& profile() {
    return *BGameManager::getInstance()->getProfileManager();
}

} // namespace

AutherizationManager& AutherizationManager::getInstance() {
    static AutherizationManager instance;
    return instance;
}

bool AutherizationManager::isLoginNeeded() const {
    // Both flags default to true, so a new profile asks for a sign-in.
    return profile().getBool(needLoginKey, true) && isLoginGooglePlay();
}

bool AutherizationManager::isLoginGooglePlay() const {
    return profile().getBool(usesServiceKey, true);
}

void AutherizationManager::setIsLoginGooglePlay(bool wanted) {
    profile().setBool(usesServiceKey, wanted);
    profile().flushData();
}

void AutherizationManager::loginGooglePlay(bool silent) {
    if (surroundings_.signIn) surroundings_.signIn(silent);
}

void AutherizationManager::onGameServiceAuthentificatePlayer(bool ok, const std::string& playerId, const std::string& playerName,
                                                             const std::string& error) {
    // The callback may come on any thread. The strings are captured by value, since the references
    // needn't outlive this call.
    engine::Stage::get().scheduler().post([=, this] {
        if (ok)
            engine::trace("AutherizationManager::onGameServiceAuthentificatePlayer SUCCESS"); // the id would open the player's progress
        else
            engine::trace("AutherizationManager::onGameServiceAuthentificate Player error: %s", error.c_str());
        // This comes before setIsLoginGooglePlay, whose flush then follows both changes.
        if (playerId.empty() && error == "canceled") profile().setBool(needLoginKey, false);
        // Whoever was offline is asked again, or his progress would never be tied to the service.
        if (ok || error == "canceled") setIsLoginGooglePlay(ok);
        handleSignIn(playerId, playerName);
    });
}

void AutherizationManager::onGameServiceAuthentificatePlayerWithAccessToken(bool ok, const std::string& playerId,
                                                                            const std::string& playerName, const std::string& token) {
    engine::Stage::get().scheduler().post([=, this] {
        if (ok)
            engine::trace("AutherizationManager::onGameServiceAuthentificatePlayerWithAccessToken SUCCESS");
        else
            engine::trace("AutherizationManager::onGameServiceAuthentificatePlayerWithAccessToken error");
        // A failure comes without a reason here, so the stored wish stays as it was.
        if (ok) setIsLoginGooglePlay(true);
        handleSignIn(playerId, playerName);
    });
}

void AutherizationManager::handleSignIn(const std::string& playerId, const std::string& playerName) {
    // From a fresh start, id "A" completes the authorisation, "A" again tells the listener
    // nothing, and "B" reports a changed player. An empty id leaves info_ alone but still reports
    // completion, so the game can go on.
    const bool again = info_.authorised && !playerId.empty();
    const bool samePlayer = again && playerId == info_.playerId;
    if (!playerId.empty() && !samePlayer) info_ = {true, playerId, playerName};
    if (listener_ && !samePlayer) {
        // A copy, so that the listener's data stays the same even if its call leads to a change of
        // info_.
        const sGCAutherizationInfo info = info_;
        if (again) listener_->onGameCenterPlayerChanged(info);
        else listener_->onGameCenterAutherizationComplete(info);
    }
    if (surroundings_.requestPushNotificationPermissions) surroundings_.requestPushNotificationPermissions();
}
