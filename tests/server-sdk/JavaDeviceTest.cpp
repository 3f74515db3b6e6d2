#include "tests/engine/JavaMachineForTests.h"
#include "tests/server-sdk/Game.h"

#include <gtest/gtest.h>

#include <fstream>

// The whole way once with the app's own Java class below the SDK.
TEST(JavaDevice, carriesASession) {
    startJava();
    Server server;
    const std::string nick = "Zo\xC3\xAB \xF0\x9F\x8E\x88";
    {
        Game game(server.port());
        game.manager->GetUtils()->SaveCache("nick", nick);
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        game.Save(1);
        ASSERT_TRUE(game.UntilQuiet());
    }
    Game game(server.port());
    const VXN::Utils::Utils& utils = *game.manager->GetUtils();
    EXPECT_EQ(game.Session().GetPlayerIdentifier(true), server.journal()[0].player);
    ASSERT_TRUE(game.Start());
    EXPECT_EQ(utils.LoadCache("nick"), nick);
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_EQ(server.journal().back().answer["ccrd"][0]["ud"]["GLOBAL"]["n"], 1);

    EXPECT_EQ(utils.GetDataHash(std::string("a\0b", 3)), Sha1(std::string("a\0b", 3)));
    std::ofstream(utils.GetPathToRootFolder() + "some file") << "text";
    std::string hash;
    utils.GetFileHashAsync("some file", [&](const std::string& digest) { hash = digest; });
    ASSERT_TRUE(game.Until([&] { return !hash.empty(); }));
    EXPECT_EQ(hash, Sha1("text"));
    EXPECT_EQ(utils.GetFileHash("none"), "");
}

TEST(JavaDevice, tellsWhatThePlayerDidWithANotification) {
    startJava();
    Game game(0);
    std::ofstream(game.manager->GetUtils()->GetPathToRootFolder() + "push-actions.json")
        << R"([{"message": "some text", "action": "open", "local": true, "time": 5}])";
    std::string told;
    game.manager->GetUtils()->GetHelper()->GetOnPushNotificationActionDispatcher().Register(
        [&](const std::string& message, const std::string& action, bool local) {
            told = message + '/' + action + (local ? "/local" : "");
        });
    game.manager->Init();
    ASSERT_TRUE(game.Until([&] { return !told.empty(); }));
    EXPECT_EQ(told, "some text/open/local");
}
