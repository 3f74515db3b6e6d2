#pragma once

#include "corvel/social/BGameService.h"

#include <functional>
#include <string>

struct sGCAutherizationInfo {
    bool authorised = false;
    std::string playerId, playerName;
};

class AutherizationManagerListener {
public:
    virtual ~AutherizationManagerListener() = default;

    // The game can go on, signed in or not.
    virtual void onGameCenterAutherizationComplete(const sGCAutherizationInfo& info) {}
    virtual void onGameCenterPlayerChanged(const sGCAutherizationInfo& info) {}
};

// Signs the player in to the platform's game service, by whose id the server knows the player on other devices,
// and remembers whether the player wants that.
class AutherizationManager : public BGameService::BGameServiceListener {
public:
    // What signing in needs of the platform and the game.
    struct Surroundings {
        std::function<void(bool silent)> signIn; // silent: without a view
        std::function<void()> requestPushNotificationPermissions;
    };

    static AutherizationManager& getInstance();

    void init(Surroundings surroundings) { surroundings_ = std::move(surroundings); }
    void setAutherizationManagerListener(AutherizationManagerListener* listener) { listener_ = listener; }
    const sGCAutherizationInfo* getGameCenterInfo() const { return &info_; }

    // Whether to sign in when the game starts: not if the player doesn't use the service or has cancelled it.
    bool isLoginNeeded() const;
    bool isLoginGooglePlay() const;
    void setIsLoginGooglePlay(bool wanted);
    void loginGooglePlay(bool silent);

    // How signing in went, from any thread.
    void onGameServiceAuthentificatePlayer(bool ok, const std::string& playerId, const std::string& playerName, const std::string& error) override;
    void onGameServiceAuthentificatePlayerWithAccessToken(bool ok, const std::string& playerId, const std::string& playerName,
                                                          const std::string& token) override;

private:
    void handleSignIn(const std::string& playerId, const std::string& playerName);

    Surroundings surroundings_;
    AutherizationManagerListener* listener_ = nullptr;
    sGCAutherizationInfo info_;
};
