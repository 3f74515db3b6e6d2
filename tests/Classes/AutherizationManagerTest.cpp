#include "Classes/Server/AutherizationManager.h"

#include "corvel/files/BProfileManager.h"
#include "tests/corvel/FrameworkTest.h"

TEST_F(FrameworkTest, signingInGoesOnInEveryCase) {
    std::filesystem::create_directories(folder);
    manager().createProfileManager(folder + "profile");
    struct Listener : AutherizationManagerListener {
        std::string heard;
        void onGameCenterAutherizationComplete(const sGCAutherizationInfo& info) override { heard += "complete:" + info.playerId + ' '; }
        void onGameCenterPlayerChanged(const sGCAutherizationInfo& info) override { heard += "changed:" + info.playerId + ' '; }
    } listener;
    int asked = 0;
    AutherizationManager signIn;
    signIn.init({.signIn = {}, .requestPushNotificationPermissions = [&] { ++asked; }});
    signIn.setAutherizationManagerListener(&listener);
    EXPECT_TRUE(signIn.isLoginNeeded());

    const struct {
        const char *id, *error, *heard;
        bool usesService, neededNextTime;
    } cases[] = {
        {"", "no network", "complete: ", true, true},
        {"p1", "", "complete:p1 ", true, true},
        {"p1", "", "", true, true},
        {"p2", "", "changed:p2 ", true, true},
        {"", "canceled", "complete:p2 ", false, false},
        {"p2", "", "", true, false}, // signed in by hand; the start stays quiet
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.id) + c.error);
        listener.heard.clear();
        const bool ok = *c.id;
        signIn.onGameServiceAuthentificatePlayer(ok, c.id, "Ada", c.error);
        EXPECT_EQ(listener.heard, "") << "only on the main thread";
        frames(1);
        EXPECT_EQ(listener.heard, c.heard);
        EXPECT_EQ(signIn.isLoginGooglePlay(), c.usesService);
        EXPECT_EQ(signIn.isLoginNeeded(), c.neededNextTime);
    }
    EXPECT_EQ(asked, 6);
}
